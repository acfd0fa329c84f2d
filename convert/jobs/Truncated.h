#pragma once

#include <cmath>
#include <limits>

/// Towards zero. What lies beyond the type gives its nearest value, and what is no number 0: a
/// plain cast of either is undefined.
template <class Integer>
Integer truncated(double value)
{
    using Limits = std::numeric_limits<Integer>;
    if (std::isnan(value))
        return 0;
    if (value <= double(Limits::min()))
        return Limits::min();
    return value >= double(Limits::max()) ? Limits::max() : Integer(value);
}
