#pragma once

#include "Ffmpeg.h"

#include <algorithm>

/// One picture of a medium. The frame may be shared with a decoder: never write into it.
struct Picture
{
    std::shared_ptr<const AVFrame> frame;
    int64_t time = 0;
    int64_t duration = 0;  // by the medium; what counts is the time of the next one

    /// Time of the first picture that a late player left out between the one before and this one.
    int64_t leftOut = INT64_MAX;

    explicit operator bool() const { return frame != nullptr; }

    /// 0 while it shows.
    int64_t distanceTo(int64_t other) const
    {
        return std::max({time - other, other - (time + duration - 1), int64_t(0)});
    }
};

/// What came of one piece of reading work.
enum class ReadStep {
    Working,  // go on
    Ready,    // there is something
    Full,     // too many packets of another stream wait; take those first
    End
};
