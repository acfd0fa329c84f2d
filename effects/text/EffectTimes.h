#pragma once

#include <array>
#include <cstdint>

/// Start and end in milliseconds, as a tag takes them.
using TimeSpan = std::array<std::uint64_t, 2>;

/// When an animated line comes and goes, in milliseconds from the subtitle's start.
struct EffectTimes
{
    std::uint64_t start = 0;
    std::uint64_t enterLength = 0;
    std::uint64_t exitStart = 0;
    std::uint64_t exitLength = 0;
    std::uint64_t end = 0;

    std::uint64_t enterEnd() const { return start + enterLength; }
    TimeSpan entrance() const { return {start, enterEnd()}; }
    TimeSpan exit() const { return {exitStart, end}; }
    TimeSpan whole() const { return {start, end}; }
};
