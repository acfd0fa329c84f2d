#include "QTLTransitionManager.h"

#include "BlockTimes.h"
#include "QMediaBlockChunk.h"
#include "QTLTransitionController.h"
#include "QTransitionBlockChunk.h"
#include "QTransitionBridgeChunk.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"

namespace {

void deleteBridges(QTreeNode &bridges, bool withTransitions)
{
    const std::vector<IBaseChunk *> list = *bridges.getChildrenList();
    bridges.removeAllchildren();
    for (IBaseChunk *item : list) {
        auto *bridge = static_cast<QTransitionBridgeChunk *>(item);
        if (withTransitions) {
            delete bridge->getTransitionNote(true, false);
            delete bridge->getTransitionNote(false, false);
        }
        delete bridge;
    }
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
    releaseBridge();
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
    return nullptr;
}

QTransitionBridgeChunk *QTLTransitionManager::createBridge()
{
    return nullptr;
}

QTransitionBlockChunk *QTLTransitionManager::createTransChunk()
{
    return nullptr;
}

QTransitionBlockChunk *QTLTransitionManager::creatTransition(qint64, qint64, bool)
{
    return nullptr;
}

QTransitionBlockChunk *QTLTransitionManager::addTransitionToMedia(QMediaBlockChunk *, qint64,
                                                                  qint64, bool)
{
    return nullptr;
}

void QTLTransitionManager::createBridgeTrans(QTransitionBridgeChunk *, QTransitionBlockChunk *) {}

bool QTLTransitionManager::addTransToBridge(QTransitionBridgeChunk *, QTransitionBlockChunk *)
{
    return false;
}

QTransitionBridgeChunk *QTLTransitionManager::addTransitionBridge(QTransitionBlockChunk *)
{
    return nullptr;
}

void QTLTransitionManager::addTransBridge(QTransitionBridgeChunk *) {}

QTransitionBridgeChunk *QTLTransitionManager::findBridgeForId(qint64) const
{
    return nullptr;
}

QTransitionBridgeChunk *QTLTransitionManager::findCopyBridgeForId(qint64) const
{
    return nullptr;
}

void QTLTransitionManager::changeTransDuration(QTransitionBlockChunk *, qint64) {}

void QTLTransitionManager::deleteTransBridge(QTransitionBridgeChunk *, bool) {}

bool QTLTransitionManager::deleteTransition(QTransitionBlockChunk *, bool)
{
    return false;
}

bool QTLTransitionManager::removeTransChunk(QTransitionBlockChunk *, bool)
{
    return false;
}

bool QTLTransitionManager::removeTranstion(QMediaBlockChunk *, bool, bool)
{
    return false;
}

bool QTLTransitionManager::deleteBridge(QTransitionBridgeChunk *)
{
    return false;
}

bool QTLTransitionManager::retrieveDeleteBridge(QTransitionBridgeChunk *)
{
    return false;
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
    QTLTransitionController *controller = block ? block->transitionControllerIfAny() : nullptr;
    if (!controller || !controller->isSupportTransition())
        return;
    for (const bool head : {true, false}) {
        if (QTransitionBlockChunk *transition = controller->getTransition(head))
            deleteTransBridge(transition->getBridgeObject(), false);
    }
}

void QTLTransitionManager::releaseBridge()
{
    deleteBridges(*m_bridges, false);
}

void QTLTransitionManager::releaseAllTransition()
{
    deleteBridges(*m_bridges, true);
}

QTransitionBlockChunk *QTLTransitionManager::copySelectBlockChunkTrans(QTransitionBlockChunk *)
{
    return nullptr;
}

void QTLTransitionManager::clearTransitionClipboard()
{
    deleteBridges(*m_clipboard, true);
}
