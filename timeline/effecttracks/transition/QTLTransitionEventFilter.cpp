#include "QTLTransitionEventFilter.h"

#include "BlockTimes.h"
#include "QDragTransitionBridgeChunk.h"
#include "QMediaBlockChunk.h"
#include "QTLTransitionController.h"
#include "QTLTransitionManager.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QTransitionBlockChunk.h"
#include "UndoBracket.h"

QTLTransitionEventFilter::QTLTransitionEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
    , m_manager(new QTLTransitionManager(this))
{
    InstallEventFilter();
    setDragAcceptFormat(QStringLiteral("image/x-timeLine-transition"));
}

QTLTransitionEventFilter::~QTLTransitionEventFilter() = default;

QTLTransitionManager *QTLTransitionEventFilter::transitionManager() const
{
    return m_manager;
}

QDragTransitionBridgeChunk *QTLTransitionEventFilter::dragBridgeChunk()
{
    if (!m_dragBridge)
        m_dragBridge = std::make_unique<QDragTransitionBridgeChunk>();
    return m_dragBridge.get();
}

void QTLTransitionEventFilter::transCheckStateChanged()
{
    m_manager->transCheckStateChanged();
}

qint64 QTLTransitionEventFilter::getTransMaxRangeForMediaChunk(QMediaBlockChunk *block,
                                                               bool head) const
{
    if (!block)
        return 0;
    const QTLTransitionController *controller = block->transitionControllerIfAny();
    const QTransitionBlockChunk *other = controller ? controller->getTransition(!head) : nullptr;
    return block->getBlockDuration() - (other ? other->getTransitionDuration() : 0);
}

qint64 QTLTransitionEventFilter::getTransMaxRange(QTransitionBlockChunk *transition) const
{
    auto *block =
        transition ? dynamic_cast<QMediaBlockChunk *>(transition->getParentMediaChunk()) : nullptr;
    return block ? getTransMaxRangeForMediaChunk(block, transition->getIsHeadTransition()) : 0;
}

QMediaBlockChunk *QTLTransitionEventFilter::findBridgeChunkForLogic(QMediaBlockChunk *block,
                                                                    bool head) const
{
    auto *track = block ? static_cast<QTrackItemChunk *>(block->getParent()) : nullptr;
    if (!track)
        return nullptr;
    QMediaBlockChunk *neighbour =
        head ? track->getPreviousLocationNode(block) : track->getNextLocationNode(block);
    if (!TL::takesTransitions(neighbour))
        return nullptr;
    const QMediaBlockChunk *left = head ? neighbour : block;
    const QMediaBlockChunk *right = head ? block : neighbour;
    const bool touch = endOf(*left) == right->getBlockStartTime();
    return touch ? neighbour : nullptr;
}

QMediaBlockChunk *QTLTransitionEventFilter::findBridgeChunk(QTransitionBlockChunk *transition) const
{
    auto *block =
        transition ? dynamic_cast<QMediaBlockChunk *>(transition->getParentMediaChunk()) : nullptr;
    return block ? findBridgeChunkForLogic(block, transition->getIsHeadTransition()) : nullptr;
}

bool QTLTransitionEventFilter::transitionMoveEnable(QTransitionBlockChunk *transition) const
{
    return findBridgeChunk(transition) != nullptr;
}

void QTLTransitionEventFilter::resetTransCheckState()
{
    const QTransitionBridgeChunk *selected = m_manager->getTransitionSelected();
    if (!selected)
        return;
    m_manager->BridgeChunks()->setCheckAllItem(false);
    m_manager->transCheckStateChanged();
}

void QTLTransitionEventFilter::deSelectAllBlock()
{
    resetTransCheckState();
    repaint();
}

void QTLTransitionEventFilter::deleteSelectTransitionChunk()
{
    if (!m_manager->getTransitionSelected())
        return;
    if (QTrackManager *tracks = trackView()->trackManager())
        tracks->trackOpeateChange();
    {
        const UndoBracket bracket(undoManager(), QStringLiteral("delete All Select Transition"));
        m_manager->deleteSelectTransChunk();
    }
    repaint();
}

void QTLTransitionEventFilter::deleteDisconnectBridge(bool useFixedParent)
{
    std::vector<QTransitionBridgeChunk *> apart;
    for (IBaseChunk *item : *m_manager->BridgeChunks()->getChildrenList()) {
        auto *bridge = static_cast<QTransitionBridgeChunk *>(item);
        if (QTransitionBridgeChunk::checkBridgeDisconnect(bridge))
            apart.push_back(bridge);
    }
    if (apart.empty())
        return;
    for (QTransitionBridgeChunk *bridge : apart)
        QTransitionBridgeChunk::takeBridgeDisconnect(bridge);
    const UndoBracket events(undoManager(), QStringLiteral("deleteDisconnectBridge Undo Operate!"),
                             false);
    for (QTransitionBridgeChunk *bridge : apart)
        m_manager->deleteTransBridge(bridge, useFixedParent);
}

bool QTLTransitionEventFilter::changeBrigdeModeEnable(QTransitionBridgeChunk *) const
{
    return false;
}

bool QTLTransitionEventFilter::changeBrigdeMode(QTransitionBridgeChunk *,
                                                QTransitionBridgeChunk::TransitionMode)
{
    return false;
}

qint64 QTLTransitionEventFilter::changeBridgeDuration(QTransitionBridgeChunk *, qint64)
{
    return 0;
}

void QTLTransitionEventFilter::addTransBirdgeRefresh(QTransitionBridgeChunk *bridge, bool signal)
{
    if (!bridge)
        return;
    m_manager->addTransBridge(bridge);
    repaint();
    if (signal)
        m_manager->transCheckStateChanged();
}

void QTLTransitionEventFilter::removeTransBirdgeRefresh(QTransitionBridgeChunk *bridge, bool signal)
{
    if (!bridge)
        return;
    m_manager->deleteTransBridge(bridge, false);
    repaint();
    if (signal)
        m_manager->transCheckStateChanged();
}

bool QTLTransitionEventFilter::changeTransBirdgeCheck(QTransitionBridgeChunk *bridge, int state)
{
    if (!bridge)
        return false;
    bridge->SetCheck(state);
    m_manager->transCheckStateChanged();
    repaint();
    return true;
}

void QTLTransitionEventFilter::changeTransitionDurtion(QTransitionBlockChunk *transition,
                                                       qint64 duration)
{
    m_manager->changeTransDuration(transition, duration);
    repaint();
}

bool QTLTransitionEventFilter::removeTransitionChunk(QTransitionBlockChunk *transition,
                                                     bool deleteEmptyBridge)
{
    m_manager->removeTransChunk(transition, deleteEmptyBridge);
    repaint();
    return true;
}

bool QTLTransitionEventFilter::addTransitionToBridge(QTransitionBridgeChunk *bridge,
                                                     QTransitionBlockChunk *transition)
{
    m_manager->addTransToBridge(bridge, transition);
    repaint();
    return true;
}

bool QTLTransitionEventFilter::deleteTransition(QTransitionBlockChunk *transition)
{
    return m_manager->deleteTransition(transition, true);
}
