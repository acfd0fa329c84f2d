#include "QKeyframeChunk.h"

#include "MediaDataClone.h"
#include "QBaseMediaDataController.h"

QKeyframeChunk::QKeyframeChunk()
{
    setEffectType(EffectKeyframe);
}

// Tree nodes cannot be copied: the copy is a node of its own that takes over the values.
QKeyframeChunk::QKeyframeChunk(const QKeyframeChunk &other)
    : QKeyframeChunk()
{
    copyKeyframeInfo(other);
}

QKeyframeChunk &QKeyframeChunk::operator=(const QKeyframeChunk &other)
{
    if (this != &other)
        copyKeyframeInfo(other);
    return *this;
}

QKeyframeChunk::~QKeyframeChunk() = default;

void QKeyframeChunk::copyKeyframeInfo(const QKeyframeChunk &other)
{
    setKeyframeTime(other.getKeyframeTime());
    setEffectMediaType(other.getEffectMediaType());
    cloneMediaData(*this, other);
}

bool QKeyframeChunk::compareInfo(const QKeyframeChunk &other) const
{
    QBaseMediaDataController *mine = getMediaDataController();
    QBaseMediaDataController *theirs = other.getMediaDataController();
    return !mine || !theirs || mine->compare(*theirs);
}
