#include "BlockTimes.h"
#include "QTLMediaBlockEvent.h"
#include "QTLMotionManager.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTimelinePrivate.h"
#include "QTrackDelegate.h"
#include "QTrackHeaderView.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "TimelineBatch.h"
#include "UndoBracket.h"
#include "UndoPause.h"
#include "VXTLAddMediaCommand.h"
#include "VXTLAddTrackCommand.h"
#include "VXTLResetSelectCommand.h"

#include <QDebug>
#include <QFileInfo>
#include <QMimeData>
#include <QMouseEvent>
#include <QScrollBar>
#include <QUrl>

#include <algorithm>

namespace {

constexpr int kScrollMarginPx = 16;
constexpr int kScrollIntervalMs = 100;
const QPoint kNowhere(-1, -1);

QMouseEvent leftButtonMove(const QWidget *viewport, const QPoint &position)
{
    return QMouseEvent(QEvent::MouseMove, position,
                       viewport->window()->mapFromGlobal(viewport->mapToGlobal(position)),
                       viewport->mapToGlobal(position), Qt::LeftButton, Qt::LeftButton,
                       Qt::NoModifier);
}

/// With the motions that the application gave it.
void deleteDragBlock(QMediaBlockChunk *block)
{
    QTLMotionManager::releaseMediaAllMotion(block);
    delete block;
}

}  // namespace

void QTrackView::dragEnterEvent(QDragEnterEvent *event)
{
    m_dragGapTimer.stop();
    if (!m_dropsAccepted) {
        event->ignore();
    } else if (m_dragInHeader) {
        m_dragInHeader = false;
        m_dragInView = true;
        event->accept();
    } else {
        emit emitDragEnter();
        m_dragInView = acceptDragEnterEvent(event);
        event->setAccepted(m_dragInView);
    }
}

void QTrackView::dragMoveEvent(QDragMoveEvent *event)
{
    event->setAccepted(acceptDragMoveEvent(event));
}

void QTrackView::dragLeaveEvent(QDragLeaveEvent *event)
{
    leaveFor(m_headerView, event);
}

void QTrackView::dropEvent(QDropEvent *event)
{
    m_dragInView = false;
    event->setAccepted(acceptDropEvent(event));
}

void QTrackView::dragEnterHeadViewEvent(QDragEnterEvent *event)
{
    finishGesture();
    m_dragGapTimer.stop();
    if (m_dragInView) {
        m_dragInView = false;
        m_dragInHeader = true;
        event->accept();
        return;
    }
    emit emitDragEnter();
    QDragEnterEvent here(QPoint(0, event->pos().y()), event->dropAction(), event->mimeData(),
                         Qt::LeftButton, Qt::NoModifier);
    m_dragInHeader = acceptDragEnterEvent(&here);
    event->setAccepted(m_dragInHeader);
}

void QTrackView::dragMoveHeadViewEvent(QDragMoveEvent *event)
{
    QDragMoveEvent here(QPoint(0, event->pos().y()), event->dropAction(), event->mimeData(),
                        Qt::LeftButton, Qt::NoModifier);
    event->setAccepted(acceptDragMoveEvent(&here));
}

void QTrackView::dragLeaveHeadViewEvent(QDragLeaveEvent *event)
{
    leaveFor(this, event);
}

void QTrackView::dropHeadViewEvent(QDropEvent *event)
{
    m_dragInView = false;
    m_dragInHeader = false;
    QDropEvent here(QPoint(0, event->pos().y()), event->dropAction(), event->mimeData(),
                    Qt::LeftButton, Qt::NoModifier);
    event->setAccepted(acceptDropEvent(&here));
}

/// A drag that goes from the tracks to their header or back does not end, if it arrives: its entry
/// follows the leave at once. One that is cancelled or refused leaves with the pointer where it
/// was.
void QTrackView::leaveFor(const QWidget *neighbour, QDragLeaveEvent *event)
{
    const bool inHeader = mouseInView(m_headerView, QMargins(1, 1, 0, 0));
    const bool inView = mouseInView(this, QMargins(0, 1, 0, -11));
    qDebug() << "-----QTrackView::dragLeaveEvent----------" << inHeader << inView;
    if (neighbour == this ? inView : inHeader)
        m_dragGapTimer.start(0, this);
    else
        acceptDragLeaveEvent(event);
}

