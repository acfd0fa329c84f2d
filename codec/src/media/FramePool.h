#pragma once

#include "Ffmpeg.h"

/// Frames of equal size whose memory is used again, which spares the system handing out fresh pages
/// for every picture. One thread at a time; frames may be freed anywhere and outlive the pool.
class FramePool
{
public:
    FramePool() = default;
    ~FramePool();
    FramePool(const FramePool &) = delete;
    FramePool &operator=(const FramePool &) = delete;

    /// Null without memory.
    FramePointer frame(AVPixelFormat format, int width, int height);

private:
    AVBufferPool *m_pool = nullptr;
    AVPixelFormat m_format = AV_PIX_FMT_NONE;
    int m_width = 0;
    int m_height = 0;
};
