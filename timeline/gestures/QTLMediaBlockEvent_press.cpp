#include "BlockTimes.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QTLHeadTailManager.h"
#include "QTLMediaBlockEvent.h"
#include "QTimelinePrivate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "TreeRange.h"

#include <QMouseEvent>

#include <algorithm>

namespace {

constexpr int kLastGestureId = 1000001;

constexpr int kBlockWithoutBodyPx = 4;  // at most
constexpr int kTrimmedTogetherPx = 16;  // at least
constexpr int kEdgePx = 2;
constexpr int kEffectEdgePx = 4;

}  // namespace

/// The block is added to the selection or taken out of it.
bool QTLMediaBlockEvent::isMultiKey(const QMouseEvent &event)
{
    return event.modifiers() == Qt::ShiftModifier || event.modifiers() == Qt::ControlModifier;
}

QTrackItemChunk *QTLMediaBlockEvent::trackAt(const QPoint &position) const
{
    return m_view->trackAtRow(indexAt(position).row());
}

int QTLMediaBlockEvent::contentX(const QPoint &position) const
{
    return m_view->viewGlobalPos(position).x();
}

/// Where blocks share a pixel column, the one that is drawn on top.
QMediaBlockChunk *QTLMediaBlockEvent::blockAt(const QTrackItemChunk &track, int contentX) const
{
    const std::vector<QMediaBlockChunk *> blocks = m_view->blocksInColumn(track, contentX);
    return blocks.empty() ? nullptr : blocks.front();
}

QEffectHeadTailChunk *QTLMediaBlockEvent::effectAt(const QMediaBlockChunk &block,
                                                   int contentX) const
{
    const QEffectController *effects = block.effectControllerIfAny();
    if (!effects)
        return nullptr;
    const QTimelinePrivate *scale = TimelineInfo();
    QEffectHeadTailChunk *head = effects->getHeadTail(true);
    QEffectHeadTailChunk *tail = effects->getHeadTail(false);
    const int x = contentX - block.getVisibleStartX(scale, false);
    const int length = block.getVisibleLength(scale, false);
    const bool onHead = head && x < head->getVisibleLength(scale, false);
    const bool onTail = tail && x >= length - tail->getVisibleLength(scale, false);
    if (!onHead || !onTail)
        return onHead ? head : onTail ? tail : nullptr;
    // A head that cannot get any shorter leaves the place to the tail beside it.
    const bool squeezed =
        head->getBlockDuration() == head->getMinimumDuration() &&
        head->getBlockDuration() == block.getBlockDuration() - tail->getBlockDuration();
    return squeezed ? tail : head;
}

QTLMediaBlockEvent::Zone QTLMediaBlockEvent::zoneAt(const QMediaBlockChunk &block,
                                                    const QEffectHeadTailChunk *effect,
                                                    int contentX) const
{
    const QTimelinePrivate *scale = TimelineInfo();
    const int x = contentX - block.getVisibleStartX(scale, false);
    const int length = block.getVisibleLength(scale, false);
    if (length <= kBlockWithoutBodyPx)
        return x > length / 2 ? ZoneRightEdge : ZoneLeftEdge;
    if (x < kEdgePx)
        return ZoneLeftEdge;
    if (x >= length - kEdgePx)
        return ZoneRightEdge;
    if (!effect)
        return ZoneBody;
    const int effectLength = effect->getVisibleLength(scale, false);
    const bool head = effect->getIsHeadHeadTail();
    const int fromEdge = head ? effectLength - x : x - (length - effectLength);
    if (fromEdge < 0 || fromEdge > kEffectEdgePx)
        return ZoneBody;
    return head ? ZoneHeadEdge : ZoneTailEdge;
}

int QTLMediaBlockEvent::mouseBlockDown(const QPoint &position, QTrackItemChunk **track,
                                       QMediaBlockChunk **block,
                                       QEffectHeadTailChunk **effect) const
{
    QTrackItemChunk *foundTrack = trackAt(position);
    if (!foundTrack)
        return ZoneNone;
    *track = foundTrack;
    const int x = contentX(position);
    QMediaBlockChunk *foundBlock = nullptr;
    if (m_view->trackIsEditEnable(foundTrack))
        foundBlock = m_secondPress ? findMediaBlock(position) : blockAt(*foundTrack, x);
    if (!foundBlock)
        return ZoneNone;
    *block = foundBlock;
    QEffectHeadTailChunk *foundEffect = effectAt(*foundBlock, x);
    if (foundEffect)
        *effect = foundEffect;
    return zoneAt(*foundBlock, foundEffect, x);
}

QMediaBlockChunk *QTLMediaBlockEvent::findMediaBlock(const QPoint &position) const
{
    const QTrackItemChunk *track = trackAt(position);
    if (!track)
        return nullptr;
    // Among blocks that start together, the one that a click has just selected.
    QMediaBlockChunk *found = nullptr;
    for (QMediaBlockChunk *block : m_view->blocksInColumn(*track, contentX(position))) {
        if (!found ||
            (block->getBlockStartTime() == found->getBlockStartTime() && isSelected(*block)))
            found = block;
    }
    return found;
}

