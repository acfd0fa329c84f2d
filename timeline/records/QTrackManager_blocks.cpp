#include "QTrackManager.h"

#include "BlockTimes.h"
#include "QMediaDataRefresh.h"
#include "QTLMotionManager.h"
#include "QTLTransitionManager.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "TimelineBatch.h"
#include "TreeRange.h"
#include "VXTLRemoveMediaCommand.h"
#include "VXTLSetMediaTimeCommand.h"

#include <algorithm>

int QTrackManager::getBlockChunkCount() const
{
    int count = 0;
    for (const QTrackItemChunk *track : tracksOf(*m_root))
        count += track->getChildrenCount();
    return count;
}

void QTrackManager::getBlockChunkListForType(QList<QMediaBlockChunk *> &list,
                                             blockMediaType type) const
{
    for (const QTrackItemChunk *track : tracksOf(*m_root)) {
        for (QMediaBlockChunk *block : blocksOf(*track)) {
            if (block->getMediaType() == type)
                list.append(block);
        }
    }
}

QMediaBlockChunk *QTrackManager::creatBlockChunk(qint64 duration, blockMediaType type) const
{
    if (duration < 1)
        return nullptr;
    auto *block = new QMediaBlockChunk;
    block->setBlockDuration(duration);
    block->setMediaType(type);
    return block;
}

QMediaBlockChunk *QTrackManager::creatAddBlockChunk(QTrackItemChunk *track, qint64 duration,
                                                    qint64 start, blockMediaType type,
                                                    qint64 trimLeft, qint64 trimRight)
{
    QMediaBlockChunk *block = track ? creatBlockChunk(duration, type) : nullptr;
    if (!block)
        return nullptr;
    if (start < 0) {
        const QMediaBlockChunk *last = track->getLastLocationNode();
        start = last ? endOf(*last) : 0;
    }
    block->setSourceDoration(duration + trimLeft + trimRight);
    block->setBlockStartTime(start);
    block->setTrimLeftTimeLeng(trimLeft);
    block->setTrimRightTimeLeng(trimRight);
    addTrackBlockChunk(track, block);
    if (blockChunkCompareMaxTime(endOf(*block)) >= 0)
        updateMaxTime(endOf(*block));
    return block;
}

void QTrackManager::addTrackBlockChunk(QTrackItemChunk *track, QMediaBlockChunk *block)
{
    if (!track || !block)
        return;
    if (block->getIsNeedRefreshMediaData()) {
        emit emitBlockRefreshMediaData(block);
        block->setIsNeedRefreshMediaData(false);
    }
    track->addChildren(block);
    m_mediaDataRefresh->creatRefreshObject(block);
    if (block->getIsValidChunk())
        emit emitAddedBlock(block);
}

void QTrackManager::removeBlockChunk(QTrackItemChunk *track, QMediaBlockChunk *block, bool release)
{
    if (!track || !block)
        return;
    block->SetCheck(0);
    if (release)
        m_mediaDataRefresh->removeRefreshObject(block);
    if (block->getIsValidChunk())
        emit emitDeletedBlock(block, release);
    track->removeChildNote(block);
}

/// Records the deletion while the block still has everything that undo must bring back.
void QTrackManager::deleteBlock(QTrackItemChunk *track, QMediaBlockChunk *block)
{
    if (m_transitionMgr)
        m_transitionMgr->releaseMediaBridge(block);
    if (m_motionMgr)
        m_motionMgr->releaseMediaMotion(block);
    pushCommand<VXTLRemoveMediaCommand>(m_undoManager, m_timelineWgt.data(), block);
    removeBlockChunk(track, block, true);
    delete block;
}

void QTrackManager::deleteSelectBlockChunk()
{
    const TimelineBatch batch(this);
    qint64 largestEnd = 0;
    bool deleted = false;
    for (QTrackItemChunk *track : tracksOf(*m_root)) {
        if (track->isFixedMainTrack())
            continue;
        for (unsigned int index = 0; track->getCheckCount() > 0;) {
            auto *block = static_cast<QMediaBlockChunk *>(track->getChildren(index));
            if (!block)
                break;
            if (!isSelected(*block) || !block->getIsValidChunk()) {
                ++index;
                continue;
            }
            largestEnd = std::max(largestEnd, endOf(*block));
            deleteBlock(track, block);
            deleted = true;
        }
    }
    if (deleted)
        checkStateChanged();
    shortenAfterDeletion(largestEnd);
}

void QTrackManager::rippleDeleteSelectBlockChunk()
{
    const TimelineBatch batch(this);
    bool deleted = false;
    for (QTrackItemChunk *track : tracksOf(*m_root)) {
        if (track->isFixedMainTrack() || track->getCheckCount() == 0)
            continue;
        std::vector<VXTLMediaTimeInfo> gaps;
        for (unsigned int index = 0; track->getCheckCount() > 0;) {
            auto *block = static_cast<QMediaBlockChunk *>(track->getChildren(index));
            if (!block)
                break;
            if (!isSelected(*block)) {
                ++index;
                continue;
            }
            gaps.push_back(block->getCurrtTimeInfo());
            deleteBlock(track, block);
        }
        closeGaps(track, std::move(gaps));
        deleted = true;
    }
    if (deleted)
        checkStateChanged();
    if (m_fixedPlayTime == 0) {
        m_maxTimeWaits = false;
        m_maxTime = endOfLastBlocks();
        announcePlayDuration(m_maxTime);
    }
}

/// Moves every block left by the lengths of the gaps that began before it, each block once.
void QTrackManager::closeGaps(QTrackItemChunk *track, std::vector<VXTLMediaTimeInfo> gaps)
{
    std::sort(gaps.begin(), gaps.end(), [](const VXTLMediaTimeInfo &a, const VXTLMediaTimeInfo &b) {
        return a.start < b.start;
    });
    std::vector<IBaseChunk *> blocks;
    track->getLocationSortList(blocks, true);
    auto gap = gaps.cbegin();
    qint64 shift = 0;
    for (IBaseChunk *record : blocks) {
        auto *block = static_cast<QMediaBlockChunk *>(record);
        VXTLMediaTimeInfo times = block->getCurrtTimeInfo();
        for (; gap != gaps.cend() && gap->start < times.start; ++gap)
            shift += gap->duration;
        const qint64 start = std::max<qint64>(times.start - shift, 0);
        if (start == times.start)
            continue;
        times.start = start;
        pushCommand<VXTLSetMediaTimeCommand>(m_undoManager, m_timelineWgt.data(), block, times,
                                             int(BlockMoved));
        block->setBlockStartTime(start);
        blockMoveOperated(block, BlockMoved);
    }
}

/// The timeline gets shorter when the blocks that ended it are gone.
void QTrackManager::shortenAfterDeletion(qint64 largestEnd)
{
    if (largestEnd >= 1 && maxTime() <= largestEnd)
        updateMaxTime(0);
}
