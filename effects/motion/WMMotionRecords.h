#pragma once

#include <QtGlobal>

#include <cstddef>
#include <cstdint>
#include <string>

// Qt's word for an endless loop is the name of a field here.
#undef forever

/// The records that cross the exported interface of the motion engine. Their layout is part of it.
/// Times are microseconds.
namespace WM_MN {

/// One watermark on one frame. A copy has its own strings and shares the buffers; the record never
/// frees one.
struct WMMotionChangeParam
{
    /// In fractions of the frame.
    struct Rect
    {
        double left = 0;
        double top = 0;
        double width = 1;
        double height = 1;
    };

    // In fractions of the frame. The motions on a region of the mask take `left` and `top` for the
    // watermark's centre.
    double left = 0;
    double top = 0;
    double width = 0;
    double height = 0;
    std::int32_t alpha = 255;  // the caller limits it to 0 to 255
    std::int32_t angle = 0;    // degrees, clockwise
    std::uint64_t reserved1 = 0;
    std::uint32_t colourPercent[3] = {100, 100, 100};  // [1] is the saturation
    std::uint32_t reserved2 = 0;

    std::string filterName;            // a filter or a group of the filter plug-in; empty: none
    std::int32_t filterIntensity = 0;  // 0 to 10000
    std::uint8_t reserved3 = 0;

    // The caller's mask over the whole frame: 255 shows the watermark, 0 hides it.
    std::int32_t maskWidth = 0;
    std::int32_t maskHeight = 0;
    std::uint8_t *maskBuffer = nullptr;
    std::uint32_t reserved4 = 0;
    std::uint8_t maskWritten = 0;  // set by a frame's first writer; later ones blend
    std::int32_t maskStride = 0;

    // A second mask, made by a motioner. The caller frees it with `insideMaskRelease`.
    std::uint8_t *insideMaskBuffer = nullptr;
    std::int32_t insideMaskWidth = 0;
    std::int32_t insideMaskHeight = 0;
    std::int32_t insideMaskStride = 0;
    void (*insideMaskRelease)(void *buffer) = nullptr;
    Rect insideMaskRect;
    std::uint8_t reserved5 = 0;

    std::string text;             // UTF-8
    std::uint32_t textState = 0;  // 1: `text` is ASS text already; from 2: a code of its alignment
    std::uint32_t playResX = 384;
    std::uint32_t playResY = 288;
    // The opacity stands in the top byte.
    std::uint32_t primaryColour = 0;
    std::uint32_t secondaryColour = 0;
    std::uint32_t outlineColour = 0;
    std::uint32_t backColour = 0;
};

/// The time span of a watermark's media.
struct WMMediaParam
{
    std::uint64_t start = 0;
    std::uint64_t duration = 0;
    std::uint64_t reserved[2] = {};
};

/// The timing of one motioner.
struct WMMotionVariable
{
    std::uint8_t isTransition = 0;  // runs once, at an end of the media; else it loops inside it
    std::uint8_t isEnter = 1;
    std::uint64_t offset = 0;  // how far a transition reaches beyond the media
    std::uint8_t forever = 0;
    std::int32_t repeatCount = 1;
    std::uint64_t startOffset =
        0;                       // of the loops from the media's start, or with `fromEnd` its end
    std::uint64_t duration = 0;  // of one run
    double easing = 0;           // 0: even; 1: the square of the progress
    std::uint64_t interval = 0;  // pause after each run
    std::uint8_t fromEnd = 0;

    // The caller's grey image, from which the inside mask is made.
    std::uint32_t shapeWidth = 0;
    std::uint32_t shapeHeight = 0;
    const std::uint8_t *shapeBytes = nullptr;
    std::uint32_t shapeStride = 0;
};

/// Carries a watermark through the motioners of one frame.
struct WMMotionerParam
{
    WMMotionChangeParam source;  // as it was before the first of them
    WMMotionChangeParam result;
    WMMotionChangeParam *prevParam = nullptr;
    WMMotionChangeParam *nextParam = nullptr;  // exits keep their overlap with it opaque
    std::uint64_t elapsed = 0;                 // in the motioner's current run
    std::uint64_t mediaDuration = 0;
    std::uint64_t frameValue = 0;  // looping and region motions end this much before their run does
};

static_assert(offsetof(WMMotionChangeParam, alpha) == 32 &&
              offsetof(WMMotionChangeParam, colourPercent) == 48 &&
              offsetof(WMMotionChangeParam, filterName) == 64);
// What follows a string lies where the standard library's size of a string puts it.
static_assert(sizeof(std::string) != 24 ||
              (offsetof(WMMotionChangeParam, maskBuffer) == 104 &&
               offsetof(WMMotionChangeParam, maskStride) == 120 &&
               offsetof(WMMotionChangeParam, insideMaskRect) == 160 &&
               offsetof(WMMotionChangeParam, text) == 200 && sizeof(WMMotionChangeParam) == 256 &&
               sizeof(WMMotionerParam) == 552));
static_assert(sizeof(WMMediaParam) == 32);
static_assert(offsetof(WMMotionVariable, repeatCount) == 20 &&
              offsetof(WMMotionVariable, easing) == 40 &&
              offsetof(WMMotionVariable, shapeWidth) == 60 &&
              offsetof(WMMotionVariable, shapeStride) == 80 && sizeof(WMMotionVariable) == 88);

}  // namespace WM_MN