/// What a press takes hold of: the edge of a narrow block only if no others are selected with it.
/// Nobody means to trim them all there, and they would lose their lengths unseen.
QTLMediaBlockEvent::Zone QTLMediaBlockEvent::pressZone(const QMouseEvent &event,
                                                       QTrackItemChunk **track,
                                                       QMediaBlockChunk **block,
                                                       QEffectHeadTailChunk **effect) const
{
    const Zone zone = Zone(mouseBlockDown(event.pos(), track, block, effect));
    if ((zone != ZoneLeftEdge && zone != ZoneRightEdge) ||
        (*block)->getVisibleLength(TimelineInfo(), false) >= kTrimmedTogetherPx)
        return zone;
    const bool selected = isSelected(**block);
    const int others = m_trackManager->getBlockChunkSelectCount() - (selected ? 1 : 0);
    return others > 0 && (selected || isMultiKey(event)) ? ZoneBody : zone;
}

/// Shows what a press would take hold of.
void QTLMediaBlockEvent::updateCursor(const QMouseEvent &move)
{
    QTrackItemChunk *track = nullptr;
    QMediaBlockChunk *block = nullptr;
    QEffectHeadTailChunk *effect = nullptr;
    switch (pressZone(move, &track, &block, &effect)) {
    case ZoneLeftEdge:
    case ZoneRightEdge:
        setCursor(Qt::SizeHorCursor);
        break;
    case ZoneHeadEdge:
    case ZoneTailEdge:
        setCursor(Qt::SplitHCursor);
        break;
    default:
        setCursor(Qt::ArrowCursor);
    }
}

bool QTLMediaBlockEvent::isLastPressed(const QPoint &position) const
{
    const QMediaBlockChunk *block = findMediaBlock(position);
    return block && block->identity() == m_lastPressed;
}

bool QTLMediaBlockEvent::mousePressEvent(QMouseEvent *event)
{
    m_gesture.finish();  // another button ends a gesture, too
    const HeldGesture::Turn turn(m_gesture);
    forgetBlocks();
    m_leftPressed = event->button() == Qt::LeftButton;
    m_secondPress = event->type() == QEvent::MouseButtonDblClick && isLastPressed(event->pos());
    QTrackItemChunk *track = nullptr;
    m_zone = pressZone(*event, &track, &m_pressedBlock, &m_pressedEffect);
    m_dragStart = DragStart(*event, m_secondPress && m_zone == ZoneBody);
    if (m_pressedBlock)
        return mouseBlockDownOperate(*event);
    const bool canEdit = m_view->trackIsEditEnable(track);
    // Blocks that cannot be edited stay as they are, and no rubber band starts on them.
    if (track && !canEdit && findMediaBlock(event->pos()))
        return true;
    if (m_leftPressed || (track && !canEdit)) {
        if (canEdit || !isMultiKey(*event))
            resetBlockCheckState();
        resetEffectCheckState();
        update();
    }
    return false;
}

bool QTLMediaBlockEvent::mouseBlockDownOperate(const QMouseEvent &event)
{
    const bool onEffectEdge = m_zone == ZoneHeadEdge || m_zone == ZoneTailEdge;
    if (!m_pressedEffect || m_zone == ZoneLeftEdge || m_zone == ZoneRightEdge)
        mousePressBlockCheckChange(isMultiKey(event), m_pressedBlock);
    else if (onEffectEdge || event.button() == Qt::RightButton)
        selectEffect(isMultiKey(event));
    // Else the release selects the effect, or the first move the block.
    if (!m_leftPressed)
        return true;
    m_gestureId = m_gestureId >= kLastGestureId ? 1 : m_gestureId + 1;
    m_gesture.begin(undoManager());
    initBlockPressOperate(event.pos());
    showBlockInfo();
    return true;
}

void QTLMediaBlockEvent::mousePressBlockCheckChange(bool multiKey, QMediaBlockChunk *block)
{
    resetEffectCheckState();
    // The release needs to know whether the click can have meant to deselect the block.
    const int before = block->GetCheck();
    block->setTempCheckState(before);
    if (!multiKey && before != kCheckSelected)
        m_trackManager->trackChunks()->setCheckAllItem(false);
    block->SetCheck(kCheckSelected);
    if (before == 0)
        m_trackManager->checkStateChanged();
    update();
}

void QTLMediaBlockEvent::selectEffect(bool multiKey)
{
    resetBlockCheckState();
    if (!isSelected(*m_pressedEffect) && !multiKey)
        m_trackManager->setEffectBlockCheck(false);
    m_pressedEffect->SetCheck(kCheckSelected);
    m_view->headTailManager()->headTailCheckStateChanged();
    update();
}

void QTLMediaBlockEvent::initBlockPressOperate(const QPoint &position)
{
    m_pressPoint = m_view->pressPointAt(position);
    m_lastPoint = m_pressPoint.point();
    m_pressIndex = indexAt(position);
    m_view->saveBlockPressPos(true);
    collectBlocks();
}

void QTLMediaBlockEvent::collectBlocks()
{
    m_blocks.clear();
    m_trims.clear();
    m_solver.reset();
    m_otherRows.reset();
    m_othersEnd = 0;
    for (const QTrackItemChunk *track : m_view->tracksByRow()) {
        for (QMediaBlockChunk *block : blocksOf(*track)) {
            if (isSelected(*block))
                m_blocks.push_back(block);
            else
                m_othersEnd = std::max(m_othersEnd, endOf(*block));
        }
    }
}
