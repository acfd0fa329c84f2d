#include "QTLTransitionManager.h"

#include "BlockTimes.h"
#include "QCopyTransitionBridgeChunk.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "TransitionLinks.h"
#include "TreeRange.h"
#include "VXTLAddTransBridgeCommand.h"
#include "VXTLRemoveTransitionCommand.h"

#include <QSignalBlocker>

#include <algorithm>

namespace {

using Bridges = TreeRange<QTransitionBridgeChunk>;

QTransitionBridgeChunk *findById(const QTreeNode &bridges, qint64 id)
{
    for (QTransitionBridgeChunk *bridge : Bridges(bridges)) {
        if (id >= 0 && bridge->getBridgeId() == id)
            return bridge;
    }
    return nullptr;
}

/// Takes the transition out of its bridge, if it has one.
void unlink(QTransitionBlockChunk *transition)
{
    QTransitionBridgeChunk *bridge = bridgeOf(transition);
    if (!bridge)
        return;
    if (QTransitionBlockChunk *partner = partnerOf(transition))
        partner->setBridgeDuration(0);
    bridge->setTransitionNote(nullptr, !transition->getIsHeadTransition());
    transition->releaseBridge();
}

}  // namespace

QTLTransitionManager::QTLTransitionManager(QObject *parent)
    : QObject(parent)
    , m_bridges(std::make_unique<QTreeNode>())
    , m_clipboard(std::make_unique<QTreeNode>())
{
}

QTLTransitionManager::~QTLTransitionManager()
{
    const QSignalBlocker quiet(this);  // the track view listens, and is half destroyed by now
    releaseAllTransition();
    clearTransitionClipboard();
}

void QTLTransitionManager::setUndoManager(QVXTLUndoManager *manager)
{
    m_undoManager = manager;
}

QVXTLUndoManager *QTLTransitionManager::undoManager() const
{
    return m_undoManager;
}

void QTLTransitionManager::setTimelineWgt(QVXTimeLineWgt *timeline)
{
    m_timeline = timeline;
}

QTreeNode *QTLTransitionManager::BridgeChunks() const
{
    return m_bridges.get();
}

int QTLTransitionManager::getTransChunkSelectCount() const
{
    return m_bridges->getCheckCount();
}

QTransitionBridgeChunk *QTLTransitionManager::getTransitionSelected() const
{
    for (IBaseChunk *bridge : *m_bridges->getChildrenList()) {
        if (isSelected(*bridge))
            return static_cast<QTransitionBridgeChunk *>(bridge);
    }
    return nullptr;
}

void QTLTransitionManager::transCheckStateChanged()
{
    emit emitTransSelectChange();
}

QTransitionBridgeChunk *QTLTransitionManager::createTransBridge()
{
    auto *bridge = new QTransitionBridgeChunk;
    bridge->setBridgeId(qint64(bridge));
    return bridge;
}

QTransitionBridgeChunk *QTLTransitionManager::createBridge()
{
    QTransitionBridgeChunk *bridge = createTransBridge();
    m_bridges->addChildren(bridge);
    return bridge;
}

QTransitionBlockChunk *QTLTransitionManager::createTransChunk()
{
    return new QTransitionBlockChunk;
}

QTransitionBlockChunk *QTLTransitionManager::creatTransition(qint64 duration, qint64 bridgeDuration,
                                                             bool head)
{
    QTransitionBlockChunk *transition = createTransChunk();
    transition->setTransitionDuration(duration);
    transition->setBridgeDuration(bridgeDuration);
    transition->setIsHeadTransition(head);
    return transition;
}

QTransitionBlockChunk *QTLTransitionManager::addTransitionToMedia(QMediaBlockChunk *block,
                                                                  qint64 duration,
                                                                  qint64 bridgeDuration, bool head)
{
    return TL::takesTransitions(block) ? restoreTransition(block, duration, bridgeDuration, head)
                                       : nullptr;
}

QTransitionBlockChunk *QTLTransitionManager::restoreTransition(QMediaBlockChunk *block,
                                                               qint64 duration,
                                                               qint64 bridgeDuration, bool head)
{
    if (!block)
        return nullptr;
    deleteTransition(transitionOf(block, head), true);
    QTransitionBlockChunk *transition = creatTransition(duration, bridgeDuration, head);
    transition->setParentMediaChunk(block);
    block->getTransitionController()->restoreTransition(transition, head);
    m_onBlocks.insert(transition);
    return transition;
}

