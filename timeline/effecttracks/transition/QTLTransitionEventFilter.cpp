#include "QTLTransitionEventFilter.h"

#include "BlockTimes.h"
#include "QDragTransitionBridgeChunk.h"
#include "QTLTransitionManager.h"
#include "QTrackBlockDelegate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RecordCommand.h"
#include "TransitionLinks.h"
#include "TreeRange.h"
#include "UndoBracket.h"
#include "UndoPause.h"
#include "VXTLBridgeAddTransCommand.h"
#include "VXTLBridgeRemoveTransCommand.h"
#include "VXTLTrimTransitionCommand.h"

#include <QDebug>

#include <algorithm>

namespace {

QString undoNameFor(QTransitionBridgeChunk::TransitionMode mode)
{
    if (mode == QTransitionBridgeChunk::TM_Overlap)
        return QStringLiteral("change Brigde Mode TM_Overlap");
    return mode == QTransitionBridgeChunk::TM_Prefix
               ? QStringLiteral("change Brigde Mode TM_Prefix")
               : QStringLiteral("change Brigde Mode TM_Postfix");
}

}  // namespace

QTLTransitionEventFilter::QTLTransitionEventFilter(QWidget *trackView)
    : QTLBaseTrackViewEventFilter(trackView)
    , m_manager(new QTLTransitionManager(this))
{
    InstallEventFilter();
    setDragAcceptFormat(QStringLiteral("image/x-timeLine-transition"));
    m_movingLeft.setIsHeadTransition(false);
    connect(m_manager, &QTLTransitionManager::emitDeleteBridge, this,
            &QTLTransitionEventFilter::deleteBridge);
}

QTLTransitionEventFilter::~QTLTransitionEventFilter()
{
    withdrawPreview();  // the blocks may outlive the view
}

void QTLTransitionEventFilter::reRefresh()
{
    QTLBaseTrackViewEventFilter::reRefresh();
    endDrag();
}

void QTLTransitionEventFilter::deletedBlockChunk(QMediaBlockChunk *block, bool final)
{
    QTLBaseTrackViewEventFilter::deletedBlockChunk(block, final);
    if (!block || !final || !block->transitionControllerIfAny())
        return;
    withdrawPreview();
    // Whoever records the deletion has released the bridges before.
    const UndoPause pause(undoManager());
    m_manager->releaseMediaBridge(block);
}

void QTLTransitionEventFilter::deleteBridge(QTransitionBridgeChunk *bridge)
{
    showHiddenBridge();
    if (bridge == m_press.bridge)
        endGesture();
}

QTLTransitionManager *QTLTransitionEventFilter::transitionManager() const
{
    return m_manager;
}

QTLTransitionDelegate *QTLTransitionEventFilter::transDelegate() const
{
    return blockDelegate() ? blockDelegate()->transitionDelegate() : nullptr;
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
    return block ? block->getBlockDuration() - durationOf(transitionOf(block, !head)) : 0;
}

qint64 QTLTransitionEventFilter::getTransMaxRange(QTransitionBlockChunk *transition) const
{
    QMediaBlockChunk *block = blockOf(transition);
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
    QMediaBlockChunk *block = blockOf(transition);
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
    if (!hasBridges())
        return;
    const UndoBracket events(undoManager(), QStringLiteral("deleteDisconnectBridge Undo Operate!"),
                             false);
    std::vector<QTransitionBridgeChunk *> apart;
    for (auto *bridge : TreeRange<QTransitionBridgeChunk>(*m_manager->BridgeChunks())) {
        if (QTransitionBridgeChunk::checkBridgeDisconnect(bridge))
            apart.push_back(bridge);
    }
    for (QTransitionBridgeChunk *bridge : apart) {
        qDebug() << "---------deleteDisconnectBridge--" << bridge;
        QTransitionBridgeChunk::takeBridgeDisconnect(bridge);
        m_manager->deleteTransBridge(bridge, useFixedParent);
    }
}

bool QTLTransitionEventFilter::hasBridges() const
{
    return m_manager->BridgeChunks()->getChildrenCount() > 0;
}

/// False without a bridge, and when the end of the gesture has deleted it.
bool QTLTransitionEventFilter::finishGestureBeforeEditing(const QTransitionBridgeChunk *bridge)
{
    if (!bridge || !undoManager() || !undoManager()->hasGesture())
        return bridge != nullptr;
    finishOtherGesture();
    return m_manager->BridgeChunks()->indexOf(bridge) >= 0;
}

bool QTLTransitionEventFilter::changeBrigdeModeEnable(QTransitionBridgeChunk *bridge) const
{
    return bridge && (bridge->transitionMode(false) == QTransitionBridgeChunk::TM_Overlap ||
                      transitionMoveEnable(firstSideOf(bridge)));
}

/// Nothing without a neighbour, or unless both blocks have room for more than the minimum.
std::optional<QTLTransitionEventFilter::Crossing>
QTLTransitionEventFilter::crossingFrom(QTransitionBlockChunk *transition) const
{
    QMediaBlockChunk *neighbour = findBridgeChunk(transition);
    // The blocks of a bridge may have come apart, and another one may lie there now.
    if (!neighbour || (partnerOf(transition) && blockOf(partnerOf(transition)) != neighbour))
        return {};
    const qint64 room =
        getTransMaxRangeForMediaChunk(neighbour, !transition->getIsHeadTransition());
    if (std::min(room, getTransMaxRange(transition)) <= transition->getMinimumDuration())
        return {};
    return Crossing{neighbour, room};
}

