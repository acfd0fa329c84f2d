// Dragging copies: the blocks stay in place until the mouse is released.
#include "BlockTimes.h"
#include "QTLMediaBlockEvent.h"
#include "QTLMotionManager.h"
#include "QTLTransitionEventFilter.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "TreeRange.h"
#include "UndoBracket.h"
#include "VXTLAddMediaCommand.h"
#include "VXTLMediaMoveCommands.h"
#include "VXTLMediaMoveRelaseCommands.h"
#include "VXTLSetMediaTimeCommand.h"

#include <algorithm>

namespace {

QTrackItemChunk *trackOf(const QMediaBlockChunk &block)
{
    return static_cast<QTrackItemChunk *>(block.getParent());
}

}  // namespace

bool QTLMediaBlockEvent::movesCopies() const
{
    return m_view->blockOperateMode() == QTrackView::OperateCopies && !m_copies.empty();
}

void QTLMediaBlockEvent::releaseMoveChunk()
{
    for (QMediaBlockChunk *copy : std::exchange(m_copies, {})) {
        m_trackManager->removeBlockChunk(trackOf(*copy), copy, false);
        delete copy;  // the block that it stood for may be deleted by now
    }
}

/// With the first move, copies take the place of the selected blocks.
void QTLMediaBlockEvent::startMoveChunkInit()
{
    if (m_view->blockOperateMode() != QTrackView::OperateCopies || !m_copies.empty())
        return;
    for (QMediaBlockChunk *block : m_blocks) {
        m_view->getNearPosList().push_back(block->getBlockStartTime());
        m_view->getNearPosList().push_back(endOf(*block));
        QMediaBlockChunk *copy = m_view->timelineWgt()->copyCreateBlockChunk(block);
        copy->setRealBodyChunk(block);
        block->setFakeBodyChunk(copy);
        copy->savePressUndoRow(block->getPressUndoRow());
        copy->savePressUndoValue();
        copy->savePressValue();
        m_copies.push_back(copy);
    }
    if (m_copies.empty())
        return;
    m_trackManager->trackChunks()->setCheckAllItem(false);
    for (QMediaBlockChunk *copy : m_copies) {
        const auto *block = static_cast<QMediaBlockChunk *>(copy->getRealBodyChunk());
        m_trackManager->addTrackBlockChunk(trackOf(*block), copy);
        copy->SetCheck(kCheckSelected);
    }
    collectBlocks();
}

/// Everything that is recorded from here to the end of the drag becomes a part of one command.
void QTLMediaBlockEvent::beginPlacementStep()
{
    if (!undoManager() || undoManager()->currtCommand())
        return;
    auto *parent = new VXTLMediaMoveRelaseCommands(nullptr);
    parent->setText(QStringLiteral("endMoveChunkSet"));
    pushGestureCommand(undoManager(), parent);
}

void QTLMediaBlockEvent::endMoveChunkSet(bool newBlocks)
{
    if (m_copies.empty())
        return;
    QVXTLUndoManager *undo = undoManager();
    beginPlacementStep();
    {
        std::optional<UndoBracket> events(std::in_place, undo,
                                          QStringLiteral("endMoveChunkSet Undo Operate!"), false);
        for (QTrackItemChunk *track : m_view->tracksByRow())
            makeRoomForCopies(*track);
        placeRealBlocks();
        releaseMoveChunk();
        // The placed blocks are recorded afterwards, where they end up.
        packMainTracks(true, events);
        recordPlacement(newBlocks);
        m_view->transitionFilter()->deleteDisconnectBridge(false);
    }
    m_trackManager->updateMaxTime(-1);
    update();
}

/// Splits the block into which the copies on the track were dropped and moves its right part and
/// all that follows behind them.
void QTLMediaBlockEvent::makeRoomForCopies(QTrackItemChunk &track)
{
    QMediaBlockChunk *first = nullptr;
    qint64 end = 0;
    for (const TrackTimeIndex::Entry &entry : track.timeIndex().entries()) {
        if (entry.block->getIsValidChunk())
            continue;
        first = first ? first : entry.block;
        end = std::max(end, entry.end);
    }
    if (!first)
        return;
    const qint64 start = first->getBlockStartTime();
    m_view->cutApartTrackForTime(&track, start, false, first);

    std::vector<IBaseChunk *> blocks;
    track.getLocationSortList(blocks, true);
    qint64 shift = 0;
    for (IBaseChunk *record : blocks) {
        auto *block = static_cast<QMediaBlockChunk *>(record);
        if (!block->getIsValidChunk() || block->getFakebodyChunk())
            continue;
        VXTLMediaTimeInfo times = block->getCurrtTimeInfo();
        if (shift == 0 && std::max(times.start, start) < std::min(endOf(*block), end))
            shift = end - times.start;
        if (shift == 0)
            continue;
        times.start += shift;
        nestCommand<VXTLSetMediaTimeCommand>(undoManager(), m_view->timelineWgt(), block, times,
                                             int(BlockMoved));
        block->setBlockStartTime(times.start);
        m_trackManager->blockMoveOperated(block, BlockMoved);
    }
}

/// Every block goes where its copy is and becomes the selected one.
void QTLMediaBlockEvent::placeRealBlocks()
{
    m_blocks.clear();
    for (const QMediaBlockChunk *copy : m_copies) {
        auto *block = static_cast<QMediaBlockChunk *>(copy->getRealBodyChunk());
        QTrackItemChunk *track = trackOf(*copy);
        block->setFakeBodyChunk(nullptr);
        block->setBlockStartTime(copy->getBlockStartTime());
        if (trackOf(*block) != track) {
            if (trackOf(*block))
                m_trackManager->removeBlockChunk(trackOf(*block), block, false);
            m_trackManager->addTrackBlockChunk(track, block);
        }
        block->SetCheck(kCheckSelected);
        m_blocks.push_back(block);
    }
}

void QTLMediaBlockEvent::recordPlacement(bool newBlocks)
{
    QVXTLUndoManager *undo = undoManager();
    if (!undo || !undo->undoStack())
        return;
    QVXTimeLineWgt *timeline = m_view->timelineWgt();
    if (newBlocks) {
        for (QMediaBlockChunk *block : m_blocks) {
            nestCommand<VXTLAddMediaCommand>(undo, timeline, block);
            m_view->motionManager()->synchrAddMotionUndoCommand(block);
        }
    } else if (QUndoCommand *parent = undo->currtCommand()) {
        (new VXTLMediaMoveCommands(timeline, m_blocks, m_zone, unsigned(m_gestureId), parent))
            ->setFirstHaveRedo();
    } else {
        pushGestureCommand(
            undo, new VXTLMediaMoveCommands(timeline, m_blocks, m_zone, unsigned(m_gestureId)));
    }
}
