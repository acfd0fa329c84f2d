#include "CWindowStream.h"

#include <algorithm>

CWindowStream::CWindowStream(IByteStream *stream, int64_t base, int64_t length)
    : m_stream(base < 0 ? nullptr : stream)
    , m_base(base)
    , m_length(length)
{
}

bool CWindowStream::canReach(int64_t offset) const
{
    return m_stream && offset >= 0 && offset <= std::numeric_limits<int64_t>::max() - m_base;
}

int32_t CWindowStream::Read(void *buffer, int32_t count)
{
    return m_stream ? m_stream->Read(buffer, count) : -1;
}

int32_t CWindowStream::Write(const void *buffer, int32_t count)
{
    return m_stream ? m_stream->Write(buffer, count) : -1;
}

int64_t CWindowStream::GetSize()
{
    return m_stream ? std::min(inWindow(m_stream->GetSize()), m_length) : -1;
}

int64_t CWindowStream::SetSize(int64_t size)
{
    return canReach(size) ? inWindow(m_stream->SetSize(m_base + size)) : -1;
}

int64_t CWindowStream::Tell()
{
    return m_stream ? inWindow(m_stream->Tell()) : -1;
}

int64_t CWindowStream::Seek(int64_t position)
{
    return canReach(position) ? inWindow(m_stream->Seek(m_base + position)) : -1;
}
