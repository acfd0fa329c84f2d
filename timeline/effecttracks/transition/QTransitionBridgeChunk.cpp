#include "QTransitionBridgeChunk.h"

#include "BlockTimes.h"
#include "MediaDataClone.h"
#include "QTransitionBlockChunk.h"

#include <QDebug>

QTransitionBridgeChunk::QTransitionBridgeChunk()
{
    setMediaType(MediaTransition);
}

QTransitionBridgeChunk::~QTransitionBridgeChunk() = default;

qint64 QTransitionBridgeChunk::getBlockStartTime() const
{
    QTransitionBlockChunk *first = m_left ? m_left : m_right;
    return first ? first->getBlockStartTime() : 0;
}

qint64 QTransitionBridgeChunk::getBlockDuration() const
{
    return (m_left ? m_left->getTransitionDuration() : 0) +
           (m_right ? m_right->getTransitionDuration() : 0);
}

void QTransitionBridgeChunk::savePressValue()
{
    for (QTransitionBlockChunk *side : {m_left, m_right}) {
        if (side)
            side->savePressValue();
    }
}

int QTransitionBridgeChunk::getVisibleStartX(const QTimelinePrivate *scale, bool pressed) const
{
    QTransitionBlockChunk *first = m_left ? m_left : m_right;
    return first ? first->getVisibleStartX(scale, pressed) : 0;
}

int QTransitionBridgeChunk::getVisibleLength(const QTimelinePrivate *scale, bool pressed) const
{
    return (m_left ? m_left->getVisibleLength(scale, pressed) : 0) +
           (m_right ? m_right->getVisibleLength(scale, pressed) : 0);
}

void QTransitionBridgeChunk::setTransitionNote(QTransitionBlockChunk *transition, bool left)
{
    (left ? m_left : m_right) = transition;
}

int QTransitionBridgeChunk::getTransitionVisibleLength(const QTimelinePrivate *scale, bool left,
                                                       bool moving) const
{
    QTransitionBlockChunk *side = left ? m_left : m_right;
    if (moving && left && m_movingLeft)
        side = m_movingLeft;
    else if (moving && !left)
        side = m_movingRight;
    return side && side->getTransitionDuration() != 0 ? side->getVisibleLength(scale, false) : 0;
}

int QTransitionBridgeChunk::getTransVisibleLenght(const QTimelinePrivate *scale, bool moving) const
{
    if (!moving)
        return getVisibleLength(scale, false);
    return getTransitionVisibleLength(scale, true, true) +
           getTransitionVisibleLength(scale, false, true);
}

void QTransitionBridgeChunk::copyTranstionData(QTransitionBlockChunk &source)
{
    for (QTransitionBlockChunk *side : {m_left, m_right}) {
        if (!side)
            continue;
        side->copyTranstionData(source);
        side->setIsHeadTransition(side == m_right);
    }
}

void QTransitionBridgeChunk::copyTranstionBridgeData(QTransitionBridgeChunk &source,
                                                     bool withTransitions)
{
    setBlockName(source.getBlockName());
    setBlockSpeed(source.getBlockSpeed());
    setMediaType(source.getMediaType());
    setBlockIcon(source.getBlockIcon(), true);
    setVariant(source.getVariant());
    copyBlockAttribute(&source);
    cloneMediaData(*this, source);
    if (!withTransitions)
        return;
    for (QTransitionBlockChunk *side : {source.m_left, source.m_right}) {
        if (side && side->getTransitionDuration() > 0) {
            copyTranstionData(*side);
            return;
        }
    }
}

QTransitionBlockChunk *QTransitionBridgeChunk::getTransitionNote(bool left, bool moving) const
{
    if (moving)
        return left ? m_movingLeft : m_movingRight;
    return left ? m_left : m_right;
}

QTransitionBridgeChunk::TransitionMode QTransitionBridgeChunk::transitionMode(bool moving) const
{
    const auto isSet = [this, moving](bool left) {
        QTransitionBlockChunk *side = getTransitionNote(left, moving);
        return side && side->getTransitionDuration() != 0;
    };
    const bool left = isSet(true);
    const bool right = isSet(false);
    if (left && right)
        return TM_Overlap;
    if (left)
        return TM_Prefix;
    return right ? TM_Postfix : TM_None;
}

void QTransitionBridgeChunk::setDrawHide(bool hide)
{
    m_drawHide = hide;
}

bool QTransitionBridgeChunk::getDrawHide() const
{
    return m_drawHide;
}

void QTransitionBridgeChunk::setIsMoving(bool moving)
{
    m_isMoving = moving;
}

bool QTransitionBridgeChunk::getIsMoving() const
{
    return m_isMoving;
}

void QTransitionBridgeChunk::setMoveTransitionChunk(QTransitionBlockChunk *left,
                                                    QTransitionBlockChunk *right)
{
    m_movingLeft = left;
    m_movingRight = right;
}

void QTransitionBridgeChunk::setBridgeId(qint64 id)
{
    m_bridgeId = id;
}

qint64 QTransitionBridgeChunk::getBridgeId() const
{
    return m_bridgeId;
}

bool QTransitionBridgeChunk::checkBridgeDisconnect(QTransitionBridgeChunk *bridge)
{
    if (!bridge || !bridge->m_left || !bridge->m_right)
        return false;
    QTLMediaChunk *left = bridge->m_left->getParentMediaChunk();
    QTLMediaChunk *right = bridge->m_right->getParentMediaChunk();
    if (!left || !right)
        return false;
    return endOf(*left) != right->getBlockStartTime() || left->getParent() != right->getParent();
}

void QTransitionBridgeChunk::takeBridgeDisconnect(QTransitionBridgeChunk *bridge)
{
    if (!bridge || !bridge->m_left || !bridge->m_right)
        return;
    QTLMediaChunk *left = bridge->m_left->getParentMediaChunk();
    QTLMediaChunk *right = bridge->m_right->getParentMediaChunk();
    if (!left || !right)
        return;
    QTLMediaChunk *fixed = left->GetCheck() == 0 ? left : right;
    bridge->m_left->setFixedMediaParent(fixed);
    bridge->m_right->setFixedMediaParent(fixed);
}

void QTransitionBridgeChunk::printBridgeInfo(QTransitionBridgeChunk *bridge)
{
    if (!bridge)
        return;
    qDebug() << bridge << "bridge----info--------------->";
    for (const bool left : {true, false}) {
        if (const QTransitionBlockChunk *side = bridge->getTransitionNote(left, false))
            qDebug() << (left ? "left:" : "right:") << side << side->getTransitionDuration()
                     << "parent:" << side->getParentMediaChunk();
        else
            qDebug() << (left ? "left is null" : "right is null");
    }
    qDebug() << bridge << "end------info--------------->";
}
