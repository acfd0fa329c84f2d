#pragma once

#include <cstddef>
#include <cstdint>

/// The plug-in's format numbers. They are those of FFmpeg 2; later releases number the packed
/// 32-bit formats differently.
enum PixelFormat {
    PixelYuv420 = 0,
    PixelRgb24 = 2,
    PixelBgr24 = 3,
    PixelRgba = 28,
    PixelBgra = 30,
    PixelYuva420 = 35,
    PixelRgb0 = 296,
    PixelBgr0 = 298
};

/// How an `AVFrame` begins. Reading it through this record spares the plug-in a link to FFmpeg.
struct FrameHead
{
    uint8_t *data[8];
    int32_t linesize[8];
    uint8_t **extendedData;
    int32_t width;
    int32_t height;
    int32_t sampleCount;
    int32_t format;
};

static_assert(offsetof(FrameHead, linesize) == 64 && offsetof(FrameHead, width) == 104 &&
              offsetof(FrameHead, format) == 116);
