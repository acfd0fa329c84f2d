#include "BlockTransitions.h"

#include "QMediaBlockChunk.h"
#include "QTLTransitionController.h"
#include "QTLTransitionEventFilter.h"
#include "QTLTransitionManager.h"
#include "QTrackView.h"
#include "QTransitionBlockChunk.h"
#include "QTransitionBridgeChunk.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "VXTLBridgeAddTransCommand.h"
#include "VXTLBridgeRemoveTransCommand.h"
#include "VXTLTrimTransitionCommand.h"

namespace {

constexpr qint64 kShortestTransition = 1000;

/// The controller of a block that takes transitions and has been asked for some, else null.
QTLTransitionController *controllerOf(const QMediaBlockChunk *block)
{
    QTLTransitionController *controller = block ? block->transitionControllerIfAny() : nullptr;
    return controller && controller->isSupportTransition() ? controller : nullptr;
}

void setDurations(QTransitionBlockChunk *transition, qint64 duration, qint64 bridgeDuration)
{
    transition->setTransitionDuration(duration);
    transition->setBridgeDuration(bridgeDuration);
}

}  // namespace

BlockTransitions::BlockTransitions(QVXTimeLineWgt &timeline)
    : m_timeline(timeline)
    , m_filter(*timeline.trackViewView()->transitionFilter())
    , m_manager(*m_filter.transitionManager())
    , m_undoManager(timeline.undoManager())
{
}

void BlockTransitions::addPasted(QMediaBlockChunk *block, const QMediaBlockChunk *copy)
{
    const QTLTransitionController *from = controllerOf(copy);
    if (!from || !TL::takesTransitions(block))
        return;
    QTLTransitionController *to = block->getTransitionController();
    for (const bool head : {true, false}) {
        const QTransitionBlockChunk *transition = from->getTransition(head);
        if (transition)
            to->addTempTransInfo({transition->getIsHeadTransition(),
                                  transition->getTransitionDuration(),
                                  transition->getBridgeDuration(), qint64(transition)});
    }
    if (to->tempTransInfoCount() > 0)
        m_pasted.push_back({block, copy});
}

void BlockTransitions::joinPasted()
{
    for (const Pasted &pasted : m_pasted) {
        QList<TLMediaTransInfo> infos;
        pasted.block->getTransitionController()->getTempTransInfoList(infos);
        for (const TLMediaTransInfo &info : qAsConst(infos)) {
            const QTransitionBlockChunk *source =
                pasted.copy->transitionControllerIfAny()->getTransition(info.isHead);
            if (!source || !source->getBridgeObject())
                continue;
            if (info.bridgeDuration < 1)
                joinToNothing(pasted.block, info, source->getBridgeObject());
            else if (info.isHead)  // the tail of the block before belongs to the same bridge
                joinToPrevious(pasted.block, info, source->getBridgeObject());
        }
    }
    // What found no room or no partner must not join a block that is pasted later.
    for (const Pasted &pasted : m_pasted)
        pasted.block->getTransitionController()->clearTempTransInfo();
    m_pasted.clear();
}

/// A transition at a free end of the block.
void BlockTransitions::joinToNothing(QMediaBlockChunk *block, const TLMediaTransInfo &info,
                                     QTransitionBridgeChunk *source)
{
    const qint64 room = m_filter.getTransMaxRangeForMediaChunk(block, info.isHead);
    if (room < kShortestTransition)
        return;
    const qint64 duration = qMin(info.transitionDuration, room);
    QTransitionBlockChunk *transition =
        m_manager.addTransitionToMedia(block, duration, info.bridgeDuration, info.isHead);
    QTransitionBridgeChunk *bridge = transition ? m_manager.createTransBridge() : nullptr;
    if (!bridge)
        return;
    m_manager.createBridgeTrans(bridge, transition);
    bridge->copyTranstionBridgeData(*source, true);
    setDurations(transition, duration, info.bridgeDuration);
    m_manager.addTransBridge(bridge);
    block->getTransitionController()->removeTempTransInfo(info.isHead);
}