bool QTLTransitionEventFilter::changeBrigdeMode(QTransitionBridgeChunk *bridge,
                                                QTransitionBridgeChunk::TransitionMode mode)
{
    if (!finishGestureBeforeEditing(bridge) || mode == QTransitionBridgeChunk::TM_None ||
        mode == bridge->transitionMode(false))
        return false;
    const bool overlap = mode == QTransitionBridgeChunk::TM_Overlap;
    const bool toPrefix = mode == QTransitionBridgeChunk::TM_Prefix;
    const bool fromPrefix = bridge->transitionMode(false) == QTransitionBridgeChunk::TM_Prefix;
    // Asked before the bracket opens: an empty step would cost all that can be redone.
    QTransitionBlockChunk *start = sideOf(bridge, overlap ? !fromPrefix : toPrefix);
    if (!crossingFrom(start) || (overlap && partnerOf(start)))
        return false;
    trackManager()->trackOpeateChange();
    {
        const UndoBracket bracket(undoManager(), undoNameFor(mode));
        if (overlap)
            changeBrigdeOverlap(bridge, fromPrefix);
        else
            changeBrigdeModeReplace(bridge, toPrefix);
    }
    repaint();
    emit emitBrigdeModeChanged(bridge);
    return true;
}

bool QTLTransitionEventFilter::changeBrigdeOverlap(QTransitionBridgeChunk *bridge, bool fromPrefix)
{
    if (!finishGestureBeforeEditing(bridge))
        return false;
    const bool head = fromPrefix;  // the new side
    QTransitionBlockChunk *kept = sideOf(bridge, !head);
    const std::optional<Crossing> crossing = crossingFrom(kept);
    if (!crossing || partnerOf(kept))
        return false;
    const qint64 duration =
        std::clamp(bridge->getBlockDuration() / 2, kept->getMinimumDuration(), crossing->room);
    m_manager->deleteTransBridge(bridgeOf(transitionOf(crossing->neighbour, head)), false);
    addSide(bridge, crossing->neighbour, head, duration);
    return true;
}

bool QTLTransitionEventFilter::changeBrigdeModeReplace(QTransitionBridgeChunk *bridge,
                                                       bool toPrefix)
{
    if (!finishGestureBeforeEditing(bridge))
        return false;
    const bool head = !toPrefix;  // the side that remains
    QTransitionBlockChunk *removed = sideOf(bridge, !head);
    const std::optional<Crossing> crossing = crossingFrom(removed);
    if (!crossing)
        return false;
    const qint64 duration =
        std::clamp(bridge->getBlockDuration(), removed->getMinimumDuration(), crossing->room);
    pushCommand<VXTLBridgeRemoveTransCommand>(undoManager(), timelineWgt(), removed, true);
    m_manager->removeTransChunk(removed, false);

    QTransitionBlockChunk *facing = transitionOf(crossing->neighbour, head);
    if (bridgeOf(facing) == bridge) {
        qDebug() << "------------------acceptTrans-----------------------------------";
        trimRecorded(facing, duration);
        return true;
    }
    if (facing) {
        pushCommand<VXTLBridgeRemoveTransCommand>(undoManager(), timelineWgt(), facing, false);
        m_manager->removeTransChunk(facing, true);
    }
    addSide(bridge, crossing->neighbour, head, duration);
    return true;
}

void QTLTransitionEventFilter::addSide(QTransitionBridgeChunk *bridge, QMediaBlockChunk *block,
                                       bool head, qint64 duration)
{
    QTransitionBlockChunk *side = m_manager->addTransitionToMedia(
        block, duration, sideOf(bridge, !head) ? duration : 0, head);
    // Recorded first: the link changes the duration of the partner.
    pushCommand<VXTLBridgeAddTransCommand>(undoManager(), timelineWgt(), bridge, side, true);
    m_manager->addTransToBridge(bridge, side);
}

void QTLTransitionEventFilter::trimRecorded(QTransitionBlockChunk *transition, qint64 duration)
{
    pushCommand<VXTLTrimTransitionCommand>(undoManager(), timelineWgt(), transition, duration);
    m_manager->changeTransDuration(transition, duration);
}

/// The room and the maximum of the transition win over its minimum.
qint64 QTLTransitionEventFilter::fittingDuration(QTransitionBlockChunk *transition,
                                                 qint64 wanted) const
{
    const qint64 room = getTransMaxRange(transition);
    const qint64 maximum = transition->getMaximumDuration();
    return std::min(std::max(wanted, transition->getMinimumDuration()),
                    maximum > 0 ? std::min(maximum, room) : room);
}

qint64 QTLTransitionEventFilter::changeBridgeDuration(QTransitionBridgeChunk *bridge, qint64 total)
{
    QTransitionBlockChunk *side =
        finishGestureBeforeEditing(bridge) ? firstSideOf(bridge) : nullptr;
    if (!side)
        return 0;
    if (bridge->getBlockDuration() == total)
        return total;
    QTransitionBlockChunk *partner = partnerOf(side);
    const bool overlaps = bridge->transitionMode(false) == QTransitionBridgeChunk::TM_Overlap;
    const qint64 share = overlaps ? total / 2 : total;
    qint64 duration = fittingDuration(side, share);
    if (partner)
        duration = std::min(duration, fittingDuration(partner, share));
    if (duration != durationOf(side) || (partner && duration != durationOf(partner))) {
        const UndoBracket bracket(undoManager(), QStringLiteral("change Brigde Duration"));
        trimRecorded(side, duration);
        repaint();
    }
    return bridge->getBlockDuration();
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
