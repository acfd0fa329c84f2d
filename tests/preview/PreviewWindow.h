#pragma once

#include "QBaseSubtitleInfo.h"
#include "QMediaPlayControlWgt.h"
#include "QPlayAreaWgt.h"
#include "QTLPlayManager.h"
#include "QTLPlayWidget.h"
#include "QVXTimeLineWgt.h"

#include <QImage>
#include <QWidget>

class QLabel;
class TestMedia;
class QMediaBlockChunk;
class QVXBaseSlider;
class QVXVideoShowWidget;

/// The preview above a timeline, put together and used as the workspace does it.
class PreviewWindow : public QWidget
{
public:
    explicit PreviewWindow(QWidget *parent = nullptr);
    ~PreviewWindow() override;

    /// Replaces the open video. False when it cannot be opened.
    bool open(const QString &file);
    /// Empties the timeline.
    void clear();
    /// On the first ordinary track.
    QMediaBlockChunk *addLine(const QBaseSubtitleInfo &line);
    QTrackItemChunk *firstTrack() const;
    QMediaBlockChunk *firstBlock() const;
    static QBaseSubtitleInfo *lineOf(const QMediaBlockChunk *block);
    void toggleFullScreen();

    /// What the video view shows.
    QImage picture() const;
    /// The number that a picture of `countedVideo` shows, from 0; -1 when it shows none.
    int shownNumber() const;
    /// 25 pictures a second that show their own number as eight black or white bars.
    static QString countedVideo(const TestMedia &media, int seconds);

    QPlayAreaWgt *area;
    QTLPlayWidget *player;
    QMediaPlayControlWgt *control;
    QVXTimeLineWgt *timeline;
    QTLPlayManager manager;
    QVXBaseSlider *slider;
    QLabel *time;
    QVXVideoShowWidget *view;

protected:
    void resizeEvent(QResizeEvent *event) override;

private:
    bool m_isFullScreen = false;
};
