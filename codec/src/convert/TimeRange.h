#pragma once

#include "Ffmpeg.h"

#include <algorithm>

constexpr int64_t kSecond = 1000000;
constexpr AVRational kMicroseconds = {1, kSecond};

/// Later than any medium ends (two years), and far from overflowing at any speed or sample rate.
constexpr int64_t kEndless = int64_t(1) << 46;

/// A stretch of an input in microseconds; the end does not belong to it.
struct TimeRange
{
    int64_t start = 0;
    int64_t end = kEndless;

    /// As callers give it: a duration of 0 leaves the end open.
    static TimeRange of(int64_t start, int64_t duration)
    {
        start = std::clamp<int64_t>(start, 0, kEndless);
        if (duration == 0)
            return {start, kEndless};
        return {start, start + std::clamp<int64_t>(duration, 0, kEndless - start)};
    }

    /// How much of it an input of this duration holds; 0 when neither knows its end.
    int64_t lengthIn(int64_t duration) const
    {
        const int64_t last = duration > 0 ? std::min(end, duration) : end;
        return last < kEndless ? std::max<int64_t>(last - start, 0) : 0;
    }
};
