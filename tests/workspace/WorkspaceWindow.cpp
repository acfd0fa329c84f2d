#include "WorkspaceWindow.h"

#include "AppLook.h"
#include "ListRegistry.h"

#include "QMediaBlockChunk.h"
#include "QMenuBarManager.h"
#include "QTLPlayControl.h"
#include "QTimelinePrivate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "SubtitleBlock.h"
#include "TreeRange.h"

#include <QScrollBar>

namespace {

constexpr int kMenuHeight = 24;

QString describe(int row, qint64 start, qint64 duration, const QString &text)
{
    return QString("%1: %2+%3 %4").arg(row).arg(start).arg(duration).arg(text);
}

}  // namespace

WorkspaceWindow::WorkspaceWindow()
{
    initAppLook(this);
    QInitProject::InitMessageBox();
    menus = new QMenuBarManager(this);
    workspace = new QMainWidget(this);
    workspace->setMenuManager(menus);
    timeline = workspace->findChild<QVXTimeLineWgt *>();
    tracks = timeline->trackManager(false);
    rows = timeline->trackViewView()->viewport();
    resize(1041, 736);
}

WorkspaceWindow::~WorkspaceWindow()
{
    delete workspace;
}

void WorkspaceWindow::resizeEvent(QResizeEvent *)
{
    workspace->setGeometry(0, kMenuHeight, width(), height() - kMenuHeight);
}

bool WorkspaceWindow::open(const QString &video)
{
    workspace->OnAddMedaiFile(video);
    return tracks->getPlayDuration() > 0;
}

QStringList WorkspaceWindow::lines() const
{
    QStringList lines;
    for (int row = 0; const QTrackItemChunk *lane = track(row); ++row) {
        std::vector<IBaseChunk *> blocks;
        lane->getLocationSortList(blocks, true);
        for (const IBaseChunk *chunk : blocks) {
            const auto *block = static_cast<const QMediaBlockChunk *>(chunk);
            lines << describe(row, block->getBlockStartTime() / 1000,
                              block->getBlockDuration() / 1000, lineOf(block).text);
        }
    }
    return lines;
}

QStringList WorkspaceWindow::savedLines() const
{
    workspace->OnSaveTmpSubtitleList();
    std::vector<QBaseSubtitleInfo> saved;
    if (const auto *list = registry()->getCurItem())
        list->getData(saved);
    QStringList lines;
    for (const QBaseSubtitleInfo &line : saved)
        lines << describe(line.trackRow, line.startTime, line.duration, line.text);
    return lines;
}

QMediaBlockChunk *WorkspaceWindow::block(const QString &text) const
{
    for (int row = 0; const QTrackItemChunk *lane = track(row); ++row) {
        for (QMediaBlockChunk *block : blocksOf(*lane)) {
            if (lineOf(block).text == text)
                return block;
        }
    }
    return nullptr;
}

QStringList WorkspaceWindow::selected() const
{
    QList<QMediaBlockChunk *> blocks;
    tracks->getBlockChunkSelectList(blocks, false);
    QStringList texts;
    for (const QMediaBlockChunk *block : blocks)
        texts << lineOf(block).text;
    return texts;
}

QBaseSubtitleInfo &WorkspaceWindow::lineOf(const QMediaBlockChunk *block)
{
    return *subtitleLine(block);
}

QTrackItemChunk *WorkspaceWindow::track(int row) const
{
    return tracks->IsValid(row + 1) ? static_cast<QTrackItemChunk *>(
                                          tracks->trackChunks()->getChildren(unsigned(row + 1)))
                                    : nullptr;
}

qint64 WorkspaceWindow::playTime() const
{
    return timeline->playControl()->playTime() / 1000;
}

void WorkspaceWindow::setPlayTime(qint64 milliseconds) const
{
    workspace->changedPlayTime(milliseconds * 1000);
}

QPoint WorkspaceWindow::placeOf(const QMediaBlockChunk *block) const
{
    const auto *track = static_cast<const QTrackItemChunk *>(block->getParent());
    const int row = timeline->indexOf(track);
    const QTrackView *view = timeline->trackViewView();
    const qint64 middle = block->getBlockStartTime() + block->getBlockDuration() / 2;
    return {timeline->TimelineInfo()->timeConvertVisiblePos(middle) -
                timeline->horizontalScrollBar()->value(),
            view->rowViewportPosition(row) + view->rowHeight(row) / 2};
}
