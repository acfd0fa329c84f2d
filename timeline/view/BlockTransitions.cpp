#include "BlockTransitions.h"

#include "QTLTransitionEventFilter.h"
#include "QTLTransitionManager.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "TimelineAccess.h"
#include "TransitionLinks.h"
#include "VXTLBridgeAddTransCommand.h"
#include "VXTLBridgeRemoveTransCommand.h"
#include "VXTLTrimTransitionCommand.h"

#include <algorithm>

namespace {

void setDurations(QTransitionBlockChunk *transition, qint64 duration, qint64 bridgeDuration)
{
    transition->setTransitionDuration(duration);
    transition->setBridgeDuration(bridgeDuration);
}

}  // namespace

BlockTransitions::BlockTransitions(QVXTimeLineWgt &timeline)
    : m_timeline(timeline)
    , m_filter(TimelineAccess::transitionFilter(timeline))
    , m_manager(*m_filter.transitionManager())
    , m_undoManager(timeline.undoManager())
{
}

void BlockTransitions::addPasted(QMediaBlockChunk *block, const QMediaBlockChunk *copy)
{
    if (!TL::takesTransitions(block))
        return;
    for (const bool head : {true, false}) {
        if (const QTransitionBlockChunk *transition = transitionOf(copy, head))
            block->getTransitionController()->addTempTransInfo({head, durationOf(transition),
                                                                transition->getBridgeDuration(),
                                                                qint64(transition)});
    }
    const QTLTransitionController *own = block->transitionControllerIfAny();
    if (own && own->tempTransInfoCount() > 0)
        m_pasted.push_back({block, copy});
}

void BlockTransitions::joinPasted()
{
    for (const Pasted &pasted : m_pasted) {
        QList<TLMediaTransInfo> infos;
        pasted.block->getTransitionController()->getTempTransInfoList(infos);
        for (const TLMediaTransInfo &info : qAsConst(infos)) {
            QTransitionBridgeChunk *source = bridgeOf(transitionOf(pasted.copy, info.isHead));
            if (source && info.bridgeDuration < 1)
                joinToNothing(pasted.block, info, source);
            else if (source && info.isHead)  // the tail before it is on the same bridge
                joinToPrevious(pasted.block, info, source);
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
    if (room < QTransitionBlockChunk::kShortest)
        return;
    const qint64 duration = std::min(info.transitionDuration, room);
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
    QTLTransitionController *controller =
        previous ? previous->transitionControllerIfAny() : nullptr;
    TLMediaTransInfo partner;
    if (!controller || !controller->getTempTransInfo(partner, false))
        return;
    // Only these two: both blocks may have a transition at their other end, too.
    block->getTransitionController()->removeTempTransInfo(true);
    controller->removeTempTransInfo(false);

    const qint64 room = std::min(m_filter.getTransMaxRangeForMediaChunk(block, true),
                                 m_filter.getTransMaxRangeForMediaChunk(previous, false));
    if (room < QTransitionBlockChunk::kShortest)
        return;
    const qint64 duration = std::min(info.transitionDuration, room);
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
    QTransitionBlockChunk *head = transitionOf(left, true);
    QTransitionBlockChunk *tail = transitionOf(left, false);
    const QMediaBlockChunk *across = blockOf(partnerOf(tail));
    const bool partnerMoves = moving && across && across == moving->getRealBodyChunk();

    const qint64 length = left->getBlockDuration();
    if (durationOf(head) > length) {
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
    if (room < durationOf(tail))
        changeDuration(tail, room);
}

void BlockTransitions::changeDuration(QTransitionBlockChunk *transition, qint64 duration)
{
    nestCommand<VXTLTrimTransitionCommand>(m_undoManager, &m_timeline, transition, duration);
    m_manager.changeTransDuration(transition, duration);
}

void BlockTransitions::moveTail(QTransitionBlockChunk *tail, QMediaBlockChunk *right)
{
    QTransitionBridgeChunk *bridge = bridgeOf(tail);
    const qint64 duration = std::min(durationOf(tail), right->getBlockDuration());
    const qint64 bridgeDuration = tail->getBridgeDuration();
    nestCommand<VXTLBridgeRemoveTransCommand>(m_undoManager, &m_timeline, tail, false);
    m_manager.removeTransChunk(tail, false);  // deletes it
    QTransitionBlockChunk *moved =
        m_manager.restoreTransition(right, duration, bridgeDuration, false);
    nestCommand<VXTLBridgeAddTransCommand>(m_undoManager, &m_timeline, bridge, moved, false);
    m_manager.addTransToBridge(bridge, moved);
}
