#include "QTrackManager.h"

#include "BlockTimes.h"
#include "QCombinerTrackManger.h"
#include "QMediaDataRefresh.h"
#include "QTLMotionManager.h"
#include "QTLTransitionManager.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"
#include "TreeRange.h"

#include <algorithm>

QTrackManager::QTrackManager(QObject *parent)
    : QObject(parent)
    , m_root(new QTrackItemChunk)
    , m_mediaDataRefresh(std::make_unique<QMediaDataRefresh>())
{
    if (!QCombinerTrackManger::getTrackManger())
        QCombinerTrackManger::setTrackManager(this);
}

QTrackManager::~QTrackManager()
{
    if (QCombinerTrackManger::getTrackManger() == this)
        QCombinerTrackManger::setTrackManager(nullptr);
    m_mediaDataRefresh.reset();
    releaseDatas();
    if (!m_combinedMedia)
        delete m_root;
    QTLMotionManager::releaseMediaAllMotion(m_keptMedia.get());
    clearBkChunkClipboard();
}

void QTrackManager::addRef()
{
    ++m_references;
}

void QTrackManager::release()
{
    if (--m_references == 0)
        delete this;
}

void QTrackManager::setUndoManager(QVXTLUndoManager *manager)
{
    m_undoManager = manager;
}

QVXTLUndoManager *QTrackManager::undoManager() const
{
    return m_undoManager;
}

void QTrackManager::setTimelineWgt(QVXTimeLineWgt *timeline)
{
    m_timelineWgt = timeline;
    m_mediaDataRefresh->setTimelineWgt(timeline);
}

void QTrackManager::setTransitionMgr(QTLTransitionManager *manager)
{
    m_transitionMgr = manager;
}

void QTrackManager::setMotionMgr(QTLMotionManager *manager)
{
    m_motionMgr = manager;
}

QMediaDataRefresh *QTrackManager::mediaDataRefreshObject() const
{
    return m_mediaDataRefresh.get();
}

qint64 QTrackManager::getPlayDuration() const
{
    return m_fixedPlayTime != 0 ? m_fixedPlayTime : maxTime();
}

qint64 QTrackManager::maxTime() const
{
    return m_maxTimeWaits ? endOfLastBlocks() : m_maxTime;
}

void QTrackManager::updateMaxTime(qint64 time)
{
    if (m_fixedPlayTime != 0)
        return;
    // Each of many blocks asks for this, but only the last answer counts.
    if (time < 1 && isInBatch())
        m_maxTimeWaits = true;
    else
        setMaxTime(time < 1 ? endOfLastBlocks() : time);
}

void QTrackManager::setMaxTime(qint64 time)
{
    m_maxTimeWaits = false;
    if (time == m_maxTime)
        return;
    m_maxTime = time;
    announcePlayDuration(time);
}

void QTrackManager::setFixedPlayTime(qint64 time)
{
    if (time == m_fixedPlayTime)
        return;
    setMaxTime(maxTime());
    m_fixedPlayTime = time;
    announcePlayDuration(time);
}

int QTrackManager::blockChunkCompareMaxTime(qint64 time) const
{
    const qint64 end = maxTime();
    return time < 1 || time < end ? -1 : time > end ? 1 : 0;
}

/// The timeline ends with the block that starts last on its track, even if another ends later.
qint64 QTrackManager::endOfLastBlocks() const
{
    qint64 end = 0;
    for (const QTrackItemChunk *track : tracksOf(*m_root)) {
        if (const QMediaBlockChunk *last = track->getLastLocationNode())
            end = std::max(end, endOf(*last));
    }
    return end;
}

void QTrackManager::announcePlayDuration(qint64 time)
{
    if (isInBatch())
        m_waitingDuration = time;
    else
        emit emitPlayDurationChange(time);
}

void QTrackManager::checkStateChanged()
{
    if (isInBatch())
        m_selectChangeWaits = true;
    else
        emit emitBlockSelectChange();
}

void QTrackManager::beginBatch()
{
    ++m_batchDepth;
}

void QTrackManager::endBatch()
{
    if (m_batchDepth == 1)
        setMaxTime(maxTime());
    if (--m_batchDepth > 0)
        return;
    if (std::exchange(m_selectChangeWaits, false))
        emit emitBlockSelectChange();
    if (const auto time = std::exchange(m_waitingDuration, std::nullopt))
        emit emitPlayDurationChange(*time);
    emit emitBatchFinished();
}

void QTrackManager::trackOpeateChange()
{
    if (m_undoManager)
        m_undoManager->finishGesture();
    emit emitTrackOpeateChange();
}

void QTrackManager::refreshBKChunk(QMediaBlockChunk *block)
{
    if (block)
        emit emitRefreshBlock(block);
}

void QTrackManager::blockMoveOperated(QMediaBlockChunk *block, int operate)
{
    refreshOperatedCombinerTime(block, operate);
    emit emitBlockOperatedChange(block, operate);
}
