#include "BlockTimes.h"
#include "QBlockTipsWgt.h"
#include "QEffectHeadTailChunk.h"
#include "QTLAudioEventFilter.h"
#include "QTLHeadTailManager.h"
#include "QTLMediaBlockEvent.h"
#include "QTLTransitionEventFilter.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTLUndoManager.h"
#include "RecordCommand.h"
#include "TreeRange.h"
#include "UndoBracket.h"
#include "VXTLHeadTailMoveCommand.h"
#include "VXTLMediaMoveCommands.h"
#include "VXTLSetMediaTimeCommand.h"

#include <QMouseEvent>
#include <QScrollBar>

#include <algorithm>

namespace {

constexpr int kRoomBehindBlocksPx = 10;

}  // namespace

bool QTLMediaBlockEvent::mouseReleaseEvent(QMouseEvent *event)
{
    const HeldGesture::Turn turn(m_gesture);
    m_lastPressed = m_pressedBlock ? m_pressedBlock->identity() : 0;
    return release(event);
}

void QTLMediaBlockEvent::finishGesture()
{
    release(nullptr);
    m_view->updataSplitBkState();
}

/// Without an event the gesture was interrupted, which is no click.
bool QTLMediaBlockEvent::release(const QMouseEvent *event)
{
    const bool copies = m_view->blockOperateMode() == QTrackView::OperateCopies;
    allMainTrackSort();
    if (!copies)
        stopRefreshTimer();
    m_tip->hide();
    m_scroller.stop();
    const bool edited = mouseBlockUpOperate(event);
    endMoveChunkSet(false);
    stopRefreshTimer();
    if (edited) {
        saveUndoOperate();
        const int right = m_view->clacMaxBlackWidth();
        if (m_view->moveAutoResizeEnabled() &&
            right > viewHScrollBar()->value() + viewHScrollBar()->pageStep())
            m_view->horizontalResizeSection(right + kRoomBehindBlocksPx);
    }
    forgetBlocks();
    return edited;
}

bool QTLMediaBlockEvent::mouseBlockUpOperate(const QMouseEvent *event)
{
    emit m_view->emitEndResize();
    m_leftPressed = false;
    if (m_mouseOperating) {
        m_mouseOperating = false;
        return true;
    }
    if (event && m_zone == ZoneBody) {
        if (m_pressedEffect)
            clickEffect(*event);
        else
            clickBlock(*event);
        update();
    }
    return m_zone != ZoneNone;  // a click on an edge keeps the selection of the press
}

void QTLMediaBlockEvent::clickEffect(const QMouseEvent &event)
{
    if (event.button() != Qt::LeftButton)
        return;
    resetBlockCheckState();
    const bool select = (m_pressedEffect->GetCheck() == 0) != m_secondPress;
    if (!isMultiKey(event))
        m_trackManager->setEffectBlockCheck(false);
    m_pressedEffect->SetCheck(select ? kCheckSelected : 0);
    m_view->headTailManager()->headTailCheckStateChanged();
}

void QTLMediaBlockEvent::clickBlock(const QMouseEvent &event)
{
    QTrackItemChunk *tracks = m_trackManager->trackChunks();
    const int selected = tracks->getCheckCount();
    const bool wasSelected = m_pressedBlock->getTempCheckState() != 0;
    if (isMultiKey(event)) {
        const bool deselect = event.button() == Qt::LeftButton && wasSelected != m_secondPress;
        m_pressedBlock->SetCheck(deselect ? 0 : kCheckSelected);
    } else {
        // The menu of a right click is about everything that is selected.
        if (event.button() != Qt::RightButton || !wasSelected)
            tracks->setCheckAllItem(false);
        m_pressedBlock->SetCheck(kCheckSelected);
    }
    if (tracks->getCheckCount() != selected)
        m_trackManager->checkStateChanged();
}

/// Blocks that their neighbours or limits hold do not follow the mouse.
bool QTLMediaBlockEvent::hasAnyFollowed() const
{
    return std::any_of(m_blocks.begin(), m_blocks.end(), [this](const auto *block) {
        return block->getCurrtTimeInfo() != block->getPressUndoValue() ||
               block->getParent() != m_view->trackAtRow(block->getPressUndoRow());
    });
}

