#include "QTrackView.h"

#include "QMediaBlockChunk.h"
#include "QTLAudioEventFilter.h"
#include "QTLCutEventFilter.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLHeadTailManager.h"
#include "QTLKeyframeEventFilter.h"
#include "QTLMediaSignEventFilter.h"
#include "QTLMotionEventFilter.h"
#include "QTLMotionManager.h"
#include "QTLSpeedRateEventFilter.h"
#include "QTLTransitionEventFilter.h"
#include "QTLTransitionManager.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"

QTrackView::QTrackView(QVXTimeLineWgt *timeline)
    : QTableView(timeline)
{
    // The one installed last sees events first.
    m_headTailFilter = new QTLHeadTailEventFilter(this);
    m_speedRateFilter = new QTLSpeedRateEventFilter(this);
    m_audioFilter = new QTLAudioEventFilter(this);
    m_motionFilter = new QTLMotionEventFilter(this);
    m_keyframeFilter = new QTLKeyframeEventFilter(this);
    m_transitionFilter = new QTLTransitionEventFilter(this);
    m_mediaSignFilter = new QTLMediaSignEventFilter(this);
    m_cutFilter = new QTLCutEventFilter(this);
}

QTrackView::~QTrackView() = default;

void QTrackView::setUndoManager(QVXTLUndoManager *manager)
{
    m_undoManager = manager;
    headTailManager()->setUndoManager(manager);
    headTailManager()->setTimelineWgt(timelineWgt());
    transitionManager()->setUndoManager(manager);
    transitionManager()->setTimelineWgt(timelineWgt());
    motionManager()->setUndoManager(manager);
    motionManager()->setTimelineWgt(timelineWgt());
}

QVXTLUndoManager *QTrackView::undoManager() const
{
    return m_undoManager;
}

void QTrackView::setTrackManager(QTrackManager *manager)
{
    m_trackManager = manager;
    manager->setTransitionMgr(transitionManager());
    manager->setMotionMgr(motionManager());
    connect(manager, &QTrackManager::emitDeletedBlock, this, &QTrackView::blockChunkDeleted);
    connect(manager, &QTrackManager::emitBlockOperatedChange, m_speedRateFilter,
            &QTLSpeedRateEventFilter::mediaOperatedTrimChange);
    connect(manager, &QTrackManager::emitBlockOperatedChange, m_headTailFilter,
            &QTLHeadTailEventFilter::mediaOperatedTrimChange);
    connect(manager, &QTrackManager::emitBlockSelectChange, m_keyframeFilter,
            &QTLKeyframeEventFilter::mediaBlockSelectChange);
    connect(manager, &QTrackManager::emitBlockSelectChange, m_cutFilter,
            &QTLCutEventFilter::mediaBlockSelectChange);
}

QTrackManager *QTrackView::trackManager() const
{
    return m_trackManager;
}

QTimelinePrivate *QTrackView::TimelineInfo() const
{
    return timelineWgt()->TimelineInfo();
}

QVXTimeLineWgt *QTrackView::timelineWgt() const
{
    return static_cast<QVXTimeLineWgt *>(parentWidget());
}

QTLTransitionManager *QTrackView::transitionManager() const
{
    return m_transitionFilter->transitionManager();
}

QTLMotionManager *QTrackView::motionManager() const
{
    return m_motionFilter->motionManager();
}

QTLHeadTailManager *QTrackView::headTailManager() const
{
    return m_headTailFilter->headTailManager();
}

void QTrackView::setTrackOperateMode(TrackOperateMode mode)
{
    m_trackOperateMode = mode;
    if (m_trackManager)
        m_trackManager->setHiddenTracksEditable(mode == EditAllTracks);
}

bool QTrackView::trackIsEditEnable(const QTrackItemChunk *track) const
{
    return track && !track->trackIsLocked() &&
           (track->trackIsVisible() || m_trackOperateMode == EditAllTracks);
}

bool QTrackView::getIsReverse() const
{
    return timelineWgt()->getIsReverse();
}

void QTrackView::deSelectAllBlock()
{
    resetEffectCheckState();
    m_keyframeFilter->resetKeyframeCheckState(true);
    const int selected = m_trackManager->getBlockChunkSelectCount();
    for (IBaseChunk *item : *m_trackManager->trackChunks()->getChildrenList()) {
        auto *track = static_cast<QTrackItemChunk *>(item);
        if (track->getCheckCount() > 0 && trackIsEditEnable(track))
            track->setCheckAllItem(false);
    }
    if (m_trackManager->getBlockChunkSelectCount() != selected)
        m_trackManager->checkStateChanged();
    viewport()->update();
}

void QTrackView::resetBlockCheckState()
{
    QTrackItemChunk *root = m_trackManager->trackChunks();
    if (root->getCheckCount() > 0) {
        root->setCheckAllItem(false);
        m_trackManager->checkStateChanged();
    }
    m_keyframeFilter->resetKeyframeCheckState(true);
}

void QTrackView::resetEffectCheckState()
{
    m_headTailFilter->resetHeadTailCheckState();
}

void QTrackView::resetAllMediaCheckState()
{
    resetEffectCheckState();
    resetBlockCheckState();
    m_transitionFilter->resetTransCheckState();
}

void QTrackView::resetOtherMediaCheckState(MediaTypeChecks kinds)
{
    if (kinds.testFlag(CheckBlocks))
        resetBlockCheckState();
    if (kinds.testFlag(CheckHeadTails))
        resetEffectCheckState();
    if (kinds.testFlag(CheckTransitions))
        m_transitionFilter->resetTransCheckState();
}

bool QTrackView::changeBkChunkCheck(QMediaBlockChunk *block, int state)
{
    block->SetCheck(state);
    m_trackManager->checkStateChanged();
    if (state == 2)
        emit emitIsCanSplit(checkIsSelectInPlayhead());
    viewport()->update();
    return true;
}

bool QTrackView::checkIsSelectInPlayhead() const
{
    return false;
}

void QTrackView::getMediaTimeInfo(VXTLMediaTimeInfo *info, const QMediaBlockChunk *block) const
{
    *info = block->getCurrtTimeInfo();
}

void QTrackView::refreshMediaTimeInfo(const VXTLMediaTimeInfo *info, QMediaBlockChunk *block,
                                      int operate)
{
    block->setBlockDuration(info->duration);
    block->setBlockStartTime(info->start);
    block->setTrimLeftTimeLeng(info->trimLeft);
    block->setTrimRightTimeLeng(info->trimRight);
    block->setBlockRightAppendLeng(info->rightAppend);
    m_trackManager->blockMoveOperated(block, operate);
    m_trackManager->updateMaxTime(-1);
    viewport()->update();
}

void QTrackView::blockChunkDeleted(QMediaBlockChunk *block, bool bDelete)
{
    if (!block || !bDelete)
        return;
    m_motionFilter->deletedBlockChunk(block, true);
    m_speedRateFilter->deletedBlockChunk(block, true);
    m_mediaSignFilter->deletedBlockChunk(block, true);
    m_keyframeFilter->deletedBlockChunk(block, true);
}
