#pragma once

#include "QEffectBlockChunk.h"

/// A key frame of one block. Its time is media time, counted as the block's left trim is: it lies
/// on the timeline at play start + time - play trim start.
class QKeyframeChunk : public QEffectBlockChunk
{
public:
    QKeyframeChunk();
    QKeyframeChunk(const QKeyframeChunk &other);
    QKeyframeChunk &operator=(const QKeyframeChunk &other);
    ~QKeyframeChunk() override;

    /// Time, effect media type and a clone of the values; neither parent nor selection.
    void copyKeyframeInfo(const QKeyframeChunk &other);

    void setKeyframeTime(qint64 time) { setBlockStartTime(time); }
    qint64 getKeyframeTime() const { return getBlockStartTime(); }

    /// The values are the same, or one of the two has none.
    bool compareInfo(const QKeyframeChunk &other) const;
};