void QTrackView::takeBackDragBlocks()
{
    if (m_draggingBlocks)
        cancelDrag();
}

void QTrackView::cancelDrag()
{
    m_dragGapTimer.stop();
    QDragLeaveEvent leave;
    if (m_dragInView || m_dragInHeader)
        acceptDragLeaveEvent(&leave);
}

bool QTrackView::acceptDragEnterEvent(QDragEnterEvent *event)
{
    if (event->mimeData()->hasFormat(QStringLiteral("text/uri-list")))
        return collectFiles(event->mimeData()->urls());
    if (!event->mimeData()->hasFormat(m_blockDragFormat))
        return true;  // perhaps an effect, which a gesture filter takes
    dragLeaveRemoveTempBlock();
    emit emitDropAddChunk(const_cast<QMimeData *>(event->mimeData()));
    if (m_dragBlocks.empty())
        return false;
    setBlockDragState(true);
    m_dragEnterPoint = event->pos();
    m_trackManager->trackOpeateChange();
    dropFinishRefresh(false);
    if (m_dragBlocks.empty()) {  // none fits
        dragLeaveRemoveTempBlock();
        return false;
    }
    m_draggingBlocks = true;
    return true;
}

/// False when none of the files can be dropped. Without any file there is nothing to refuse.
bool QTrackView::collectFiles(const QList<QUrl> &urls)
{
    if (urls.isEmpty())
        return true;
    m_droppedFiles.clear();
    for (const QUrl &url : urls) {
        const QFileInfo file(url.toLocalFile());
        if (url.isLocalFile() && (file.isDir() ? m_dragDirEnable : IsSupportSuffix(file.suffix())))
            m_droppedFiles.append(url.toLocalFile());
    }
    return !m_droppedFiles.isEmpty();
}

bool QTrackView::IsSupportSuffix(const QString &suffix) const
{
    return m_dragFileFormat.isEmpty() ||
           (!suffix.isEmpty() &&
            m_dragFileFormat.contains(QLatin1Char('.') + suffix, Qt::CaseInsensitive));
}

bool QTrackView::acceptDragMoveEvent(QDragMoveEvent *event)
{
    if (event->mimeData()->hasFormat(QStringLiteral("text/uri-list"))) {
        event->setDropAction(Qt::CopyAction);
        return true;
    }
    if (!event->mimeData()->hasFormat(m_blockDragFormat) || !m_draggingBlocks)
        return false;
    m_dragPosition = event->pos();
    m_blockEvent->setDragFile(true);
    const int margin = kScrollMarginPx;
    if (viewport()->rect().adjusted(margin, margin, -margin, -margin).contains(event->pos())) {
        m_scrollTimer.stop();
        moveDragBlocks();
    } else if (!m_scrollTimer.isActive()) {
        m_scrollTimer.start(kScrollIntervalMs, this);
    }
    return true;
}

void QTrackView::moveDragBlocks()
{
    QMouseEvent move = leftButtonMove(viewport(), m_dragPosition);
    m_blockEvent->dragMoveBlockEvent(&move);
}

/// Scrolls while dragged blocks are held near an edge, faster from step to step.
void QTrackView::scrollDrag()
{
    const int width = viewport()->width() - 1;
    const int height = viewport()->height() - 1;
    const int marginX = std::min((width + 1) / 3, kScrollMarginPx);
    const int marginY = std::min((height + 1) / 3, kScrollMarginPx);
    const int x = m_dragPosition.x();
    const int y = m_dragPosition.y();
    const int overX = std::max(x - (width - marginX), marginX - x) - 1;
    const int overY = std::max(y - (height - marginY), marginY - y) - 1;
    if (overX < 0 && overY < 0)
        return;
    const int hPage = m_hScrollBar ? m_hScrollBar->pageStep() : 0;
    if (m_dragScrollStep < std::max(hPage, verticalScrollBar()->pageStep()))
        ++m_dragScrollStep;
    const auto scroll = [this](QScrollBar *bar, bool back) {
        bar->setValue(bar->value() + (back ? -m_dragScrollStep : m_dragScrollStep));
    };
    if (overY > 0)
        scroll(verticalScrollBar(), y < height / 2);
    if (overX > 0 && m_hScrollBar)
        scroll(m_hScrollBar, x < width / 2);
    moveDragBlocks();
}

