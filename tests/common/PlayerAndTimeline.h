#pragma once

#include "QImportFileThread.h"
#include "QMediaBlockChunk.h"
#include "QMediaPlayControlWgt.h"
#include "QTLPlayManager.h"
#include "QTLPlayWidget.h"
#include "QVXTimeLineWgt.h"
#include "QVXVideoShowWidget.h"
#include "SubtitleBlock.h"

#include <QEventLoop>

/// A window with a player, its controls and a timeline, joined as the workspace joins them. Derived
/// windows place them.
class PlayerAndTimeline : public QWidget
{
public:
    explicit PlayerAndTimeline(QWidget *parent = nullptr)
        : QWidget(parent)
        , player(new QTLPlayWidget(this))
        , control(new QMediaPlayControlWgt(this))
        , timeline(new QVXTimeLineWgt(0, this))
        , manager(timeline, nullptr)
    {
        player->setPlayWgtMargin({});
        player->setPlayControlWgt(control);
        manager.setPlayType(QTLPlayManager::PlayMedia, true);
        player->setTLPlayManager(&manager);
    }

    /// False when the video cannot be opened.
    bool open(const QString &video)
    {
        QImportFileThread thread(nullptr);
        QEventLoop loop;
        connect(&thread, &QImportFileThread::emitExited, &loop, &QEventLoop::quit);
        thread.startImportFile(video, manager.playObject());
        loop.exec();
        if (thread.OperatState() != QImportFileThread::StateDone)
            return false;
        QMediaFormatInfo format;
        thread.getMediaFormatInfo(format);
        manager.setMediaFormatInfo(format);
        manager.refreshPlayObject(true);
        timeline->setTimelineFixedMode(player->QBasePlayWidget::playDuration());
        return true;
    }

    /// What the video view shows.
    QImage picture() const
    {
        return player->findChild<QVXVideoShowWidget *>()->grabFramebuffer().convertToFormat(
            QImage::Format_RGB32);
    }

    QTLPlayWidget *player;
    QMediaPlayControlWgt *control;
    QVXTimeLineWgt *timeline;
    QTLPlayManager manager;

protected:
    QMediaBlockChunk *addLineTo(QTrackItemChunk *track, const QBaseSubtitleInfo &line)
    {
        QMediaBlockChunk *block = timeline->creatMediaBlock(line.duration * 1000, MediaText);
        block->setBlockStartTime(line.startTime * 1000);
        block->setWatermarkEnable(true);
        block->setVariant(QVariant::fromValue(line));
        timeline->addBlockChunkRefresh(track, block, true);
        return block;
    }
};
