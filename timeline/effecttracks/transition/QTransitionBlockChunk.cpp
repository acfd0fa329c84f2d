#include "QTransitionBlockChunk.h"

#include "QTransitionBridgeChunk.h"

QTransitionBlockChunk::QTransitionBlockChunk()
{
    setEffectType(EffectTransition);
    setMinimumDuration(kShortest);
}

QTransitionBlockChunk::~QTransitionBlockChunk() = default;

qint64 QTransitionBlockChunk::getBlockStartTime() const
{
    return startAtEdge(m_isHead);
}

int QTransitionBlockChunk::getVisibleStartX(const QTimelinePrivate *scale, bool pressed) const
{
    return visibleStartAtEdge(scale, m_isHead, m_isHead && pressed);
}

int QTransitionBlockChunk::getVisibleLength(const QTimelinePrivate *scale, bool pressed) const
{
    return visibleLengthAtEdge(scale, pressed);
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
