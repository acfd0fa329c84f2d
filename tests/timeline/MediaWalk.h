#pragma once

#include "EffectTimeline.h"

#include <random>

/// Random edits of video and audio blocks, undone and redone in full. Each edit is one step or
/// changes nothing.
namespace MediaWalk {

/// From 0 up to but without `limit`.
inline int below(std::mt19937 &random, int limit)
{
    return int(random() % unsigned(limit));
}

/// Null when there is none. The view is scrolled to its start.
QMediaBlockChunk *anyBlock(EffectTimeline &host, std::mt19937 &random);
/// A time of the timeline within the block, in microseconds.
qint64 timeIn(const QMediaBlockChunk &block, std::mt19937 &random);

/// A move, trim, split, paste or delete.
void editBlocks(EffectTimeline &host, std::mt19937 &random);
/// By call or mouse.
void editSpeed(EffectTimeline &host, std::mt19937 &random);

/// Puts blocks on the timeline and mixes `edit` with `editBlocks` and some undo. Then goes through
/// the whole stack, twice. Returns what is wrong.
QString run(EffectTimeline &host, unsigned int seed,
            const std::function<void(EffectTimeline &, std::mt19937 &)> &edit);

}  // namespace MediaWalk
