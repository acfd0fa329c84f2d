#include "QMotionBlockChunk.h"

#include "MediaDataClone.h"

QMotionBlockChunk::QMotionBlockChunk() = default;

QMotionBlockChunk::~QMotionBlockChunk() = default;

void QMotionBlockChunk::copyMotionData(const QMotionBlockChunk &source)
{
    setBlockStartTime(source.getBlockStartTime());
    setBlockDuration(source.getBlockDuration());
    setBlockName(source.getBlockName());
    setBlockSpeed(source.getBlockSpeed());
    setMediaType(source.getMediaType());
    m_isBuiltIn = source.m_isBuiltIn;
    setEffectMediaType(source.getEffectMediaType());
    setBlockIcon(source.getBlockIcon(), true);
    setVariant(source.getVariant());
    copyBlockAttribute(&source);
    cloneMediaData(*this, source);
}
