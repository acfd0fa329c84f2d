#include "QEffectBlockChunk.h"

QEffectBlockChunk::QEffectBlockChunk()
{
    setMediaType(MediaHeadTail);
}

QEffectBlockChunk::~QEffectBlockChunk() = default;

void QEffectBlockChunk::setEffectType(blockEffectType type)
{
    m_effectType = type;
}

blockEffectType QEffectBlockChunk::getEffectType() const
{
    return m_effectType;
}

void QEffectBlockChunk::setParentMediaChunk(QTLMediaChunk *chunk)
{
    m_parentMediaChunk = chunk;
}

QTLMediaChunk *QEffectBlockChunk::getParentMediaChunk() const
{
    return m_parentMediaChunk;
}

void QEffectBlockChunk::setEffectMediaType(int type)
{
    m_effectMediaType = type;
}

int QEffectBlockChunk::getEffectMediaType() const
{
    return m_effectMediaType;
}