void QTrackView::acceptDragLeaveEvent(QDragLeaveEvent *event)
{
    emit emitDragLeave();
    m_blockEvent->dragLeaveEvent(event);
    if (m_trackDelegate)
        m_trackDelegate->showAcceptHeadTail(false);
    const bool hadBlocks = !m_dragBlocks.empty();
    dragLeaveRemoveTempBlock();
    refreshEmptyTrack();
    if (hadBlocks)
        m_trackManager->checkStateChanged();
    endDrag();
}

/// The blocks that a drag brought along are gone or have found their place.
void QTrackView::endDrag()
{
    m_dragGapTimer.stop();
    m_scrollTimer.stop();
    m_draggingBlocks = false;
    m_dragTrack = nullptr;
    m_dragInView = false;
    m_dragInHeader = false;
    m_blockEvent->setDragFile(false);
}

void QTrackView::dragLeaveRemoveTempBlock()
{
    const TimelineBatch batch(m_trackManager);
    m_draggingBlocks = false;
    for (QMediaBlockChunk *block : std::exchange(m_dragBlocks, {})) {
        if (auto *track = static_cast<QTrackItemChunk *>(block->getParent()))
            m_trackManager->removeBlockChunk(track, block, true);
        deleteDragBlock(block);
    }
    m_blockEvent->releaseMoveChunk();
    m_trackManager->updateMaxTime(-1);
    if (QTrackItemChunk *track = std::exchange(m_dragTrack, nullptr)) {
        const UndoPause pause(m_undoManager);
        timelineWgt()->removeTrackItemChunk(timelineWgt()->indexOf(track));
    }
    resizeMaxWidth();
    viewport()->update();
}

/// The timeline is cleared or goes away. Blocks on tracks go with them.
void QTrackView::forgetDrag()
{
    for (QMediaBlockChunk *block : std::exchange(m_dragBlocks, {})) {
        if (!block->getParent())
            deleteDragBlock(block);
    }
    m_droppedFiles.clear();
    endDrag();
}

bool QTrackView::acceptDropEvent(QDropEvent *event)
{
    if (event->mimeData()->hasFormat(QStringLiteral("text/uri-list"))) {
        if (m_droppedFiles.isEmpty())
            return false;
        m_dropPoint = event->pos();
        m_trackManager->trackOpeateChange();
        emit emitDropFiles(m_droppedFiles);
        allMainTrackSort();
        refreshEmptyTrack();
    } else if (m_draggingBlocks) {
        setBlockDragState(false);
        recordDrop();
        resizeMaxWidth();
        m_dragBlocks.clear();  // they belong to their tracks now
        viewport()->update();
        m_blockEvent->dropBlockEvent(event);
    } else {
        return false;
    }
    updataSplitBkState();
    m_dropsAccepted = false;
    emit emitFinishDrop();
    m_dropsAccepted = true;
    return true;
}

void QTrackView::recordDrop()
{
    const UndoBracket bracket(m_undoManager, QStringLiteral("drag add inside medias"));
    if (m_dragTrack)
        pushCommand<VXTLAddTrackCommand>(m_undoManager, timelineWgt(), m_dragTrack->GetID());
    allMainTrackSort();
    endDrag();
    if (m_blockOperateMode == OperateCopies) {
        m_blockEvent->endMoveChunkSet(true);
        m_trackManager->checkStateChanged();
        refreshEmptyTrack();
        if (m_undoManager)
            m_undoManager->setCurrtCommand(nullptr);
        return;
    }
    pushCommand<VXTLResetSelectCommand>(m_undoManager, timelineWgt());
    refreshEmptyTrack();
    for (QMediaBlockChunk *block : m_dragBlocks) {
        pushCommand<VXTLAddMediaCommand>(m_undoManager, timelineWgt(), block);
        motionManager()->synchrAddMotionUndoCommand(block);
    }
}

QMediaBlockChunk *QTrackView::addDragFileBlockChunk(qint64 duration, blockMediaType type)
{
    QMediaBlockChunk *block = m_trackManager->creatBlockChunk(duration, type);
    if (block)
        m_dragBlocks.push_back(block);
    return block;
}

