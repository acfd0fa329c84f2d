#pragma once

#include "IByteStream.h"

// Tracks find their media by offsets in the file, which must follow when "moov" changes its size
// by `delta`. `start` and `length` are those of its children at the time of the call.

/// Before the change: false when a track is damaged, an offset would not fit its table, or there
/// are offsets that cannot be reached.
bool canFixMp4ChunkOffsets(IByteStream &stream, int64_t start, int64_t length, int64_t delta);

/// After the change.
[[nodiscard]] bool FixMp4ChunkOffsets(IByteStream &stream, int64_t start, int64_t length,
                                      int64_t delta);
