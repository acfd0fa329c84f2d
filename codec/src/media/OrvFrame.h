#pragma once

#include "Ffmpeg.h"
#include "orv_types.h"

#include <vector>

/// A picture or a run of interleaved sound samples. The data belong to someone else, or to `owned`.
struct OrvFrame
{
    int64_t time = 0;
    int64_t duration = 0;

    int pixelFormat = OrvPixelYuv420;
    int colorMatrix = 0;  // 0: by the height
    int width = 0;
    int height = 0;
    uint8_t *planes[4] = {};
    int lineSizes[4] = {};

    int sampleRate = 0;
    int channels = 0;
    int sampleFormat = OrvSampleFloat;
    int sampleCount = 0;  // of each channel
    const void *samples = nullptr;

    std::vector<uint8_t> owned;

    OrvFrame() = default;
    OrvFrame(const OrvFrame &) = delete;
    OrvFrame &operator=(const OrvFrame &) = delete;

    /// Looks at a picture for the frame callback.
    OrvFrame(const AVFrame &picture, int64_t time, int64_t duration);

    size_t sampleBytes() const;
};
