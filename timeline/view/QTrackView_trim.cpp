#include "BlockEdit.h"
#include "BlockTimes.h"
#include "BlockTrim.h"
#include "QTLAudioEventFilter.h"
#include "QTLPlayControl.h"
#include "QTLSpeedRateController.h"
#include "QTLTransitionEventFilter.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RecordCommand.h"
#include "UndoPause.h"
#include "VXTLSetMediaTimeCommand.h"

#include <algorithm>

void QTrackView::getMediaTimeInfo(VXTLMediaTimeInfo *info, const QMediaBlockChunk *block) const
{
    *info = block->getCurrtTimeInfo();
}

void QTrackView::refreshMediaTimeInfo(const VXTLMediaTimeInfo *info, QMediaBlockChunk *block,
                                      int operate)
{
    block->setTimes(*info);
    m_trackManager->blockMoveOperated(block, operate);
    m_trackManager->updateMaxTime(-1);
    resizeMaxWidth();
    viewport()->update();
}

/// Gives a block new times and tells it.
void QTrackView::applyTimes(QMediaBlockChunk *block, const VXTLMediaTimeInfo &times, int operate)
{
    block->setTimes(times);
    m_trackManager->blockMoveOperated(block, operate);
    m_audioFilter->correctMediaFadeTime(block, operate == BlockLeftChanged);
}

/// The same, recorded as a step of its own or of the open bracket.
void QTrackView::changeTimes(QMediaBlockChunk *block, const VXTLMediaTimeInfo &times, int operate)
{
    pushCommand<VXTLSetMediaTimeCommand>(m_undoManager, timelineWgt(), block, times, operate);
    applyTimes(block, times, operate);
}

void QTrackView::trimBlockChunkToPlayhead(bool start)
{
    trimBlockChunkToTime(start, playTime());
}

void QTrackView::trimBlockChunkToTime(bool start, qint64 time)
{
    finishGesture();
    // An empty step would cost the user all that he could still redo.
    if (!isAnySelectedAt(time, [](const QMediaBlockChunk &block) {
            return block.getBlockDuration() > block.getMinimumDuration();
        }))
        return;
    m_trackManager->trackOpeateChange();
    const BlockEdit edit(*this, start ? QStringLiteral("trimBlockChunkToPlayhead:start")
                                      : QStringLiteral("trimBlockChunkToPlayhead:end"));
    for (const QTrackItemChunk *track : tracksByRow()) {
        if (track->getCheckCount() == 0)
            continue;
        for (QMediaBlockChunk *block : track->timeIndex().blocksTouching(time, time)) {
            if (isSelected(*block) && spans(*block, time) && trimTo(block, time, start))
                break;
        }
    }
}

/// Cuts off what lies before or after `time`. False when the block cannot get any shorter.
bool QTrackView::trimTo(QMediaBlockChunk *block, qint64 time, bool start)
{
    const VXTLMediaTimeInfo now = block->getCurrtTimeInfo();
    const qint64 end = endOf(*block);
    const qint64 least = BlockTrim::minimumFor(now.duration, block->getMinimumDuration());
    const VXTLMediaTimeInfo times =
        start ? block->timesBetween(now, std::min(time, end - least), end)
              : block->timesBetween(now, now.start, std::max(time, now.start + least));
    if (times.duration == now.duration)
        return false;
    changeTimes(block, times, start ? BlockLeftChanged : BlockRightChanged);
    return true;
}

qint64 QTrackView::trimBkChunk(QMediaBlockChunk *block, qint64 time, bool left)
{
    if (!block)
        return -1;
    m_trackManager->trackOpeateChange();
    const BlockTrim trim(block, *this, false);
    const VXTLMediaTimeInfo now = block->getCurrtTimeInfo();
    const VXTLMediaTimeInfo times = left ? trim.timesForStart(now, time - now.start)
                                         : trim.timesForEnd(now, time - endOf(*block));
    if (times.duration != now.duration) {
        const BlockEdit edit(*this, QStringLiteral("trimBkChunk"));
        changeTimes(block, times, left ? BlockLeftChanged : BlockRightChanged);
    }
    return left ? block->getBlockStartTime() : endOf(*block);
}

