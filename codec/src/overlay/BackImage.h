#pragma once

#include "OrvStream.h"

#include <mutex>
#include <vector>

/// Straight colours 0xAARRGGBB from the top left.
struct ImagePixels
{
    int width = 0;
    int height = 0;
    std::vector<uint32_t> argb;
    bool isPlain = false;  // one colour all over, as most boxes behind texts are
};

/// The image behind a text. It is read when it is first drawn, and only once.
class BackImage
{
public:
    explicit BackImage(OrvStream *source)
        : m_source(source)
    {
    }

    explicit BackImage(ImagePixels pixels);

    /// Null for one that was made from pixels.
    OrvStream *source() const { return m_source.get(); }

    /// Empty when the stream holds no image. Any thread.
    const ImagePixels &pixels() const;

private:
    const StreamReference m_source;
    mutable std::once_flag m_readOnce;
    mutable ImagePixels m_pixels;
};
