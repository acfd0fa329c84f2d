#include "FEAgorithmset.h"

#include <cmath>
#include <cstddef>

namespace FEAgorithmSet {

void RipplePos(POINTF &out, POINTF in, POINTF center, float radius, float wavelength,
               float amplitude, float phase)
{
    const float dx = in.x - center.x;
    const float dy = in.y - center.y;
    const float squared = dx * dx + dy * dy;
    if (squared > radius * radius || squared == 0) {
        out = in;
        return;
    }
    const float distance = std::sqrt(squared);
    const double wave = std::sin(2 * distance * kPi / wavelength - phase) * amplitude;
    float factor = float((radius - distance) / radius * wave);
    if (std::abs(distance - 1) > 0.00001)
        factor *= wavelength / distance;
    out = {in.x + dx * factor, in.y + dy * factor};
}

void CopyAlphaData(uint8_t *dst, const uint8_t *src, int width, int rows, int dstPad, int srcPad,
                   int step)
{
    const ptrdiff_t rowBytes = ptrdiff_t(width) * step;
    for (int row = 0; row < rows; ++row) {
        uint8_t *to = dst + row * (rowBytes + dstPad);
        const uint8_t *from = src + row * (rowBytes + srcPad);
#pragma GCC unroll 8
        for (ptrdiff_t x = 0; x < width; ++x)
            to[x * step] = from[x * step];
    }
}

}  // namespace FEAgorithmSet
