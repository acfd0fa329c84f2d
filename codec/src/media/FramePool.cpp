#include "FramePool.h"

namespace {

constexpr int kAlignment = 64;  // what the fastest scaling code asks for

}  // namespace

FramePool::~FramePool()
{
    av_buffer_pool_uninit(&m_pool);
}

FramePointer FramePool::frame(AVPixelFormat format, int width, int height)
{
    if (!m_pool || format != m_format || width != m_width || height != m_height) {
        av_buffer_pool_uninit(&m_pool);
        const int size = av_image_get_buffer_size(format, width, height, kAlignment);
        if (size <= 0)
            return nullptr;
        m_pool = av_buffer_pool_init(size_t(size) + kAlignment, nullptr);
        m_format = format;
        m_width = width;
        m_height = height;
    }
    FramePointer frame(av_frame_alloc());
    if (!frame || !m_pool)
        return nullptr;
    frame->buf[0] = av_buffer_pool_get(m_pool);
    if (!frame->buf[0])
        return nullptr;
    frame->format = format;
    frame->width = width;
    frame->height = height;
    auto data = reinterpret_cast<uintptr_t>(frame->buf[0]->data);
    data = (data + kAlignment - 1) / kAlignment * kAlignment;
    av_image_fill_arrays(frame->data, frame->linesize, reinterpret_cast<uint8_t *>(data), format,
                         width, height, kAlignment);
    return frame;
}