/// Records where the gesture has brought its blocks. The records of one gesture merge; the first
/// waits for a change, since an empty step would only cost the redo.
void QTLMediaBlockEvent::updataMoveCommands()
{
    if (m_dragFile || !undoManager() || !undoManager()->undoStack())
        return;
    const bool isRecorded = undoManager()->currtCommand();
    QVXTimeLineWgt *timeline = m_view->timelineWgt();
    if (!m_blocks.empty()) {
        if (isRecorded || hasAnyFollowed())
            pushGestureCommand(undoManager(), new VXTLMediaMoveCommands(timeline, m_blocks, m_zone,
                                                                        unsigned(m_gestureId)));
        return;
    }
    std::vector<IBaseChunk *> selected;
    m_view->headTailManager()->getHeadTailSelectList(selected);
    std::vector<QEffectHeadTailChunk *> effects;
    for (IBaseChunk *effect : selected)
        effects.push_back(static_cast<QEffectHeadTailChunk *>(effect));
    const auto isResized = [](const QEffectHeadTailChunk *effect) {
        return effect->getEffectDuration() != effect->getPressDurationTime();
    };
    if (!effects.empty() && (isRecorded || std::any_of(effects.begin(), effects.end(), isResized)))
        pushGestureCommand(undoManager(),
                           new VXTLHeadTailMoveCommand(timeline, effects, unsigned(m_gestureId)));
}

void QTLMediaBlockEvent::saveUndoOperate()
{
    {
        const UndoBracket events(undoManager(), QStringLiteral("Mouse Release Undo Operate!"),
                                 false);
        if (!m_trims.empty() && hasAnyFollowed())  // else no edge has moved
            m_view->audioFilter()->correctSelectMediaFade(m_zone == ZoneLeftEdge);
        m_view->refreshEmptyTrack();
    }
    if (undoManager())
        undoManager()->setCurrtCommand(nullptr);
}

void QTLMediaBlockEvent::allMainTrackSort()
{
    const bool follow = !m_blocks.empty() && !m_blocks.front()->isDraggedIn() &&
                        (m_mouseOperating || !m_gesture.isHeld());
    std::optional<UndoBracket> bracket;
    const bool packed = packMainTracks(follow, bracket);
    if (packed && m_mouseOperating && !m_blocks.empty() && m_copies.empty())
        updataMoveCommands();
    if (m_copies.empty() || !m_gesture.isHeld())  // else the blocks have yet to follow them
        m_view->transitionFilter()->deleteDisconnectBridge(true);
    update();
    m_trackManager->updateMaxTime(-1);
}

/// False when there are none. `follow`: the selected blocks follow the mouse; their gesture or drop
/// records them where they end up. Opens `bracket` for the first block whose move it records.
bool QTLMediaBlockEvent::packMainTracks(bool follow, std::optional<UndoBracket> &bracket)
{
    bool packed = false;
    for (QTrackItemChunk *track : m_view->tracksByRow()) {
        if (track->isPackedMainTrack()) {
            mainTrackResort(*track, follow, bracket);
            packed = true;
        }
    }
    return packed;
}

void QTLMediaBlockEvent::mainTrackResort(QTrackItemChunk &track, bool follow,
                                         std::optional<UndoBracket> &bracket)
{
    std::vector<IBaseChunk *> blocks;
    track.getLocationSortList(blocks, true);
    qint64 start = 0;
    for (IBaseChunk *record : blocks) {
        auto *block = static_cast<QMediaBlockChunk *>(record);
        if (block->isDraggedIn())
            continue;
        const bool dragged = (follow && isSelected(*block)) || block->getFakebodyChunk();
        if (!dragged && block->getBlockStartTime() != start)
            recordPacking(block, start, bracket);
        block->setBlockStartTime(start);
        m_trackManager->blockMoveOperated(block, m_dragFile ? int(BlockMoved) : int(m_zone));
        start += block->getBlockDuration();
    }
}

/// As a part of the gesture, drop or edit in progress, else as a step of its own.
void QTLMediaBlockEvent::recordPacking(QMediaBlockChunk *block, qint64 start,
                                       std::optional<UndoBracket> &bracket)
{
    QVXTLUndoManager *undo = undoManager();
    if (!undo)
        return;
    if (!bracket) {
        if (!m_copies.empty() && m_gesture.isHeld())  // those from outside may leave again
            beginPlacementStep();
        bracket.emplace(undo, QStringLiteral("allMainTrackSort"), !undo->currtCommand());
    }
    VXTLMediaTimeInfo times = block->getCurrtTimeInfo();
    times.start = start;
    nestCommand<VXTLSetMediaTimeCommand>(undo, m_view->timelineWgt(), block, times,
                                         int(BlockMoved));
}