/// A transition between the block and the one that ends where it starts.
void BlockTransitions::joinToPrevious(QMediaBlockChunk *block, const TLMediaTransInfo &info,
                                      QTransitionBridgeChunk *source)
{
    QMediaBlockChunk *previous = m_filter.findBridgeChunkForLogic(block, true);
    QTLTransitionController *controller = controllerOf(previous);
    TLMediaTransInfo partner;
    if (!controller || !controller->getTempTransInfo(partner, false))
        return;
    // Only these two: both blocks may have a transition at their other end, too.
    block->getTransitionController()->removeTempTransInfo(true);
    controller->removeTempTransInfo(false);

    const qint64 room = qMin(m_filter.getTransMaxRangeForMediaChunk(block, true),
                             m_filter.getTransMaxRangeForMediaChunk(previous, false));
    if (room < kShortestTransition)
        return;
    const qint64 duration = qMin(info.transitionDuration, room);
    QTransitionBlockChunk *head = m_manager.addTransitionToMedia(block, duration, duration, true);
    QTransitionBlockChunk *tail =
        m_manager.addTransitionToMedia(previous, duration, duration, false);
    QTransitionBridgeChunk *bridge = head && tail ? m_manager.createTransBridge() : nullptr;
    if (!bridge)
        return;
    m_manager.createBridgeTrans(bridge, tail);
    m_manager.createBridgeTrans(bridge, head);
    bridge->copyTranstionBridgeData(*source, true);
    setDurations(head, duration, duration);
    setDurations(tail, duration, duration);
    m_manager.addTransBridge(bridge);
}

void BlockTransitions::divide(QMediaBlockChunk *left, QMediaBlockChunk *right,
                              const QMediaBlockChunk *moving)
{
    const QTLTransitionController *controller = controllerOf(left);
    if (!controller)
        return;
    QTransitionBlockChunk *head = controller->getTransition(true);
    QTransitionBlockChunk *tail = controller->getTransition(false);
    const QTransitionBlockChunk *partner =
        tail && tail->getBridgeObject() ? tail->getBridgeObject()->getTransitionNote(false, false)
                                        : nullptr;
    const bool partnerMoves = moving && moving->getRealBodyChunk() && partner &&
                              partner->getParentMediaChunk() == moving->getRealBodyChunk();

    const qint64 length = left->getBlockDuration();
    if (head && head->getTransitionDuration() > length) {
        const bool tight = partnerMoves && length <= 2 * left->getMinimumDurationNoTrans();
        changeDuration(head, tight ? head->getMinimumDuration() : length);
    }
    if (!tail)
        return;
    if (!partnerMoves) {
        moveTail(tail, right);
        return;
    }
    const qint64 room = m_filter.getTransMaxRangeForMediaChunk(left, false);
    if (room < tail->getTransitionDuration())
        changeDuration(tail, room);
}

void BlockTransitions::changeDuration(QTransitionBlockChunk *transition, qint64 duration)
{
    nestCommand<VXTLTrimTransitionCommand>(m_undoManager, &m_timeline, transition, duration);
    m_manager.changeTransDuration(transition, duration);
}

void BlockTransitions::moveTail(QTransitionBlockChunk *tail, QMediaBlockChunk *right)
{
    QTransitionBridgeChunk *bridge = tail->getBridgeObject();
    const qint64 duration = qMin(tail->getTransitionDuration(), right->getBlockDuration());
    const qint64 bridgeDuration = tail->getBridgeDuration();
    nestCommand<VXTLBridgeRemoveTransCommand>(m_undoManager, &m_timeline, tail, false);
    m_manager.removeTransChunk(tail, false);  // deletes it
    QTransitionBlockChunk *moved =
        m_manager.addTransitionToMedia(right, duration, bridgeDuration, false);
    if (!moved)
        return;
    nestCommand<VXTLBridgeAddTransCommand>(m_undoManager, &m_timeline, bridge, moved, false);
    m_manager.addTransToBridge(bridge, moved);
}
