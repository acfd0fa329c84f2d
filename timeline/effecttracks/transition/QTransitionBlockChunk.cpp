#include "QTransitionBlockChunk.h"

#include "QTransitionBridgeChunk.h"

#include <algorithm>

QTransitionBlockChunk::QTransitionBlockChunk()
{
    setEffectType(EffectTransition);
    setMinimumDuration(1000);
}

QTransitionBlockChunk::~QTransitionBlockChunk() = default;

qint64 QTransitionBlockChunk::getBlockStartTime() const
{
    QTLMediaChunk *parent = getParentMediaChunk();
    return !parent || m_isHead ? 0 : parent->getBlockDuration() - getBlockDuration();
}

int QTransitionBlockChunk::getVisibleStartX(const QTimelinePrivate *scale, bool pressed) const
{
    QTLMediaChunk *parent = getParentMediaChunk();
    if (!parent)
        return 0;
    if (m_isHead)
        return int(getPhysicalStartX(scale, pressed) + 0.5);
    const int x =
        int(parent->getPhysicalStartX(scale, false) + getPhysicalStartX(scale, false) + 0.5) -
        parent->getVisibleStartX(scale, false);
    return std::min(x, int(parent->getPhysicalLength(scale, false)) - 2);
}

int QTransitionBlockChunk::getVisibleLength(const QTimelinePrivate *scale, bool pressed) const
{
    QTLMediaChunk *parent = getParentMediaChunk();
    if (!parent)
        return 0;
    const double end = parent->getPhysicalStartX(scale, false) + getPhysicalStartX(scale, pressed) +
                       getPhysicalLength(scale, pressed);
    const int length =
        int(end + 0.5) - getVisibleStartX(scale, pressed) - parent->getVisibleStartX(scale, false);
    return std::max(length, 4);
}

qint64 QTransitionBlockChunk::getTransitionDuration() const
{
    return getBlockDuration();
}

void QTransitionBlockChunk::copyTranstionData(QTransitionBlockChunk &source)
{
    setBlockName(source.getBlockName());
    setBlockSpeed(source.getBlockSpeed());
    m_isHead = source.m_isHead;
    setBlockDuration(source.getTransitionDuration());
    m_bridgeDuration = source.m_bridgeDuration;
    setMediaType(source.getMediaType());
    setEffectType(source.getEffectType());
    setEffectMediaType(source.getEffectMediaType());
    setBlockIcon(source.getBlockIcon(), true);
    setVariant(source.getVariant());
    copyBlockAttribute(&source);
}

void QTransitionBlockChunk::setIsHeadTransition(bool head)
{
    m_isHead = head;
}

bool QTransitionBlockChunk::getIsHeadTransition() const
{
    return m_isHead;
}

void QTransitionBlockChunk::setTransitionDuration(qint64 duration)
{
    setBlockDuration(duration);
}

void QTransitionBlockChunk::setBridgeDuration(qint64 duration)
{
    m_bridgeDuration = duration;
}

qint64 QTransitionBlockChunk::getBridgeDuration() const
{
    return m_bridgeDuration;
}

void QTransitionBlockChunk::setBridgeObject(QTransitionBridgeChunk *bridge)
{
    m_bridge = bridge;
    if (!bridge)
        return;
    m_bridgeId = bridge->getBridgeId();
    bridge->setTransitionNote(this, !m_isHead);
}

QTransitionBridgeChunk *QTransitionBlockChunk::getBridgeObject() const
{
    return m_bridge;
}

void QTransitionBlockChunk::releaseBridge()
{
    m_bridge = nullptr;
}

void QTransitionBlockChunk::setBridgeId(qint64 id)
{
    m_bridgeId = id;
}

qint64 QTransitionBlockChunk::getBridgeId() const
{
    return m_bridgeId;
}

void QTransitionBlockChunk::setFixedMediaParent(QTLMediaChunk *chunk)
{
    m_fixedMediaParent = chunk;
}

QTLMediaChunk *QTransitionBlockChunk::getFixdMediaParent() const
{
    return m_fixedMediaParent;
}
