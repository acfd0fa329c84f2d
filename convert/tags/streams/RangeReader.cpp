#include "RangeReader.h"

#include "StreamEditing.h"

#include <limits>

namespace {

int64_t asLength(uint64_t value)
{
    constexpr uint64_t kLargest = std::numeric_limits<int64_t>::max();
    return value > kLargest ? -1 : static_cast<int64_t>(value);
}

}  // namespace

RangeReader::RangeReader(IByteStream &stream, int64_t begin)
    : m_stream(&stream)
    , m_position(begin)
    , m_end(stream.GetSize())
    , m_isOk(begin >= 0 && begin <= m_end)
{
}

RangeReader::RangeReader(ByteView memory)
    : m_memory(memory)
    , m_end(sizeOf(memory))
{
}

bool RangeReader::skip(int64_t count)
{
    m_isOk = m_isOk && count >= 0 && count <= left();
    if (m_isOk)
        m_position += count;
    return m_isOk;
}

ByteString RangeReader::bytes(int64_t count)
{
    const int64_t offset = m_position;
    if (!skip(count))
        return {};
    if (!m_stream)
        return ByteString(m_memory.substr(offset, count));
    m_isOk = count <= kLargestTransfer;
    ByteString bytes = zeroBytes(m_isOk ? count : 0);
    m_isOk = m_isOk && readAt(*m_stream, offset, bytes.data(), count);
    if (!m_isOk)
        bytes.clear();
    return bytes;
}

ByteString RangeReader::untilZero(int unitSize)
{
    ByteString text;
    for (ByteString unit = bytes(unitSize); m_isOk; unit = bytes(unitSize)) {
        if (fromBigEndian(unit) == 0)
            return text;
        text += unit;
    }
    return {};
}

bool RangeReader::startsWith(ByteView prefix) const
{
    return RangeReader(*this).bytes(sizeOf(prefix)) == prefix;
}

int64_t RangeReader::littleLength()
{
    return asLength(fromLittleEndian(bytes(8)));
}

int64_t RangeReader::bigLength()
{
    return asLength(fromBigEndian(bytes(8)));
}

RangeReader RangeReader::take(int64_t count)
{
    RangeReader part = *this;
    part.m_isOk = skip(count);
    part.m_end = m_position;
    return part;
}
