// Selecting a bridge, moving it between its modes and resizing it.
#include "BlockTimes.h"
#include "QTLTransitionDelegate.h"
#include "QTLTransitionEventFilter.h"
#include "QTLTransitionManager.h"
#include "QTimelinePrivate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RecordCommand.h"
#include "TransitionLinks.h"
#include "VXTLMoveTransitionCommand.h"

#include <QMouseEvent>
#include <QToolTip>

#include <algorithm>

namespace {

constexpr int kBlockEdgePx = 2;  // at a free end these trim the block
constexpr int kInnerEdgePx = 4;
constexpr QPoint kTipOffset(2, 5);  // from the inner edge and the bottom of the row
constexpr int kLastGestureId = 1000001;

/// How far a pixel column lies from one end of a block.
int depthIn(const QRect &block, int x, bool head)
{
    return head ? x - block.left() : block.right() + 1 - x;
}

/// The transition that covers a pixel column of the block.
QTransitionBlockChunk *transitionAt(const QTLBaseTrackViewEventFilter::BlockPlace &place, int x,
                                    const QTimelinePrivate *scale)
{
    const auto covers = [&](const QTransitionBlockChunk *transition) {
        return transition && depthIn(place.rect, x, transition->getIsHeadTransition()) <=
                                 transition->getVisibleLength(scale, false);
    };
    QTransitionBlockChunk *head = transitionOf(place.block, true);
    QTransitionBlockChunk *tail = transitionOf(place.block, false);
    if (!covers(tail))
        return covers(head) ? head : nullptr;
    if (!covers(head))
        return tail;
    // A head that can neither shrink nor grow would hide the edge of the tail.
    const bool stuck = durationOf(head) == head->getMinimumDuration() &&
                       durationOf(head) + durationOf(tail) == place.block->getBlockDuration();
    return stuck ? tail : head;
}

}  // namespace

bool QTLTransitionEventFilter::fineOpearteChunk(const QPoint &position,
                                                QTransitionBlockChunk **transition,
                                                TansMoveState &state) const
{
    *transition = nullptr;
    state = MoveNone;
    const std::vector<BlockPlace> places =
        hasBridges() ? blocksAt(position) : std::vector<BlockPlace>();
    if (places.empty())
        return false;
    const QRect &rect = places.front().rect;
    const int x = position.x();
    if (transDelegate() && !transDelegate()->bandOf(rect).contains(position))
        return false;
    QTransitionBlockChunk *hit = transitionAt(places.front(), x, TimelineInfo());
    const QTransitionBridgeChunk *bridge = bridgeOf(hit);
    if (!bridge || (depthIn(rect, x, true) < kBlockEdgePx && !sideOf(bridge, false)) ||
        (depthIn(rect, x, false) <= kBlockEdgePx && !sideOf(bridge, true)))
        return false;

    const bool head = hit->getIsHeadTransition();
    const bool atEdge =
        depthIn(rect, x, head) >= hit->getVisibleLength(TimelineInfo(), false) - kInnerEdgePx;
    *transition = hit;
    state = !atEdge ? MoveBridge : head ? ResizeHead : ResizeTail;
    return true;
}

void QTLTransitionEventFilter::getTransitionForPoint(const QPoint &position,
                                                     QTransitionBlockChunk **transition) const
{
    TansMoveState state = MoveNone;
    fineOpearteChunk(position, transition, state);
}

QTransitionBlockChunk *QTLTransitionEventFilter::pressedTransition() const
{
    return sideOf(m_press.bridge, m_press.head);
}

bool QTLTransitionEventFilter::mousePress(QMouseEvent *event)
{
    QTransitionBlockChunk *transition = nullptr;
    TansMoveState state = MoveNone;
    if (!fineOpearteChunk(event->pos(), &transition, state)) {
        if (m_manager->getTransitionSelected())
            deSelectAllBlock();
        return false;
    }
    beginGesture();
    m_gestureId = m_gestureId % kLastGestureId + 1;
    QTransitionBridgeChunk *bridge = bridgeOf(transition);
    m_press = {bridge, transition->getIsHeadTransition(), state,
               trackView()->pressPointAt(event->pos()), trackView()->indexAt(event->pos())};
    bridge->savePressValue();
    if (state == MoveBridge)
        prepareMovingPair();
    showTransitonInfo();

    const bool wasSelected = m_manager->getTransitionSelected() == bridge;
    m_manager->BridgeChunks()->setCheckAllItem(false);
    bridge->SetCheck(kCheckSelected);
    trackView()->resetOtherMediaCheckState({QTrackView::CheckBlocks, QTrackView::CheckHeadTails});
    if (!wasSelected)
        m_manager->transCheckStateChanged();
    repaint();
    return true;
}

