#pragma once

#include "EffectTimes.h"
#include "Saturation.h"

/// A stretch of time, shared out among the characters of a line.
struct TimeShare
{
    std::uint64_t start = 0;   // of the first character
    std::uint64_t length = 0;  // of each character's turn
    std::uint64_t step = 0;    // from one character to the next

    /// With `offset` 0 all characters move together, with 1 each waits for the one before it. The
    /// last ends with the whole.
    static TimeShare standard(std::uint64_t start, std::uint64_t whole, std::size_t count,
                              double offset)
    {
        const std::uint64_t least = whole / count;
        const std::uint64_t length = truncTime(least + (whole - least) * (1 - offset));
        return {start, length, count >= 2 ? timeMinus(whole, length) / (count - 1) : 0};
    }

    /// Here the last character ends one step before the whole.
    static TimeShare loose(std::uint64_t start, std::uint64_t whole, std::size_t count,
                           double offset)
    {
        const std::uint64_t length = truncTime(whole * (1 - offset));
        return {start, length, count >= 2 ? timeMinus(whole, length) / count : 0};
    }

    std::uint64_t startOf(std::size_t index) const { return start + index * step; }
    TimeSpan spanOf(std::size_t index) const { return {startOf(index), startOf(index) + length}; }
};
