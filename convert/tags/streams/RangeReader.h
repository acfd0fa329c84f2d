#pragma once

#include "ByteString.h"
#include "IByteStream.h"

/// Reads through a range of a stream or of memory, and never beyond it: a length from a file is
/// checked here before anything is allocated or passed over by it.
///
/// After a request that does not fit or cannot be read, the reader has failed for good: nothing is
/// left, numbers are 0 and bytes empty. So a parser may read a record whole and ask once. A copy
/// reads on by itself. The stream or memory must outlive its readers.
class RangeReader
{
public:
    /// From `begin` to the end of the stream.
    explicit RangeReader(IByteStream &stream, int64_t begin = 0);
    explicit RangeReader(ByteView memory);

    bool isOk() const { return m_isOk; }
    /// All was read, and nothing more asked for.
    bool isAtEnd() const { return m_isOk && m_position == m_end; }
    /// Offsets count from the start of the stream or memory.
    int64_t position() const { return m_position; }
    int64_t end() const { return m_end; }
    int64_t left() const { return m_isOk ? m_end - m_position : 0; }

    void fail() { m_isOk = false; }
    bool skip(int64_t count);
    ByteString bytes(int64_t count);
    ByteString rest() { return bytes(left()); }
    /// The bytes before the next zero unit, which is passed over. Fails without one.
    ByteString untilZero(int unitSize = 1);
    bool startsWith(ByteView prefix) const;

    /// Numbers of up to four bytes.
    uint32_t little(int width) { return static_cast<uint32_t>(fromLittleEndian(bytes(width))); }
    uint32_t big(int width) { return static_cast<uint32_t>(fromBigEndian(bytes(width))); }
    /// Lengths of eight bytes. One too large for the type is -1, which fits nowhere.
    int64_t littleLength();
    int64_t bigLength();

    /// Passes over `count` bytes and returns a reader of them; both fail when they are not there.
    RangeReader take(int64_t count);
    /// For what may be cut off: as much of `count` as there is.
    RangeReader takeAtMost(int64_t count) { return take(std::min(count, left())); }

private:
    IByteStream *m_stream = nullptr;
    ByteView m_memory;  // when there is no stream
    int64_t m_position = 0;
    int64_t m_end = 0;
    bool m_isOk = true;
};
