#include "CMemoryStream.h"

#include <algorithm>

CMemoryStream::CMemoryStream(void *memory, int32_t size)
    : m_memory(size < 0 ? nullptr : static_cast<char *>(memory))
    , m_capacity(size)
    , m_length(size)
{
}

int32_t CMemoryStream::advance(int32_t count)
{
    if (!m_memory || count < 0)
        return -1;
    count = std::min(count, m_length - m_position);
    m_position += count;
    return count;
}

int32_t CMemoryStream::Read(void *buffer, int32_t count)
{
    count = advance(count);
    if (count > 0)
        std::copy_n(m_memory + m_position - count, count, static_cast<char *>(buffer));
    return count;
}

int32_t CMemoryStream::Write(const void *buffer, int32_t count)
{
    count = advance(count);
    if (count > 0)
        std::copy_n(static_cast<const char *>(buffer), count, m_memory + m_position - count);
    return count;
}

int64_t CMemoryStream::GetSize()
{
    return m_memory ? m_length : -1;
}

int64_t CMemoryStream::SetSize(int64_t size)
{
    if (!m_memory || size < 0)
        return -1;
    m_length = static_cast<int32_t>(std::min<int64_t>(size, m_capacity));
    m_position = std::min(m_position, m_length);
    return m_length;
}

int64_t CMemoryStream::Tell()
{
    return m_memory ? m_position : -1;
}

int64_t CMemoryStream::Seek(int64_t position)
{
    if (!m_memory || position < 0)
        return -1;
    m_position = static_cast<int32_t>(std::min<int64_t>(position, m_length));
    return m_position;
}
