#include "QTrackManager.h"

#include "BlockTimes.h"
#include "QCombinerTrackManger.h"
#include "QEffectController.h"
#include "QTLCombinerController.h"
#include "QTLMotionManager.h"
#include "QTLTransitionController.h"
#include "QTLTransitionManager.h"
#include "QTransitionBlockChunk.h"
#include "QTransitionBridgeChunk.h"
#include "TreeRange.h"

#include <algorithm>

int QTrackManager::getBlockChunkSelectCount() const
{
    return m_root->getCheckCount();
}

void QTrackManager::getBlockChunkSelectList(QList<QMediaBlockChunk *> &list, bool skipFixed) const
{
    int row = -1;
    for (const QTrackItemChunk *track : tracksOf(*m_root)) {
        ++row;
        if (track->getCheckCount() == 0 || (skipFixed && track->isFixedMainTrack()))
            continue;
        for (QMediaBlockChunk *block : blocksOf(*track)) {
            if (!isSelected(*block))
                continue;
            block->setTempRow(row);
            list.append(block);
        }
    }
}

void QTrackManager::setTrackVisible(QTrackItemChunk *track, bool visible)
{
    if (!track)
        return;
    const int selected = track->getCheckCount();
    track->setTrackVisible(visible);
    if (!visible && !m_hiddenTracksEditable)
        deselectTrack(track);
    emit emitTrackVisible(track, visible);
    if (track->getCheckCount() != selected)
        checkStateChanged();
}

void QTrackManager::setTrackLocked(QTrackItemChunk *track, bool locked)
{
    if (!track)
        return;
    const int selected = track->getCheckCount();
    track->setTrackLocked(locked);
    if (locked)
        deselectTrack(track);
    emit emitTrackLocked(track, locked);
    if (track->getCheckCount() != selected)
        checkStateChanged();
}

void QTrackManager::deselectTrack(QTrackItemChunk *track)
{
    track->setCheckAllItem(false);
    setTrackEffectCheck(track, false);
    setTrackTransCheck(track, false);
}

void QTrackManager::setTrackEffectCheck(QTrackItemChunk *track, bool checked)
{
    for (const QMediaBlockChunk *block : blocksOf(*track)) {
        const QEffectController *effects = block->effectControllerIfAny();
        if (QTreeNode *root = effects ? effects->getEffectChunks() : nullptr)
            root->setCheckAllItem(checked);
    }
}

void QTrackManager::setTrackTransCheck(QTrackItemChunk *track, bool checked)
{
    for (const QMediaBlockChunk *block : blocksOf(*track)) {
        const QTLTransitionController *controller = block->transitionControllerIfAny();
        if (!controller)
            continue;
        for (const bool head : {true, false}) {
            const QTransitionBlockChunk *transition = controller->getTransition(head);
            if (QTransitionBridgeChunk *bridge =
                    transition ? transition->getBridgeObject() : nullptr)
                bridge->SetCheck(checked ? kCheckSelected : 0);
        }
    }
}

void QTrackManager::setEffectBlockCheck(bool checked)
{
    for (QTrackItemChunk *track : tracksOf(*m_root))
        setTrackEffectCheck(track, checked);
}

bool QTrackManager::copySelectBlockChunk()
{
    QList<QMediaBlockChunk *> selected;
    getBlockChunkSelectList(selected, true);
    if (selected.isEmpty())
        return false;
    clearBkChunkClipboard();
    if (m_transitionMgr)
        m_transitionMgr->clearTransitionClipboard();
    m_copyMinimum = selected.first()->getBlockStartTime();
    m_copyMinRow = selected.first()->getTempRow();
    for (QMediaBlockChunk *block : qAsConst(selected)) {
        m_clipboard.append(copyForClipboard(block));
        m_copyMinimum = std::min(m_copyMinimum, block->getBlockStartTime());
        m_copyMinRow = std::min(m_copyMinRow, block->getTempRow());
    }
    return true;
}

QMediaBlockChunk *QTrackManager::copyForClipboard(QMediaBlockChunk *block)
{
    QVariant variant = block->getVariant();
    copyBlockChunkData(block, variant);
    auto *copy = new QMediaBlockChunk;
    copy->copyBlockData(*block);
    copy->setVariant(variant);
    if (m_transitionMgr && block->transitionControllerIfAny()) {
        for (const bool head : {true, false}) {
            QTransitionBlockChunk *transition = m_transitionMgr->copySelectBlockChunkTrans(
                block->transitionControllerIfAny()->getTransition(head));
            if (!transition)
                continue;
            transition->setParentMediaChunk(copy);
            copy->getTransitionController()->setTransition(transition, head);
        }
    }
    if (m_motionMgr && block->motionControllerIfAny())
        m_motionMgr->copySelectBlockChunkMotion(copy, block);
    return copy;
}

void QTrackManager::clearBkChunkClipboard()
{
    for (QMediaBlockChunk *copy : qAsConst(m_clipboard)) {
        QTLMotionManager::releaseMediaAllMotion(copy);
        delete copy;
    }
    m_clipboard.clear();
}

bool QTrackManager::copyMediaBlockData(QMediaBlockChunk *target, QMediaBlockChunk *source) const
{
    target->copyBlockData(*source);
    return true;
}

void QTrackManager::copyBlockChunkData(QMediaBlockChunk *block, QVariant &variant)
{
    emit emitBlockChunkCopyData(block, variant);
}

bool QTrackManager::setCombinedMediaData(QMediaBlockChunk *block)
{
    if (!block || block->getMediaType() != MediaCombined)
        return false;
    QTrackItemChunk *tracks = block->getCombinerController()->trackItemChunks();
    if (!tracks)
        return false;
    if (!m_combinedMedia) {
        // A block from one of the tracks that are about to go must survive them.
        if (QTreeNode *track = block->getParent(); track && m_root->indexOf(track) >= 0) {
            track->removeChildNote(block);
            m_keptMedia.reset(block);
        }
        releaseDatas();
        delete m_root;
    }
    m_combinedMedia = block;
    m_root = tracks;
    refreshTrackID();
    emit emitCombinedMediaChanged();
    return true;
}

void QTrackManager::refreshOperatedCombinerTime(QMediaBlockChunk *block, int operate)
{
    if (!block || block->getMediaType() != MediaCombined)
        return;
    QCombinerTrackManger combiner;
    combiner.setCombinerMediaChunk(block);
    const QTrackItemChunk *tracks = combiner.currtTrackItems();
    if (!tracks || tracks->getChildrenCount() == 0)
        return;
    combiner.syncRatioToTime();
    for (const QTrackItemChunk *track : tracksOf(*tracks)) {
        for (QMediaBlockChunk *inner : blocksOf(*track))
            blockMoveOperated(inner, operate);
    }
}