void QTrackView::dropFinishRefresh(bool finish)
{
    m_blockEvent->releaseMoveChunk();
    qint64 duration = 0;
    for (const QMediaBlockChunk *block : m_dragBlocks)
        duration += block->getBlockDuration();
    if (duration < 1)
        return;
    const TimelineBatch batch(m_trackManager);
    const QPoint point = finish ? m_dropPoint : m_dragEnterPoint;
    int row = 0;
    QTrackItemChunk *track = findAcceptDropTrack(point, duration, row, finish);
    if (!track) {
        // That of a drag is recorded at its drop.
        const UndoPause pause(finish ? nullptr : m_undoManager.data());
        track = timelineWgt()->addTrackItemChunk(TrackItemAny);
        row = timelineWgt()->indexOf(track);
        if (!finish)
            m_dragTrack = track;
    }
    clearSelection();
    const qint64 start = TimelineInfo()->PosConvertTime(point.x() + hScrollValue());
    const qint64 end = placeDragBlocks(track, std::max<qint64>(start, 0), finish);
    if ((finish || m_blockOperateMode == OperateBlocks) &&
        m_trackManager->blockChunkCompareMaxTime(end) != -1)
        m_trackManager->updateMaxTime(end);
    resizeMaxWidth();
    viewport()->update();
    showIndexValidLocation(row);
    if (finish)
        recordFinishedDrop();
    else
        m_blockEvent->initBlockPressOperate(
            QPoint(m_dragEnterPoint.x(), visualRect(model()->index(row, 0)).top()));
    m_dropPoint = kNowhere;
    m_dragEnterPoint = kNowhere;
    m_trackManager->checkStateChanged();
}

/// One after the other, until one does not fit any more: that one and the rest are deleted. Returns
/// where the last one ends.
qint64 QTrackView::placeDragBlocks(QTrackItemChunk *track, qint64 start, bool finish)
{
    size_t count = 0;
    for (; count < m_dragBlocks.size(); ++count) {
        QMediaBlockChunk *block = m_dragBlocks[count];
        block->setBlockStartTime(start);
        if (!correctBlockChunk(block))
            break;
        QList<QTLSpeedRateInfo> sections;
        QTLSpeedRateEventFilter::initMediaMultiSpeedData(block, sections);
        QMediaBlockChunk *placed = block;
        if (!finish && m_blockOperateMode == OperateCopies) {
            placed = timelineWgt()->copyCreateBlockChunk(block);
            placed->setRealBodyChunk(block);
            block->setFakeBodyChunk(placed);
            m_blockEvent->getMoveFakeBlockChunks().push_back(placed);
        }
        m_trackManager->addTrackBlockChunk(track, placed);
        placed->SetCheck(kCheckSelected);
        start = endOf(*block);
    }
    for (; m_dragBlocks.size() > count; m_dragBlocks.pop_back())
        deleteDragBlock(m_dragBlocks.back());
    return start;
}

void QTrackView::recordFinishedDrop()
{
    for (QMediaBlockChunk *block : std::exchange(m_dragBlocks, {}))
        pushCommand<VXTLAddMediaCommand>(m_undoManager, timelineWgt(), block);
}

QTrackItemChunk *QTrackView::findAcceptDropTrack(const QPoint &position, qint64 duration, int &row,
                                                 bool finish) const
{
    const QModelIndex index = indexAt(position);
    if (position.x() < 0 || position.y() < 0 || !index.isValid())
        return nullptr;
    const qint64 start = TimelineInfo()->PosConvertTime(position.x() + hScrollValue());
    const bool anyPlace = m_blockOperateMode == OperateCopies && !finish;
    const auto accepts = [&](const QTrackItemChunk *track) {
        if (!track || track->getIsReverseTrack() || track->isFixedMainTrack())
            return false;
        return track->getIsMainTrack() ||
               (trackIsEditEnable(track) &&
                (anyPlace || !track->timeIndex().isOccupied(start, start + duration)));
    };
    // In the reverse layout new tracks are above.
    const int step = getIsReverse() && !trackAt(index)->getIsReverseTrack() ? -1 : 1;
    for (int next = index.row(); next >= 0 && next < model()->rowCount(); next += step) {
        QTrackItemChunk *track = trackAtRow(next);
        if (accepts(track)) {
            row = next;
            return track;
        }
    }
    return nullptr;
}

void QTrackView::setBlockDragState(bool dragging)
{
    for (QMediaBlockChunk *block : m_dragBlocks)
        block->setIsDraging(dragging);
}

void QTrackView::allMainTrackSort()
{
    finishGesture();
    m_blockEvent->allMainTrackSort();
}
