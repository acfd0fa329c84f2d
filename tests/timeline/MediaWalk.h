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

/// Null when there is none. The view scrolls to it.
QMediaBlockChunk *anyBlock(EffectTimeline &host, std::mt19937 &random);
/// A time of the timeline within the block, in microseconds. Where a mouse can point: key frames
/// that are dropped less than a millisecond apart become one.
qint64 timeIn(const QMediaBlockChunk &block, std::mt19937 &random);

/// A drag of new blocks from outside. It may leave again, the track below it may go, and others may
/// be edited by call meanwhile.
void dropBlocks(EffectTimeline &host, std::mt19937 &random);
/// A move, trim, split, paste, delete or drop.
void editBlocks(EffectTimeline &host, std::mt19937 &random);
/// By call or mouse.
void editSpeed(EffectTimeline &host, std::mt19937 &random);
/// Volume, fades, mute and detaching.
void editSound(EffectTimeline &host, std::mt19937 &random);
/// A click on the split button or a drag of it. It is shown for that time.
void useSplitButton(EffectTimeline &host, std::mt19937 &random);
/// A new one from outside, often where two blocks touch.
void dropVideo(EffectTimeline &host, std::mt19937 &random);
/// A new block by call, whose speed changes before anyone sees it.
void insertAtSpeed(EffectTimeline &host, std::mt19937 &random);
/// Moves, inserts or removes one.
void editTracks(EffectTimeline &host, std::mt19937 &random);
/// Lets a block take effects of one kind, or none any more. What it has it keeps; this is no step.
void changePolicy(EffectTimeline &host, std::mt19937 &random);

/// On the volume line of a block, in its middle, and on its fade handles.
QPoint volumeLine(const EffectTimeline &host, QMediaBlockChunk *block);
QPoint fadeHandle(const EffectTimeline &host, QMediaBlockChunk *block, bool fadeIn);

using Edit = std::function<void(EffectTimeline &, std::mt19937 &)>;

/// Runs `edit` many times on the blocks that are there, with some undo between; for every third
/// seed the mouse drags copies, for every fourth blocks may outlast their media. No edit may
/// leave a gap in a packed track. Then goes through the whole stack, twice. Returns what is wrong.
QString walk(EffectTimeline &host, unsigned int seed, const Edit &edit);
/// The same with blocks of its own, and with `editBlocks` mixed in.
QString run(EffectTimeline &host, unsigned int seed, const Edit &edit);

}  // namespace MediaWalk
