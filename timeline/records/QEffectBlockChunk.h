#pragma once

#include "QTLMediaChunk.h"

/// Kind of an effect that hangs on a block. Stored and compared as a number.
enum blockEffectType {
    EffectNone = 0,
    EffectHeadTail = 1,
    EffectTransition = 2,
    EffectKeyframe = 8,
};

/// An effect of one media block, itself an item with times: base of head and tail effects,
/// transitions, motions and key frames.
class QEffectBlockChunk : public QTLMediaChunk
{
public:
    QEffectBlockChunk();
    ~QEffectBlockChunk() override;

    void setEffectType(blockEffectType type);
    blockEffectType getEffectType() const;

    /// The block that the effect belongs to; not owned.
    void setParentMediaChunk(QTLMediaChunk *chunk);
    QTLMediaChunk *getParentMediaChunk() const;

    /// A number of the effect's own, copied with it; blocks may accept only some of them.
    void setEffectMediaType(int type);
    int getEffectMediaType() const;

protected:
    // The place of an effect that lies at the head or the tail of its block, relative to the block.
    qint64 startAtEdge(bool head) const;
    int visibleStartAtEdge(const QTimelinePrivate *scale, bool head, bool pressed) const;
    int visibleLengthAtEdge(const QTimelinePrivate *scale, bool pressed) const;

private:
    blockEffectType m_effectType = EffectNone;
    QTLMediaChunk *m_parentMediaChunk = nullptr;
    int m_effectMediaType = 0;
};
