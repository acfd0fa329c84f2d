#pragma once

#include "IByteStream.h"

#include <QByteArray>

#include <algorithm>
#include <limits>

/// A file in memory, on a disk that can be full or break.
class BytesStream : public IByteStream
{
public:
    explicit BytesStream(const QByteArray &content = {})
        : bytes(content)
    {
    }

    int32_t Read(void *buffer, int32_t count) override
    {
        ++calls;
        largestRead = std::max(largestRead, count);
        const QByteArray part = bytes.mid(int(std::min<int64_t>(m_position, bytes.size())), count);
        std::copy(part.begin(), part.end(), static_cast<char *>(buffer));
        m_position += part.size();
        return part.size();
    }

    /// Only into the room that `SetSize` has given.
    int32_t Write(const void *buffer, int32_t count) override
    {
        if (writesLeft-- <= 0 || m_position + count > bytes.size())
            return -1;
        std::copy_n(static_cast<const char *>(buffer), count, bytes.data() + m_position);
        m_position += count;
        return count;
    }

    int64_t SetSize(int64_t size) override
    {
        if (size > room)
            return -1;
        bytes = bytes.leftJustified(int(size), '?', true);
        return m_position = size;
    }

    int64_t Seek(int64_t position) override
    {
        ++calls;
        return position < 0 ? -1 : m_position = position;
    }

    int64_t GetSize() override { return bytes.size(); }
    int64_t Tell() override { return m_position; }

    QByteArray bytes;
    int64_t room = std::numeric_limits<int>::max();
    int writesLeft = std::numeric_limits<int>::max();
    int calls = 0;  ///< of `Read` and `Seek`
    int32_t largestRead = 0;

private:
    int64_t m_position = 0;
};
