#pragma once

#include "ByteString.h"
#include "IByteStream.h"

#include <limits>

/// What one call of a stream can read or write.
constexpr int64_t kLargestTransfer = std::numeric_limits<int32_t>::max();

/// True when all of it was read.
[[nodiscard]] bool readAt(IByteStream &stream, int64_t offset, char *buffer, int64_t count);
/// True when all of it was written.
[[nodiscard]] bool writeAt(IByteStream &stream, int64_t offset, ByteView bytes);

/// Gives a range a new length and moves all that follows it, in place. What the range gains holds
/// stale bytes. Returns 0 or -1. A range outside the stream and a lack of room change nothing; a
/// failure of the device stops the move where it is, and nothing is cut off.
[[nodiscard]] int32_t ResizeStreamRange(IByteStream *stream, int64_t offset, int64_t oldLength,
                                        int64_t newLength);
