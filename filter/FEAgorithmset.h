#pragma once

#include <cstdint>

/// Helpers for points, bytes and numbers.
namespace FEAgorithmSet {

struct POINTF
{
    float x;
    float y;
};

/// Moves a point within `radius` of `center` along the line to it, by a wave that fades outward.
[[gnu::visibility("default")]] void RipplePos(POINTF &out, POINTF in, POINTF center, float radius,
                                              float wavelength, float amplitude, float phase);

/// Copies every `step`th byte, `width` of them in a row; the pads lie between the rows.
void CopyAlphaData(uint8_t *dst, const uint8_t *src, int width, int rows, int dstPad, int srcPad,
                   int step);

}  // namespace FEAgorithmSet

constexpr double kPi = 3.14159265358979323846;

/// `value` within `low` and `high`; NaN gives `low`.
inline double limited(double value, double low, double high)
{
    value = high < value ? high : value;
    return value > low ? value : low;
}

/// Truncates whatever a caller's block may hold: the result is within 10^9 of 0, and 0 for NaN.
inline int truncInt(double value)
{
    return value == value ? int(limited(value, -1e9, 1e9)) : 0;
}

/// The pixel at `position` in a row or column of `size` pixels, or the nearest one that exists.
inline int pixelAt(double position, int size)
{
    return int(limited(position, 0, size - 1));
}

/// The same for a whole position.
inline int nearestPixel(int64_t position, int size)
{
    if (__builtin_expect(uint64_t(position) < uint64_t(size), true))
        return int(position);
    return position < 0 ? 0 : size - 1;
}
