#include "SubtitleBoxImage.h"

#include "orv_stream.h"

SubtitleBoxImage::SubtitleBoxImage(const SubtitleBoxImage &other)
    : m_stream(other.m_stream)
{
    if (m_stream)
        OrvStreamRetain(static_cast<OrvStream *>(m_stream));
}

void SubtitleBoxImage::adopt(void *stream)
{
    void *former = std::exchange(m_stream, stream);
    if (former)
        OrvStreamRelease(static_cast<OrvStream *>(former));
}

void SubtitleBoxImage::clear()
{
    adopt(nullptr);
}
