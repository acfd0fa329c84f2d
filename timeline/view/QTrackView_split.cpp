#include "BlockTimes.h"
#include "BlockTransitions.h"
#include "QTLKeyframeEventFilter.h"
#include "QTLMotionManager.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "TimelineBatch.h"
#include "UndoBracket.h"
#include "VXTLAddMediaCommand.h"
#include "VXTLSetMediaCheckCommand.h"
#include "VXTLSetMediaTimeCommand.h"

#include <algorithm>

namespace {

bool canSplit(const QMediaBlockChunk &block, qint64 time)
{
    // A drag copy and the block that it stands for belong to the drag.
    if (block.getRealBodyChunk() || block.getFakebodyChunk() || !spans(block, time))
        return false;
    const qint64 shorter = std::min(time - block.getBlockStartTime(), endOf(block) - time);
    return shorter >= block.getMinimumDuration() || shorter >= block.getMinimumDurationNoTrans();
}

}  // namespace

void QTrackView::cutApartSelectChunk()
{
    if (isEditRefused())
        return;
    m_trackManager->trackOpeateChange();
    const qint64 time = playTime();
    // An empty step would cost the user all that he could still redo.
    if (!isAnySelectedAt(time, [time](const auto &block) { return canSplit(block, time); }))
        return;
    const UndoBracket bracket(m_undoManager, QStringLiteral("split select Media for PlayTime"));
    cutApartSelectChunkForTime(time);
}

void QTrackView::cutApartSelectChunkForTime(qint64 time)
{
    const TimelineBatch batch(m_trackManager);
    bool split = false;
    for (QTrackItemChunk *track : tracksByRow())
        split |= cutApartTrackForTime(track, time, true, nullptr);
    if (!split)
        return;
    m_trackManager->updateMaxTime(-1);  // the right part may start last now
    resizeMaxWidth();
    viewport()->update();
    m_trackManager->checkStateChanged();
    updataSplitBkState();
}

bool QTrackView::cutApartTrackForTime(QTrackItemChunk *track, qint64 time, bool selectedOnly,
                                      QMediaBlockChunk *moving)
{
    if (!track || (selectedOnly && track->getCheckCount() == 0))
        return false;
    for (QMediaBlockChunk *block : track->timeIndex().blocksTouching(time, time)) {
        if ((selectedOnly && !isSelected(*block)) || !canSplit(*block, time))
            continue;
        cutApart(track, block, time, selectedOnly, moving);
        return true;
    }
    return false;
}

/// The block keeps its left part. The selection, if it counts here, goes over to the right one.
void QTrackView::cutApart(QTrackItemChunk *track, QMediaBlockChunk *left, qint64 time,
                          bool moveSelection, const QMediaBlockChunk *moving)
{
    const VXTLMediaTimeInfo whole = left->getCurrtTimeInfo();
    const VXTLMediaTimeInfo leftTimes = left->timesBetween(whole, whole.start, time);
    const VXTLMediaTimeInfo rightTimes = left->timesBetween(whole, time, endOf(*left));

    if (moveSelection) {
        m_keyframeFilter->setMediaKeyframeUnSelect(left);
        nestCommand<VXTLSetMediaCheckCommand>(m_undoManager, timelineWgt(), left, false);
        left->SetCheck(0);
    }
    QVariant data = left->getVariant();
    m_trackManager->copyBlockChunkData(left, data);
    QMediaBlockChunk *right = m_trackManager->creatBlockChunk(whole.duration, left->getMediaType());
    right->copyBlockData(*left);
    right->setVariant(data);

    nestCommand<VXTLSetMediaTimeCommand>(m_undoManager, timelineWgt(), left, leftTimes,
                                         int(BlockRightChanged));
    applyTimes(left, leftTimes, BlockRightChanged);
    m_trackManager->addTrackBlockChunk(track, right);
    if (moveSelection)
        right->SetCheck(kCheckSelected);
    nestCommand<VXTLAddMediaCommand>(m_undoManager, timelineWgt(), right);
    motionManager()->apartMediaChunkMotion(right, left);
    nestCommand<VXTLSetMediaTimeCommand>(m_undoManager, timelineWgt(), right, rightTimes,
                                         int(BlockLeftChanged));
    applyTimes(right, rightTimes, BlockLeftChanged);
    BlockTransitions(*timelineWgt()).divide(left, right, moving);
}