void QTLTransitionManager::createBridgeTrans(QTransitionBridgeChunk *bridge,
                                             QTransitionBlockChunk *transition)
{
    if (!bridge || !transition)
        return;
    unlink(transition);
    unlink(sideOf(bridge, transition->getIsHeadTransition()));
    transition->setBridgeObject(bridge);
    if (QTransitionBlockChunk *partner = partnerOf(transition)) {
        partner->setBridgeDuration(transition->getTransitionDuration());
        transition->setBridgeDuration(partner->getTransitionDuration());
    }
}

bool QTLTransitionManager::addTransToBridge(QTransitionBridgeChunk *bridge,
                                            QTransitionBlockChunk *transition)
{
    if (!bridge || !transition)
        return false;
    const qint64 duration = transition->getTransitionDuration();
    QTransitionBlockChunk *partner = sideOf(bridge, !transition->getIsHeadTransition());
    const bool partnerChanges = partner && partner->getBridgeDuration() != duration;
    if (partner)
        partner->setTransitionDuration(duration);
    createBridgeTrans(bridge, transition);
    if (partnerChanges)
        emit emitTransDurtionChange(partner);
    emit emitAddedTrans(transition);
    emit emitAddTransBridgeDurtionChange(bridge);
    return true;
}

QTransitionBridgeChunk *QTLTransitionManager::addTransitionBridge(QTransitionBlockChunk *transition)
{
    if (!transition || bridgeOf(transition))
        return bridgeOf(transition);
    QTransitionBridgeChunk *bridge = findBridgeForId(transition->getBridgeId());
    if (!bridge)
        bridge = createBridge();
    createBridgeTrans(bridge, transition);
    return bridge;
}

void QTLTransitionManager::addTransBridge(QTransitionBridgeChunk *bridge)
{
    if (!bridge)
        return;
    if (bridge->getParent() != m_bridges.get())
        m_bridges->addChildren(bridge);
    emit emitAddedBridge(bridge);
    nestCommand<VXTLAddTransBridgeCommand>(m_undoManager, m_timeline.data(), bridge);
}

QTransitionBridgeChunk *QTLTransitionManager::findBridgeForId(qint64 id) const
{
    return findById(*m_bridges, id);
}

QTransitionBridgeChunk *QTLTransitionManager::findCopyBridgeForId(qint64 id) const
{
    return findById(*m_clipboard, id);
}

void QTLTransitionManager::changeTransDuration(QTransitionBlockChunk *transition, qint64 duration)
{
    if (!transition)
        return;
    duration = std::max(duration, QTransitionBlockChunk::kShortest);
    transition->setTransitionDuration(duration);
    if (QTransitionBlockChunk *partner = partnerOf(transition)) {
        partner->setTransitionDuration(duration);
        partner->setBridgeDuration(duration);
        transition->setBridgeDuration(duration);
    }
    if (QTransitionBridgeChunk *bridge = bridgeOf(transition))
        emit emitBridgeDurtionChange(bridge);
}

void QTLTransitionManager::deleteTransBridge(QTransitionBridgeChunk *bridge, bool useFixedParent)
{
    if (!bridge)
        return;
    nestCommand<VXTLRemoveTransitionCommand>(m_undoManager, m_timeline.data(), bridge,
                                             useFixedParent);
    destroyBridge(bridge, true);
}

bool QTLTransitionManager::deleteTransition(QTransitionBlockChunk *transition,
                                            bool deleteEmptyBridge)
{
    if (!transition)
        return false;
    if (deleteEmptyBridge && bridgeOf(transition) && !partnerOf(transition))
        destroyBridge(bridgeOf(transition), true);
    else
        destroyTransition(transition);
    return true;
}

bool QTLTransitionManager::removeTransChunk(QTransitionBlockChunk *transition,
                                            bool deleteEmptyBridge)
{
    if (!transition)
        return false;
    QMediaBlockChunk *block = blockOf(transition);
    const bool head = transition->getIsHeadTransition();
    emit emitDeleteTrans(transition);
    removeTranstion(block, head, deleteEmptyBridge);
    return true;
}

bool QTLTransitionManager::removeTranstion(QMediaBlockChunk *block, bool head,
                                           bool deleteEmptyBridge)
{
    deleteTransition(transitionOf(block, head), deleteEmptyBridge);
    return block != nullptr;
}

bool QTLTransitionManager::deleteBridge(QTransitionBridgeChunk *bridge)
{
    if (bridge)
        destroyBridge(bridge, false);
    return bridge != nullptr;
}

