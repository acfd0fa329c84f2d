#include "QDragTransitionBridgeChunk.h"

#include "QMediaBlockChunk.h"
#include "QTLTransitionController.h"

QDragTransitionBridgeChunk::QDragTransitionBridgeChunk()
{
    setIsTempDrag(true);
    for (QTransitionBlockChunk *side : {&m_ownLeft, &m_ownRight}) {
        side->setIsHeadTransition(side == &m_ownRight);
        side->setBridgeObject(this);
    }
    resetBridge();
}

void QDragTransitionBridgeChunk::setTransitionNote(QTransitionBlockChunk *transition, bool left)
{
    if (transition == (left ? &m_ownLeft : &m_ownRight))
        QTransitionBridgeChunk::setTransitionNote(transition, left);
}

void QDragTransitionBridgeChunk::resetTrans()
{
    for (QTransitionBlockChunk *side : {&m_ownLeft, &m_ownRight}) {
        const auto *block = static_cast<QMediaBlockChunk *>(side->getParentMediaChunk());
        if (QTLTransitionController *controller =
                block ? block->transitionControllerIfAny() : nullptr)
            controller->setDragTransition(nullptr, side == &m_ownRight);
        side->setParentMediaChunk(nullptr);
    }
}

void QDragTransitionBridgeChunk::resetBridge()
{
    for (QTransitionBlockChunk *side : {&m_ownLeft, &m_ownRight}) {
        side->setTransitionDuration(0);
        side->setParentMediaChunk(nullptr);
    }
    setBlockDuration(0);
}
