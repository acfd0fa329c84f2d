#pragma once

#include "QMediaBlockChunk.h"

/// Where a block ends, in microseconds.
inline qint64 endOf(const QMediaBlockChunk &block)
{
    return block.getBlockStartTime() + block.getBlockDuration();
}

inline bool isSelected(const QMediaBlockChunk &block)
{
    return block.GetCheck() == 2;
}

/// `time` lies inside the block, not on one of its ends.
inline bool spans(const QMediaBlockChunk &block, qint64 time)
{
    return block.getBlockStartTime() < time && time < endOf(block);
}