/// The preview begins as the bridge is; a missing side lies on the neighbour, without a duration.
void QTLTransitionEventFilter::prepareMovingPair()
{
    QMediaBlockChunk *neighbour = findBridgeChunk(pressedTransition());
    for (QTransitionBlockChunk *moving : {&m_movingLeft, &m_movingRight}) {
        const QTransitionBlockChunk *side = sideOf(m_press.bridge, moving->getIsHeadTransition());
        moving->setTransitionDuration(durationOf(side));
        moving->setParentMediaChunk(side ? blockOf(side) : neighbour);
    }
    m_press.bridge->setMoveTransitionChunk(&m_movingLeft, &m_movingRight);
}

bool QTLTransitionEventFilter::mouseMove(QMouseEvent *event)
{
    if (isInGesture()) {
        QToolTip::hideText();
        if (m_press.state == MoveBridge) {
            mouseMoveTranEvent(event);
            return true;
        }
        trackManager()->trackOpeateChange();
        mouseMoveResizeTranEvent(event);
        showTransitonInfo();
        updataMoveResizeCommands(event);
        return true;
    }
    if (event->buttons() != Qt::NoButton)
        return false;
    QTransitionBlockChunk *transition = nullptr;
    TansMoveState state = MoveNone;
    if (fineOpearteChunk(event->pos(), &transition, state)) {
        trackView()->setToolTipChunk(bridgeOf(transition));
        trackView()->unsetCursor();
    }
    if (state == ResizeHead || state == ResizeTail)
        setCursor(Qt::SplitHCursor);
    else
        unsetCursor();
    return transition != nullptr;
}

bool QTLTransitionEventFilter::mouseMoveTranEvent(QMouseEvent *event)
{
    QTransitionBlockChunk *transition = pressedTransition();
    if (const QMediaBlockChunk *neighbour = findBridgeChunk(transition)) {
        showHiddenBridge();
        m_hiddenBridge = bridgeOf(transitionOf(neighbour, !m_press.head));
        if (m_hiddenBridge)
            m_hiddenBridge->setDrawHide(true);
        m_press.bridge->setDrawHide(true);
        m_press.bridge->setIsMoving(true);
        repaint();
    }
    if (m_press.state != MoveBridge || !crossingFrom(transition)) {
        setCursor(Qt::ForbiddenCursor);
        return false;
    }
    setCursor(Qt::DragMoveCursor);
    previewMode(TimelineInfo()->PosConvertTime(contentX(event->pos())));
    return true;
}

/// Both sides while the pointer's time lies in a zone before the join, else the side that it is on.
void QTLTransitionEventFilter::previewMode(qint64 time)
{
    const qint64 leftRoom = getTransMaxRange(&m_movingLeft);
    const qint64 rightRoom = getTransMaxRange(&m_movingRight);
    const qint64 total = m_press.bridge->getBlockDuration();
    const QMediaBlockChunk &block = *blockOf(pressedTransition());
    const qint64 join = m_press.head ? block.getBlockStartTime() : endOf(block);

    qint64 zone = std::min({total, leftRoom, rightRoom}) / 2;
    // Some of the left block must stay within reach of the pointer beside the zone.
    const qint64 viewStart = TimelineInfo()->PosConvertTime(contentX(QPoint()));
    const QMediaBlockChunk *left = blockOf(&m_movingLeft);
    if (left && left->getBlockStartTime() < viewStart && viewStart < join)
        zone = std::min(zone, (join - viewStart) / 2);

    if (time < join - zone) {
        m_movingLeft.setTransitionDuration(std::min(total, leftRoom));
        m_movingRight.setTransitionDuration(0);
    } else if (time > join) {
        m_movingLeft.setTransitionDuration(0);
        m_movingRight.setTransitionDuration(std::min(total, rightRoom));
    } else {
        const qint64 half = std::min({total / 2, leftRoom, rightRoom});
        m_movingLeft.setTransitionDuration(half);
        m_movingRight.setTransitionDuration(half);
    }
}

