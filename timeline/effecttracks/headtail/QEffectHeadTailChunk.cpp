#include "QEffectHeadTailChunk.h"

#include "MediaDataClone.h"

QEffectHeadTailChunk::QEffectHeadTailChunk()
{
    setEffectType(EffectHeadTail);
    setMinimumDuration(1);
}

QEffectHeadTailChunk::~QEffectHeadTailChunk() = default;

qint64 QEffectHeadTailChunk::getBlockStartTime() const
{
    return startAtEdge(m_isHead);
}

int QEffectHeadTailChunk::getVisibleStartX(const QTimelinePrivate *scale, bool pressed) const
{
    return visibleStartAtEdge(scale, m_isHead, pressed);
}

int QEffectHeadTailChunk::getVisibleLength(const QTimelinePrivate *scale, bool pressed) const
{
    return visibleLengthAtEdge(scale, pressed);
}

void QEffectHeadTailChunk::copyHeadTailData(const QEffectHeadTailChunk &other)
{
    m_isHead = other.m_isHead;
    setBlockDuration(other.getEffectDuration());
    setBlockName(other.getBlockName());
    setBlockSpeed(other.getBlockSpeed());
    setMediaType(other.getMediaType());
    setBlockIcon(other.getBlockIcon(), false);
    setVariant(other.getVariant());
    setDurationRatio(other.getDurationRatio());
    setStartTimeRatio(other.getStartTimeRatio());
    setEffectMediaType(other.getEffectMediaType());
    copyBlockAttribute(&other);
    cloneMediaData(*this, other);
}

void QEffectHeadTailChunk::resetHeadTail()
{
    setMediaType(blockMediaType(0));
    setBlockDuration(0);
}

void QEffectHeadTailChunk::syncHeadTailRatioToTime()
{
    const QTLMediaChunk *parent = getParentMediaChunk();
    if (!parent)
        return;
    const double whole = double(parent->getPlayDuration());
    double ratio = getDurationRatio();
    auto duration = qint64(whole * ratio / 100.0);
    if (duration < getMinimumDuration()) {
        duration = getMinimumDuration();
        // A block without length keeps the percentage; there is none to compute.
        if (whole > 0)
            ratio = double(duration) / whole * 100.0;
    }
    setDurationRatio(ratio);
    setBlockDuration(duration);
}

void QEffectHeadTailChunk::syncHeadTailTimeToRatio()
{
    const QTLMediaChunk *parent = getParentMediaChunk();
    if (parent && parent->getPlayDuration() > 0)
        setDurationRatio(double(getPlayDuration()) / double(parent->getPlayDuration()) * 100.0);
}
