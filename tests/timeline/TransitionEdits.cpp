#include "TransitionEdits.h"

#include "BlockTimes.h"
#include "MediaWalk.h"
#include "QFileTransitionBridgeChunk.h"
#include "QTLPlayControl.h"
#include "QTLTransitionEventFilter.h"
#include "QTLTransitionManager.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "TransitionLinks.h"
#include "TreeRange.h"

#include <algorithm>

namespace {

using MediaWalk::below;

constexpr int kStepPx = 50;  // blocks move in half seconds, so that they often come to touch

template <class T>
T *anyOf(const std::vector<T *> &all, std::mt19937 &random)
{
    return all.empty() ? nullptr : all[random() % all.size()];
}

qint64 placeOf(const QTransitionBridgeChunk *bridge)
{
    const QMediaBlockChunk *block = blockOf(firstSideOf(bridge));
    return block ? block->getBlockStartTime() + bridge->getBlockStartTime() : -1;
}

}  // namespace

TransitionEdits::TransitionEdits(EffectTimeline &host)
    : filter(*host.view()->transitionFilter())
    , manager(*filter.transitionManager())
    , m_host(host)
{
}

QTransitionBridgeChunk *TransitionEdits::add(QMediaBlockChunk *block, bool head, double duration,
                                             bool shared, const QString &name)
{
    QFileTransitionBridgeChunk *description =
        filter.createFileBridgeChunk(block, head, m_host.us(duration), shared);
    if (description) {
        description->setBlockName(name.toStdString());
        description->setVariant(name);
    }
    QTransitionBridgeChunk *bridge = filter.addFileBridgeChunk(description);
    filter.releaseFileBridgeChunk(description);
    return bridge;
}

std::vector<QTransitionBridgeChunk *> TransitionEdits::bridges() const
{
    std::vector<QTransitionBridgeChunk *> all;
    for (auto *bridge : TreeRange<QTransitionBridgeChunk>(*manager.BridgeChunks()))
        all.push_back(bridge);
    std::stable_sort(all.begin(), all.end(),
                     [](const auto *a, const auto *b) { return placeOf(a) < placeOf(b); });
    return all;
}

QString TransitionEdits::layout() const
{
    const auto describe = [](const QTransitionBlockChunk *side, const QString &format) {
        return !side ? QString()
                     : format.arg(QString::fromStdString(blockOf(side)->getBlockName()))
                           .arg(double(durationOf(side)) / EffectTimeline::kSecond);
    };
    QStringList parts;
    for (const QTransitionBridgeChunk *bridge : bridges())
        parts << describe(sideOf(bridge, false), "%1 %2") + '|' +
                     describe(sideOf(bridge, true), "%2 %1");
    return parts.join(", ");
}

QString TransitionEdits::faults() const
{
    for (QTransitionBridgeChunk *bridge : bridges()) {
        if (!firstSideOf(bridge))
            return "a bridge without sides";
        if (QTransitionBridgeChunk::checkBridgeDisconnect(bridge))
            return "a bridge that came apart";
        if (bridge->getDrawHide() || bridge->getIsMoving() || bridge->getTransitionNote(true, true))
            return "a bridge that is still being moved";
        for (const bool head : {false, true}) {
            const QTransitionBlockChunk *side = sideOf(bridge, head);
            if (side && (bridgeOf(side) != bridge || transitionOf(blockOf(side), head) != side ||
                         side->getBridgeDuration() != durationOf(partnerOf(side))))
                return "a side that is not linked both ways";
        }
    }
    for (const QMediaBlockChunk *block : m_host.blocks()) {
        const QTLTransitionController *own = block->transitionControllerIfAny();
        if (own && (own->getDragTransition(true) || own->getDragTransition(false)))
            return "a preview";
        if (own && own->tempTransInfoCount() > 0)
            return "a note of a paste";
        for (const bool head : {false, true}) {
            const QTransitionBlockChunk *side = transitionOf(block, head);
            if (side && manager.BridgeChunks()->indexOf(bridgeOf(side)) < 0)
                return "a transition without a listed bridge";
        }
    }
    return {};
}

