// What the mouse does with key frames.
#include "QTLKeyframeEventFilter.h"

#include "BlockTimes.h"
#include "QKeyframeChunk.h"
#include "QTLKeyframeController.h"
#include "QTLKeyframeDelegate.h"
#include "QTimelinePrivate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "RecordCommand.h"
#include "UndoBracket.h"
#include "VXTLKeyframeTimeChangeCommand.h"

#include <QMouseEvent>

#include <algorithm>
#include <utility>

QKeyframeChunk *QTLKeyframeEventFilter::findOpearteKeyframeChunk(const QPoint &position,
                                                                 QMediaBlockChunk **block) const
{
    *block = nullptr;
    const QTLKeyframeDelegate *painter = keyframeDelegate();
    if (!painter)
        return nullptr;
    for (const BlockPlace &place : blocksAt(position)) {
        const QTLKeyframeController *keyframes = place.block->keyframeControllerIfAny();
        const QRect band = keyframes ? painter->keyframeDrawRect(place.rect, place.block) : QRect();
        if (!band.contains(position))
            continue;
        // Of buttons that overlap, the one that is free to move towards the middle of the block.
        const bool ascending = position.x() >= place.rect.left() + place.rect.width() / 2;
        for (QKeyframeChunk *keyframe : keyframes->sortedKeyframes(ascending)) {
            const QRect button = painter->buttonRect(band, *place.block, *keyframe);
            if (button.left() <= position.x() && position.x() <= button.right()) {
                *block = place.block;
                return keyframe;
            }
        }
    }
    return nullptr;
}

bool QTLKeyframeEventFilter::mousePress(QMouseEvent *event)
{
    resetKeyframeCheckState(true);
    Press press;
    press.keyframe = findOpearteKeyframeChunk(event->pos(), &press.block);
    if (!press.keyframe)
        return false;
    pausePlay();
    trackView()->resetAllMediaCheckState();
    trackView()->changeBkChunkCheck(press.block, kCheckSelected);
    press.keyframe->savePressValue();
    press.block->getKeyframeController()->getKeyFrameSection(press.keyframe, press.minTime,
                                                             press.maxTime);
    beginGesture();
    m_press = press;

    // Whoever hears of these may delete the key frame, which ends the gesture.
    changeKeyframeCheck(m_press.keyframe, kCheckSelected);
    if (isInGesture())
        emit emitPressKeyframe(m_press.block, m_press.keyframe);
    seekPlayToKeyframe(m_press.block, m_press.keyframe);
    // The play head may have turned the page.
    m_press.point = trackView()->pressPointAt(event->pos());
    return true;
}

bool QTLKeyframeEventFilter::mouseMove(QMouseEvent *event)
{
    if (!isInGesture())
        return false;
    // Without room it would land on a neighbour, and undo could not tell the two apart.
    if (m_press.minTime > m_press.maxTime)
        return true;
    const QMediaBlockChunk &block = *m_press.block;
    const qint64 time = timelineTimeOf(block, m_press.keyframe->getPressStartTime()) +
                        m_press.point.timeTo(contentX(event->pos()));
    m_press.keyframe->setKeyframeTime(
        mediaTimeOf(block, std::max(m_press.minTime, std::min(time, m_press.maxTime))));
    m_press.moved = true;
    repaint();
    return true;
}

bool QTLKeyframeEventFilter::mouseRelease(QMouseEvent *)
{
    if (!isInGesture())
        return false;
    if (m_press.moved) {
        finishGesture();
        seekPlayToKeyframe(m_press.block, m_press.keyframe);
    }
    return true;
}

bool QTLKeyframeEventFilter::mouseDoubleClick(QMouseEvent *event)
{
    QMediaBlockChunk *block = nullptr;
    return findOpearteKeyframeChunk(event->pos(), &block) != nullptr;
}

void QTLKeyframeEventFilter::finishGesture()
{
    if (!std::exchange(m_press.moved, false))
        return;
    const qint64 from = m_press.keyframe->getPressStartTime();
    const qint64 to = m_press.keyframe->getKeyframeTime();
    if (from != to) {
        const UndoBracket bracket(undoManager(),
                                  QStringLiteral("QTLKeyframeEventFilter::mouseReleaseEvent"));
        pushCommand<VXTLKeyframeTimeChangeCommand>(undoManager(), timelineWgt(), m_press.block,
                                                   from, to);
    }
    emit trackManager()->emitKeyframeChange(m_press.block);
}

void QTLKeyframeEventFilter::forgetGesture()
{
    // Left where it is without a record, earlier commands would not find the key frame.
    if (m_press.moved)
        m_press.keyframe->setKeyframeTime(m_press.keyframe->getPressStartTime());
    m_press = Press();
}

/// Ends a drag of a key frame where it is, also from within its own events. Leaves the gestures of
/// others alone.
void QTLKeyframeEventFilter::letGo()
{
    if (isInGesture())
        finishOtherGesture();
    endGesture();
}
