#pragma once

#include "QEffectBlockChunk.h"

/// An effect at the head or the tail of a block. Its length is kept as a duration and as a
/// percentage of the block's play duration; its times and places are relative to the block.
class QEffectHeadTailChunk : public QEffectBlockChunk
{
public:
    QEffectHeadTailChunk();
    ~QEffectHeadTailChunk() override;

    qint64 getBlockStartTime() const override;
    int getVisibleStartX(const QTimelinePrivate *scale, bool pressed) const override;
    int getVisibleLength(const QTimelinePrivate *scale, bool pressed) const override;
    virtual void copyHeadTailData(const QEffectHeadTailChunk &other);

    void setEffectDuration(qint64 duration) { setBlockDuration(duration); }
    qint64 getEffectDuration() const { return getBlockDuration(); }
    void setIsHeadHeadTail(bool head) { m_isHead = head; }
    bool getIsHeadHeadTail() const { return m_isHead; }
    /// Makes a drag preview describe nothing again.
    void resetHeadTail();

    /// Duration from percentage, at least the minimum duration; and the other way round.
    void syncHeadTailRatioToTime();
    void syncHeadTailTimeToRatio();

private:
    bool m_isHead = true;
};