bool QTLTransitionEventFilter::mouseMoveResizeTranEvent(QMouseEvent *event)
{
    QTransitionBlockChunk *transition = pressedTransition();
    if (!blockOf(transition))
        return false;
    const qint64 way = m_press.point.timeTo(contentX(event->pos()));
    const qint64 growth = m_press.head ? way : -way;
    qint64 duration = fittingDuration(transition, transition->getPressDurationTime() + growth);
    if (QTransitionBlockChunk *partner = partnerOf(transition))
        duration =
            std::min(duration, fittingDuration(partner, partner->getPressDurationTime() + growth));
    changeTransitionDurtion(transition, duration);
    return true;
}

void QTLTransitionEventFilter::updataMoveResizeCommands(QMouseEvent *)
{
    QTransitionBlockChunk *transition = pressedTransition();
    // An empty step would only cost the redo.
    if (transition && (transition->getPressDurationTime() != durationOf(transition) ||
                       (undoManager() && undoManager()->currtCommand()))) {
        pushGestureCommand(undoManager(),
                           new VXTLMoveTransitionCommand(timelineWgt(), transition,
                                                         transition->getPressDurationTime(),
                                                         durationOf(transition), m_gestureId));
    }
}

bool QTLTransitionEventFilter::mouseRelease(QMouseEvent *event)
{
    if (!isInGesture())
        return false;
    finishGesture();
    return releaseShowContextMenu(event);
}

void QTLTransitionEventFilter::finishGesture()
{
    QTransitionBridgeChunk *bridge = m_press.bridge;
    const QTransitionBridgeChunk::TransitionMode mode = bridge->transitionMode(true);
    endGesture();  // those who hear of the change find the timeline at rest
    changeBrigdeMode(bridge, mode);
}

void QTLTransitionEventFilter::forgetGesture()
{
    showHiddenBridge();
    QTransitionBridgeChunk *bridge = std::exchange(m_press, {}).bridge;
    bridge->setDrawHide(false);
    bridge->setIsMoving(false);
    bridge->setMoveTransitionChunk(nullptr, nullptr);
    m_movingLeft.setParentMediaChunk(nullptr);
    m_movingRight.setParentMediaChunk(nullptr);
}

void QTLTransitionEventFilter::showHiddenBridge()
{
    if (QTransitionBridgeChunk *bridge = std::exchange(m_hiddenBridge, nullptr))
        bridge->setDrawHide(false);
}

bool QTLTransitionEventFilter::releaseShowContextMenu(QMouseEvent *event)
{
    QTransitionBlockChunk *transition = nullptr;
    if (event->button() == Qt::RightButton)
        getTransitionForPoint(event->pos(), &transition);
    if (transition)
        trackView()->showCustomTransitionMenu(event->pos());
    return transition != nullptr;
}

void QTLTransitionEventFilter::showTransitonInfo()
{
    const QTransitionBlockChunk *transition = pressedTransition();
    if (!transition || m_press.state == MoveBridge || !m_press.row.isValid() ||
        !trackView()->getResizeTipEnable())
        return;
    const QRect block = drawMediaRect(trackView()->visualRect(m_press.row), blockOf(transition));
    const int length = transition->getVisibleLength(TimelineInfo(), false);
    const int edge = m_press.head ? block.left() + length : block.right() + 1 - length;
    showTranBlockInfo(QPoint(edge, block.bottom()) + kTipOffset,
                      QTimelinePrivate::timeConvertSting(m_press.bridge->getBlockDuration()));
}

void QTLTransitionEventFilter::showTranBlockInfo(const QPoint &position, const QString &time)
{
    showTipAt(position, QStringLiteral("%1%2").arg(tr("Duration: "), time));
}
