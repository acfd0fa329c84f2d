#pragma once

#include "QMediaBlockChunk.h"

/// The check state of selected blocks, and of selected effects on them.
constexpr int kCheckSelected = 2;

inline bool isSelected(const IBaseChunk &item)
{
    return item.GetCheck() == kCheckSelected;
}

/// Where a block ends, in microseconds.
inline qint64 endOf(const QBaseTrackChunk &block)
{
    return block.getBlockStartTime() + block.getBlockDuration();
}

/// `time` lies inside the block, not on one of its ends.
inline bool spans(const QBaseTrackChunk &block, qint64 time)
{
    return block.getBlockStartTime() < time && time < endOf(block);
}

/// Markers and key frames keep media time, which counts as the block's left trim does.
inline qint64 timelineTimeOf(const QTLMediaChunk &block, qint64 mediaTime)
{
    return block.getPlayStartTime() + mediaTime - block.getPlayTrimStartTime();
}

inline qint64 mediaTimeOf(const QTLMediaChunk &block, qint64 timelineTime)
{
    return block.getPlayTrimStartTime() + timelineTime - block.getPlayStartTime();
}
