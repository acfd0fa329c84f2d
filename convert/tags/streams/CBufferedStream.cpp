#include "CBufferedStream.h"

#include <algorithm>

int32_t CBufferedStream::handOut(char *target, int32_t count)
{
    count = std::min(count, m_unread);
    std::copy_n(m_buffer.data() + m_filled - m_unread, count, target);
    m_unread -= count;
    return count;
}

int32_t CBufferedStream::Read(void *buffer, int32_t count)
{
    if (!m_stream || count < 0)
        return -1;
    char *target = static_cast<char *>(buffer);
    const int32_t done = handOut(target, count);
    const int32_t missing = count - done;
    if (missing == 0)
        return done;
    if (missing >= kBufferSize) {
        m_filled = 0;
        return done + std::max(m_stream->Read(target + done, missing), 0);
    }
    m_filled = m_unread = std::max(m_stream->Read(m_buffer.data(), kBufferSize), 0);
    return done + handOut(target + done, missing);
}

int64_t CBufferedStream::GetSize()
{
    return m_stream ? m_stream->GetSize() : -1;
}

int64_t CBufferedStream::SetSize(int64_t size)
{
    m_filled = m_unread = 0;
    return m_stream ? m_stream->SetSize(size) : -1;
}

int64_t CBufferedStream::Tell()
{
    return m_stream ? m_stream->Tell() - m_unread : -1;
}

int64_t CBufferedStream::Seek(int64_t position)
{
    if (!m_stream || position < 0)
        return -1;
    const int64_t back = m_stream->Tell() - position;
    if (back >= 0 && back <= m_filled) {
        m_unread = static_cast<int32_t>(back);
        return position;
    }
    m_filled = m_unread = 0;
    return m_stream->Seek(position);
}