void QTrackView::changeBkChunkDuration(QMediaBlockChunk *block, qint64 duration)
{
    const auto *track = block ? static_cast<const QTrackItemChunk *>(block->getParent()) : nullptr;
    if (!track || duration < 0)
        return;
    m_trackManager->trackOpeateChange();
    const VXTLMediaTimeInfo now = block->getCurrtTimeInfo();
    duration = std::max(duration, BlockTrim::minimumFor(now.duration, block->getMinimumDuration()));
    if (!block->stretchEnable() && !m_rightAppend)
        duration = std::min(duration, now.duration + now.trimRight);
    const qint64 growth = duration - now.duration;
    if (growth == 0)
        return;
    const BlockEdit edit(*this, QStringLiteral("changeBkChunkDuration"));
    std::vector<QMediaBlockChunk *> followers;
    for (const TrackTimeIndex::Entry &entry : track->timeIndex().entries()) {
        if (entry.start > now.start)
            followers.push_back(entry.block);
    }
    changeTimes(block, block->timesBetween(now, now.start, now.start + duration),
                BlockRightChanged);
    for (QMediaBlockChunk *follower : followers) {
        VXTLMediaTimeInfo moved = follower->getCurrtTimeInfo();
        moved.start = std::max<qint64>(moved.start + growth, 0);
        changeTimes(follower, moved, BlockMoved);
    }
}

bool QTrackView::changeBkChunkSpeed(QMediaBlockChunk *block, unsigned int &speed)
{
    const auto *track = block ? static_cast<const QTrackItemChunk *>(block->getParent()) : nullptr;
    if (!track || speed == 0)
        return false;
    m_trackManager->trackOpeateChange();
    if (speed == block->getMediaSpeed())
        return false;
    const double base = QBaseTrackChunk::baseSpeedRate();
    const qint64 start = block->getBlockStartTime();
    // The length that the block has at normal speed.
    const double source = double(block->getSourceBlockDuration()) * block->getBlockSpeedRate();
    qint64 duration = qint64(source / (speed / base));
    qint64 limit = 0;
    const QMediaBlockChunk *next = track->getNextLocationNode(block);
    if (next && next->getBlockStartTime() <= start + duration)
        limit = next->getBlockStartTime() - start;
    const qint64 least =
        BlockTrim::minimumFor(block->getBlockDuration(), block->getMinimumDuration());
    if (duration < least)
        limit = least;
    if (limit > 0) {
        duration = limit;
        speed = unsigned(base * source / double(limit));
    }
    {
        const UndoPause pause(m_undoManager);
        block->setBlockSpeed(speed);
        block->setBlockDuration(duration);
        fitContents(block);
        m_transitionFilter->deleteDisconnectBridge(true);
    }
    allMainTrackSort();  // recorded, as earlier steps must find the blocks that move up
    resizeMaxWidth();
    return true;
}

void QTrackView::setMediaReverse(QMediaBlockChunk *block, bool reverse)
{
    if (!block || block->isReversed() == reverse)
        return;
    finishGesture();
    block->setReversed(reverse);
    VXTLMediaTimeInfo times = block->getCurrtTimeInfo();
    std::swap(times.trimLeft, times.trimRight);
    block->setTimes(times);
    if (QTLSpeedRateController *speed = block->speedRateControllerIfAny()) {
        QList<QTLSpeedRateInfo> sections = speed->getMultiSpeedRate();
        std::reverse(sections.begin(), sections.end());
        speed->setMultiSpeedRate(sections);
    }
    m_trackManager->blockMoveOperated(block, BlockLeftChanged);
    m_audioFilter->reRefreshAudioData(block);
}

bool QTrackView::canSeekToMedia(bool next) const
{
    const std::vector<QTrackItemChunk *> tracks = tracksByRow();
    const bool hasBlocks =
        std::any_of(tracks.begin(), tracks.end(), [](const QTrackItemChunk *track) {
            return track->trackIsVisible() && track->getChildrenCount() > 0;
        });
    return hasBlocks && (next ? playTime() <= playValidDuration() : playTime() != 0);
}

void QTrackView::seekToMedia(bool next)
{
    const qint64 time = playTime();
    qint64 target = next ? playValidDuration() : 0;
    for (const QTrackItemChunk *track : tracksByRow()) {
        if (!track->trackIsVisible())
            continue;
        TrackTimeIndex &blocks = track->timeIndex();
        const QMediaBlockChunk *block =
            next ? blocks.startingAfter(time) : blocks.startingBefore(time);
        if (block)
            target = next ? std::min(target, block->getPlayStartTime())
                          : std::max(target, block->getPlayStartTime());
    }
    m_playControl->setCurrentTime(target, true);
    emit m_playControl->emitPlayTimeEdit(target);
}