bool QTLTransitionManager::retrieveDeleteBridge(QTransitionBridgeChunk *bridge)
{
    return !(sideOf(bridge, true) && sideOf(bridge, false)) && deleteBridge(bridge);
}

void QTLTransitionManager::deleteSelectTransChunk()
{
    QTransitionBridgeChunk *bridge = getTransitionSelected();
    if (!bridge)
        return;
    deleteTransBridge(bridge, false);
    emit emitTransSelectChange();
}

void QTLTransitionManager::releaseMediaBridge(QMediaBlockChunk *block)
{
    for (const bool head : {true, false}) {
        QTransitionBlockChunk *transition = transitionOf(block, head);
        if (bridgeOf(transition))
            deleteTransBridge(bridgeOf(transition), false);
        else
            deleteTransition(transition, false);
    }
}

void QTLTransitionManager::releaseBridge()
{
    destroyListedBridges(false);
}

void QTLTransitionManager::releaseAllTransition()
{
    destroyListedBridges(true);
    for (QTransitionBlockChunk *transition : std::exchange(m_onBlocks, {}))
        destroyTransition(transition);
}

void QTLTransitionManager::destroyTransition(QTransitionBlockChunk *transition)
{
    QMediaBlockChunk *block = blockOf(transition);
    const bool head = transition->getIsHeadTransition();
    if (transitionOf(block, head) == transition)
        block->getTransitionController()->removeTransition(head);
    unlink(transition);
    m_onBlocks.remove(transition);
    delete transition;
}

void QTLTransitionManager::destroyBridge(QTransitionBridgeChunk *bridge, bool withTransitions)
{
    emit emitDeleteBridge(bridge);
    for (const bool head : {false, true}) {
        QTransitionBlockChunk *side = sideOf(bridge, head);
        if (side && withTransitions)
            destroyTransition(side);
        else if (side)
            side->releaseBridge();
    }
    bridge->SetCheck(0);
    m_bridges->removeChildNote(bridge);
    delete bridge;
}

void QTLTransitionManager::destroyListedBridges(bool withTransitions)
{
    const std::vector<IBaseChunk *> &bridges = *m_bridges->getChildrenList();
    while (!bridges.empty())
        destroyBridge(static_cast<QTransitionBridgeChunk *>(bridges.back()), withTransitions);
}

QTransitionBlockChunk *
QTLTransitionManager::copySelectBlockChunkTrans(QTransitionBlockChunk *transition)
{
    QTransitionBridgeChunk *bridge = bridgeOf(transition);
    const QMediaBlockChunk *block = blockOf(transition);
    const QMediaBlockChunk *across = blockOf(partnerOf(transition));
    if (!bridge || !block || !isSelected(*block) || (across && !isSelected(*across)))
        return nullptr;
    QVariant payload = bridge->getVariant();
    emit emitTransitionBridgeCopyData(bridge, payload);

    QTransitionBridgeChunk *bridgeCopy = clipboardBridgeFor(transition);
    QTransitionBlockChunk *copy = createTransChunk();
    copy->copyTranstionData(*transition);
    copy->setBridgeObject(bridgeCopy);
    bridgeCopy->copyTranstionBridgeData(*bridge, false);
    bridgeCopy->setVariant(payload);
    return copy;
}

/// The one in which the copy of its partner waits, else a new one.
QTransitionBridgeChunk *
QTLTransitionManager::clipboardBridgeFor(const QTransitionBlockChunk *transition)
{
    // The partner's block may have begun a bridge at each of its ends; the free side tells which.
    if (const QMediaBlockChunk *across = blockOf(partnerOf(transition))) {
        for (QTransitionBridgeChunk *bridge : Bridges(*m_clipboard)) {
            if (bridge->getBridgeId() == qint64(across) &&
                !sideOf(bridge, transition->getIsHeadTransition()))
                return bridge;
        }
    }
    auto *bridge = new QCopyTransitionBridgeChunk;
    bridge->setBridgeId(qint64(blockOf(transition)));
    m_clipboard->addChildren(bridge);
    return bridge;
}

void QTLTransitionManager::clearTransitionClipboard()
{
    const std::vector<IBaseChunk *> bridges = *m_clipboard->getChildrenList();
    m_clipboard->removeAllchildren();
    for (IBaseChunk *item : bridges) {
        const auto *bridge = static_cast<QTransitionBridgeChunk *>(item);
        delete sideOf(bridge, false);
        delete sideOf(bridge, true);
        delete bridge;
    }
}
