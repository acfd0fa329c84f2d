#include "BlockTimes.h"
#include "QMediaBlockChunk.h"
#include "QTLMotionController.h"
#include "QTLMotionDelegate.h"
#include "QTLMotionEventFilter.h"
#include "QTrackView.h"

#include <QMouseEvent>

#include <utility>

QMediaBlockChunk *QTLMotionEventFilter::fineOpearteMediaChunk(const QPoint &position) const
{
    const QTLMotionDelegate *painter = motionDelegate();
    if (!painter)
        return nullptr;
    for (const auto &[block, rect] : blocksAt(position)) {
        if (!QTLMotionDelegate::hasButton(block))
            continue;
        const QRect button = painter->motionBtnDrawRect(rect);
        if (!button.isEmpty() && button.contains(position))
            return block;
    }
    return nullptr;
}

bool QTLMotionEventFilter::mousePress(QMouseEvent *event)
{
    QMediaBlockChunk *block = fineOpearteMediaChunk(event->pos());
    if (!block)
        return false;
    beginGesture();
    m_pressedBlock = block;
    showButtonState(block, QTLMotionController::ButtonPressed);
    return true;
}

bool QTLMotionEventFilter::mouseMove(QMouseEvent *event)
{
    if (m_pressedBlock)
        return true;
    const QTLMotionDelegate *painter = motionDelegate();
    if (event->buttons() != Qt::NoButton || !painter || !painter->hasDrawnButton())
        return false;
    QMediaBlockChunk *block = fineOpearteMediaChunk(event->pos());
    showButtonState(block, QTLMotionController::ButtonHovered);
    return block != nullptr;
}

bool QTLMotionEventFilter::mouseRelease(QMouseEvent *event)
{
    QMediaBlockChunk *block = m_pressedBlock;
    if (!block)
        return false;
    endGesture();
    if (fineOpearteMediaChunk(event->pos()) != block)
        return true;
    showButtonState(block, QTLMotionController::ButtonHovered);
    trackView()->resetAllMediaCheckState();
    trackView()->changeBkChunkCheck(block, kCheckSelected);
    emit emitPressMotionCtrl(block);
    return true;
}

void QTLMotionEventFilter::mouseLeave()
{
    showButtonState(nullptr, QTLMotionController::ButtonNormal);
}

void QTLMotionEventFilter::forgetGesture()
{
    if (QMediaBlockChunk *block = std::exchange(m_pressedBlock, nullptr))
        block->getMotionController()->setBtnState(QTLMotionController::ButtonNormal);
    showButtonState(nullptr, QTLMotionController::ButtonNormal);
}

/// Without a block no button is lit. Called for every move, so it paints only what has changed.
void QTLMotionEventFilter::showButtonState(QMediaBlockChunk *block, int state)
{
    if (block == m_operatedBlock &&
        (!block || block->getMotionController()->getBtnState() == state))
        return;
    m_operatedBlock = block;
    if (block) {
        block->getMotionController()->setBtnState(state);
        // The view gets no moves here and may still show the cursor of the edge nearby.
        setCursor(Qt::ArrowCursor);
    } else {
        unsetCursor();
    }
    if (QTLMotionDelegate *painter = motionDelegate())
        painter->setOperatMedia(block);
    repaint();
}
