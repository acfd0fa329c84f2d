#include "BridgeRecord.h"

#include "BlockTimes.h"
#include "QTLTransitionEventFilter.h"
#include "QTLTransitionManager.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"
#include "TransitionLinks.h"
#include "UndoPause.h"

BridgeRecord::BridgeRecord(QVXTimeLineWgt *timeline, QTransitionBridgeChunk *bridge,
                           const QTransitionBlockChunk *newSide)
    : m_timeline(bridge ? timeline : nullptr)
    , m_left(timeline, sideOf(bridge, false))
    , m_right(timeline, sideOf(bridge, true))
{
    if (!m_timeline)
        return;
    if (newSide)
        (newSide->getIsHeadTransition() ? m_right : m_left) = {timeline, newSide};
    QVariant payload = bridge->getVariant();
    QTLTransitionManager *manager = TimelineAccess::transitionFilter(*timeline).transitionManager();
    emit manager->emitTransitionBridgeCopyData(bridge, payload);
    m_copy = std::make_unique<QTransitionBridgeChunk>();
    m_copy->copyTranstionBridgeData(*bridge, false);
    m_copy->SetCheck(bridge->GetCheck());
    m_copy->setVariant(payload);
}

BridgeRecord::~BridgeRecord() = default;

void BridgeRecord::expectBlocksTogether(const QTransitionBridgeChunk &bridge)
{
    for (const bool head : {false, true}) {
        QTransitionBlockChunk *transition = sideOf(&bridge, head);
        const QMediaBlockChunk *block = blockOf(transition);
        const QTLMediaChunk *fixed = block ? transition->getFixdMediaParent() : nullptr;
        if (!fixed || fixed == block)
            continue;
        transition->setFixedMediaParent(nullptr);
        (head ? m_right : m_left).block.blockStart =
            head ? endOf(*fixed) : fixed->getBlockStartTime() - block->getBlockDuration();
    }
}

void BridgeRecord::rebuild() const
{
    if (!m_timeline)
        return;
    const UndoPause pause(m_timeline->undoManager());
    if (auto *bridge = listBridge({m_left.make(m_timeline), m_right.make(m_timeline)}))
        setSelected(bridge, isSelected(*m_copy));
}

void BridgeRecord::tearDown() const
{
    const QTransitionBlockChunk *first = side(m_left.isEmpty()).find(m_timeline);
    if (!first)
        return;
    const UndoPause pause(m_timeline->undoManager());
    TimelineAccess::transitionFilter(*m_timeline).removeTransBirdgeRefresh(bridgeOf(first), true);
}

void BridgeRecord::putOn(bool head, bool select) const
{
    QTransitionBlockChunk *transition = side(head).make(m_timeline);
    if (!transition)
        return;
    const UndoPause pause(m_timeline->undoManager());
    QTransitionBridgeChunk *bridge = bridgeOf(side(!head).find(m_timeline));
    if (!bridge)
        bridge = listBridge({transition});
    TimelineAccess::transitionFilter(*m_timeline).addTransitionToBridge(bridge, transition);
    setSelected(bridge, select);
}

void BridgeRecord::takeOff(bool head, bool select) const
{
    QTransitionBlockChunk *transition = side(head).find(m_timeline);
    if (!transition)
        return;
    const UndoPause pause(m_timeline->undoManager());
    QTLTransitionEventFilter &filter = TimelineAccess::transitionFilter(*m_timeline);
    QTransitionBridgeChunk *remaining = bridgeOf(partnerOf(transition));
    if (remaining)
        filter.removeTransitionChunk(transition, false);
    else
        filter.removeTransBirdgeRefresh(bridgeOf(transition), true);
    setSelected(remaining, select);
}

void BridgeRecord::restoreDuration(bool head) const
{
    if (QTransitionBlockChunk *transition = side(head).find(m_timeline))
        TimelineAccess::transitionFilter(*m_timeline)
            .changeTransitionDurtion(transition, side(head).duration);
}

/// A new bridge like the copy. Null when all `sides` are.
QTransitionBridgeChunk *
BridgeRecord::listBridge(std::initializer_list<QTransitionBlockChunk *> sides) const
{
    QTLTransitionEventFilter &filter = TimelineAccess::transitionFilter(*m_timeline);
    std::unique_ptr<QTransitionBridgeChunk> bridge(filter.transitionManager()->createTransBridge());
    for (QTransitionBlockChunk *transition : sides)
        filter.transitionManager()->createBridgeTrans(bridge.get(), transition);
    if (!firstSideOf(bridge.get()))
        return nullptr;
    bridge->copyTranstionBridgeData(*m_copy, false);
    filter.addTransBirdgeRefresh(bridge.get(), false);
    return bridge.release();
}

/// `bridge` may be null.
void BridgeRecord::setSelected(QTransitionBridgeChunk *bridge, bool select) const
{
    if (select)
        TimelineAccess::deselectAll(*m_timeline);
    TimelineAccess::transitionFilter(*m_timeline)
        .changeTransBirdgeCheck(bridge, select ? kCheckSelected : 0);
}
