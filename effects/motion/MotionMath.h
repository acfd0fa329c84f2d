#pragma once

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <optional>

/// Results are cut to whole pixels and levels, so the pictures depend on exactly this decimal.
constexpr double kMotionPi = 3.141592654;

constexpr double radiansOf(double degrees)
{
    return degrees * kMotionPi / 180;
}

constexpr double degreesOf(double radians)
{
    return radians * 180 / kMotionPi;
}

/// Values that differ by less count as equal.
constexpr double kMotionTolerance = 0.0001;

// Three ways to bring a progress into 0 to 1.

/// Nothing but the limits.
inline double limited(double progress)
{
    return std::clamp(progress, 0.0, 1.0);
}

/// What is nearly 1 becomes 1.
inline double clamped(double progress)
{
    return std::abs(progress - 1) < kMotionTolerance ? 1 : limited(progress);
}

/// What is nearly 0 or nearly 1 becomes that.
inline double snapped(double progress)
{
    return progress < kMotionTolerance ? 0 : clamped(progress);
}

/// From 0 to 1, slow at both ends. The factor is 1 / (2 atan 2).
inline double sCurve(double progress)
{
    return std::atan(4 * (progress - 0.5)) * 0.45161051262942514 + 0.5;
}

/// One of several steps that follow each other, and the progress inside it.
struct MotionPhase
{
    int index;
    double progress;
};

/// The phase that `progress` falls into when their lengths are as the `weights`. Rounding can leave
/// a progress of 1 beyond the last one.
inline std::optional<MotionPhase> phaseOf(double progress, std::initializer_list<int> weights)
{
    double sum = 0;
    for (const int weight : weights)
        sum += weight;
    int index = 0;
    for (const int weight : weights) {
        const double length = weight / sum;
        progress -= length;
        if (progress <= 0)
            return MotionPhase{index, (progress + length) / length};
        ++index;
    }
    return std::nullopt;
}
