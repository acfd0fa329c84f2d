#include "StreamEditing.h"

namespace {

constexpr int64_t kBlockSize = 8192;

/// Moves the bytes from `begin` to `end`, in the order that overwrites none before it is read.
bool moveBytes(IByteStream &stream, int64_t begin, int64_t end, int64_t distance)
{
    char block[kBlockSize];
    while (begin < end) {
        const int64_t count = std::min(kBlockSize, end - begin);
        const int64_t from = distance < 0 ? begin : end - count;
        if (!readAt(stream, from, block, count) ||
            !writeAt(stream, from + distance, ByteView(block, count)))
            return false;
        if (distance < 0)
            begin += count;
        else
            end -= count;
    }
    return true;
}

}  // namespace

bool readAt(IByteStream &stream, int64_t offset, char *buffer, int64_t count)
{
    return count <= kLargestTransfer && stream.Seek(offset) == offset &&
           stream.Read(buffer, static_cast<int32_t>(count)) == count;
}

bool writeAt(IByteStream &stream, int64_t offset, ByteView bytes)
{
    const int64_t count = sizeOf(bytes);
    return count == 0 || (count <= kLargestTransfer && stream.Seek(offset) == offset &&
                          stream.Write(bytes.data(), static_cast<int32_t>(count)) == count);
}

int32_t ResizeStreamRange(IByteStream *stream, int64_t offset, int64_t oldLength, int64_t newLength)
{
    if (!stream || offset < 0 || oldLength < 0 || newLength < 0 || newLength > kLargestTransfer)
        return -1;
    const int64_t size = stream->GetSize();
    if (offset > size || oldLength > size - offset)
        return -1;
    const int64_t delta = newLength - oldLength;
    if (delta == 0)
        return 0;

    // Also before shrinking: bytes that move into the holes of a sparse file need room.
    const int64_t room = size + std::max<int64_t>(delta, 0);
    if (const int64_t granted = stream->SetSize(room); granted != room) {
        if (granted > size)
            stream->SetSize(size);
        return -1;
    }
    if (!moveBytes(*stream, offset + oldLength, size, delta))
        return -1;
    return delta > 0 || stream->SetSize(size + delta) == size + delta ? 0 : -1;
}