void TransitionEdits::editTransitions(std::mt19937 &random)
{
    QMediaBlockChunk *block = anyOf(m_host.blocks(), random);
    QTransitionBridgeChunk *bridge = anyOf(bridges(), random);
    const int kind = below(random, bridge ? 12 : 5);
    const double duration = 0.1 * (1 + below(random, 20));
    if (!block)
        return;
    if (kind < 4) {
        const QRect rect = m_host.rectOf(block);
        const int x = kind < 2 ? rect.right() : rect.left() + below(random, rect.width());
        m_host.dragged.name = QString("dropped %1").arg(++m_dropped);
        m_host.dragged.duration = duration;
        m_host.dragAndDrop(&filter, {x, rect.center().y()});
    } else if (kind == 4) {
        const bool head = below(random, 2);
        add(block, head, duration, below(random, 2), QString("added %1").arg(++m_dropped));
    } else if (kind < 9) {
        dragTransition(bridge, random);
    } else if (kind == 9) {
        filter.changeBrigdeMode(bridge, QTransitionBridgeChunk::TransitionMode(below(random, 4)));
    } else if (kind == 10) {
        filter.changeBridgeDuration(bridge, m_host.us(duration));
    } else {
        m_host.view()->resetAllMediaCheckState();
        filter.changeTransBirdgeCheck(bridge, kCheckSelected);
        m_host.key(Qt::Key_Delete);
    }
}

/// By its inner edge or its middle.
void TransitionEdits::dragTransition(QTransitionBridgeChunk *bridge, std::mt19937 &random)
{
    QTransitionBlockChunk *side = sideOf(bridge, below(random, 2));
    side = side ? side : firstSideOf(bridge);
    const QRect rect = m_host.rectOf(blockOf(side));
    const int length = side->getVisibleLength(m_host.timeline.TimelineInfo(), false);
    const int depth = below(random, 2) ? length - 2 : length / 2;
    const QPoint from(side->getIsHeadTransition() ? rect.left() + depth : rect.right() - depth,
                      rect.center().y());
    QTransitionBlockChunk *hit = nullptr;
    filter.getTransitionForPoint(from, &hit);
    if (hit)
        m_host.dragMouse(from, from + QPoint(below(random, 241) - 120, 0));
}

void TransitionEdits::editBlocks(std::mt19937 &random)
{
    const std::vector<QMediaBlockChunk *> blocks = m_host.blocks();
    QMediaBlockChunk *block = anyOf(blocks, random);
    if (!block)
        return;
    std::vector<QMediaBlockChunk *> chosen{block};
    for (const bool head : {true, false}) {
        QMediaBlockChunk *neighbour = filter.findBridgeChunkForLogic(block, head);
        if (neighbour && below(random, 3) == 0)
            chosen.push_back(neighbour);
    }
    filter.resetTransCheckState();
    m_host.select(chosen);
    const qint64 inside =
        block->getBlockStartTime() + block->getBlockDuration() * (1 + below(random, 3)) / 4;
    m_host.timeline.playControl()->setCurrentTime(inside, false);

    const int kind = below(random, blocks.size() > 5 ? 10 : 8);
    if (kind < 3) {
        dragBlocks(block, random);
    } else if (kind == 3) {
        m_host.view()->trimBkChunk(block, inside, below(random, 2));
    } else if (kind < 6) {
        m_host.view()->cutApartSelectChunk();
    } else if (kind < 8) {
        m_host.view()->copyBlockChunk();
        m_host.timeline.playControl()->setCurrentTime(m_host.us(below(random, 8)), false);
        m_host.view()->pasteBlockChunk();
    } else if (kind == 8) {
        m_host.deleteSelected();
    } else {
        m_host.rippleDeleteSelected();
    }
}

/// The selected blocks, or an end of one, taken hold of above the band of transitions.
void TransitionEdits::dragBlocks(QMediaBlockChunk *block, std::mt19937 &random)
{
    const QRect rect = m_host.rectOf(block);
    const std::array columns{rect.left(), rect.right(), rect.center().x(), rect.center().x()};
    const QPoint from(columns[random() % columns.size()], rect.top() + 3);
    const int steps = below(random, 9) - 4;
    const int rows = below(random, 4) == 0 ? below(random, 3) - 1 : 0;
    m_host.dragMouse(from, from + QPoint(steps * kStepPx, rows * rect.height()));
}
