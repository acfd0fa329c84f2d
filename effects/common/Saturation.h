#pragma once

#include <cstdint>

// Arithmetic on numbers from outside, which neither wraps nor is undefined for any of them.

/// Two such values can be added or subtracted in 32 bits.
constexpr int kLargestInt = 1'000'000'000;
/// Several such times can be added in 64 bits.
constexpr std::uint64_t kLargestTime = 1'000'000'000'000'000'000;

/// Cut toward zero and limited to ±kLargestInt; 0 for what is not a number.
constexpr int truncInt(double value)
{
    if (value > -kLargestInt && value < kLargestInt)
        return int(value);
    return value > 0 ? kLargestInt : value < 0 ? -kLargestInt : 0;
}

/// Cut toward zero and limited to 0 to kLargestTime; 0 for what is not a number.
constexpr std::uint64_t truncTime(double value)
{
    if (value >= double(kLargestTime))
        return kLargestTime;
    return value > 0 ? std::uint64_t(value) : 0;
}

/// The difference, which stops at 0.
constexpr std::uint64_t timeMinus(std::uint64_t time, std::uint64_t less)
{
    return time > less ? time - less : 0;
}

/// The sum, which stops at the largest 64-bit number.
constexpr std::uint64_t timePlus(std::uint64_t time, std::uint64_t more)
{
    return more > UINT64_MAX - time ? UINT64_MAX : time + more;
}

/// The product, which stops at the largest 64-bit number.
constexpr std::uint64_t timeTimes(std::uint64_t time, std::uint64_t factor)
{
    return factor != 0 && time > UINT64_MAX / factor ? UINT64_MAX : time * factor;
}
