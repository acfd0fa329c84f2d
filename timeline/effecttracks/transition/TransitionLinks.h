#pragma once

#include "QMediaBlockChunk.h"
#include "QTLTransitionController.h"
#include "QTransitionBlockChunk.h"
#include "QTransitionBridgeChunk.h"

// The ways between blocks, their transitions and bridges. Each takes null, answers null where the
// way ends, and makes no controller.

inline QMediaBlockChunk *blockOf(const QTransitionBlockChunk *transition)
{
    return transition ? dynamic_cast<QMediaBlockChunk *>(transition->getParentMediaChunk())
                      : nullptr;
}

inline QTransitionBlockChunk *transitionOf(const QMediaBlockChunk *block, bool head)
{
    const QTLTransitionController *own = block ? block->transitionControllerIfAny() : nullptr;
    return own ? own->getTransition(head) : nullptr;
}

inline QTransitionBridgeChunk *bridgeOf(const QTransitionBlockChunk *transition)
{
    return transition ? transition->getBridgeObject() : nullptr;
}

/// A bridge has the head transition on its right and the tail transition on its left.
inline QTransitionBlockChunk *sideOf(const QTransitionBridgeChunk *bridge, bool head)
{
    return bridge ? bridge->getTransitionNote(!head, false) : nullptr;
}

/// The left side, else the right one.
inline QTransitionBlockChunk *firstSideOf(const QTransitionBridgeChunk *bridge)
{
    QTransitionBlockChunk *left = sideOf(bridge, false);
    return left ? left : sideOf(bridge, true);
}

/// The transition across the bridge.
inline QTransitionBlockChunk *partnerOf(const QTransitionBlockChunk *transition)
{
    return transition ? sideOf(bridgeOf(transition), !transition->getIsHeadTransition()) : nullptr;
}

/// 0 for null.
inline qint64 durationOf(const QTransitionBlockChunk *transition)
{
    return transition ? transition->getTransitionDuration() : 0;
}
