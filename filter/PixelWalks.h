#pragma once

// The ways in which filters walk a band. They work a row at a time, in loops that the compiler can
// vectorise. A store of a byte may change anything that is reached through a pointer, so functions
// that are called for each pixel are passed, and capture, by value.

#include "Band.h"

#include <algorithm>
#include <cstring>
#include <functional>
#include <type_traits>
#include <vector>

/// Calls `work` with the plane's bytes per pixel as a constant.
template <class Work>
void withPixelBytes(const Plane &plane, Work work)
{
    if (plane.pixelBytes == 4)
        work(std::integral_constant<size_t, 4>());
    else if (plane.pixelBytes == 3)
        work(std::integral_constant<size_t, 3>());
    else
        work(std::integral_constant<size_t, 1>());
}

/// Fills `row` with the pixels in the `columns` of the plane's source row `sourceY`.
void pickColumns(uint8_t *row, const Plane &plane, int sourceY, const std::vector<int> &columns);

// Moving pixels

/// Where in the source plane each pixel of a row is taken from.
struct Places
{
    explicit Places(int width)
        : x(width)
        , y(width)
    {
    }

    /// Makes these the chroma places that lie under the even `luma` places.
    void halve(const Places &luma);

    std::vector<int> x;
    std::vector<int> y;
};

/// Names the places for row `y`, all within their plane. `chroma` is given for the even rows of a
/// planar frame.
using RowMap = std::function<void(int y, Places &pixels, Places *chroma)>;

/// Takes every pixel of the band, with all its bytes, from the place that `map` names.
void mapPixels(const Band &band, const RowMap &map);

// Changing pixels where they are

/// The first three bytes of a packed pixel, in memory order.
using Colour = std::array<uint8_t, 3>;

/// Row `y` of a packed plane: pixel x becomes `tone(x, colour)` and keeps its fourth byte.
template <class Tone>
void toneColours(const Plane &plane, int y, Tone tone)
{
    static_assert(__BYTE_ORDER__ == __ORDER_LITTLE_ENDIAN__);
    uint8_t *__restrict to = plane.dstRow(y);
    const uint8_t *__restrict from = plane.srcRow(y);
    const size_t width = plane.width;
    if (plane.pixelBytes == 3) {
        for (size_t x = 0; x < width; ++x) {
            const Colour toned = tone(x, Colour{from[3 * x], from[3 * x + 1], from[3 * x + 2]});
            std::copy(toned.begin(), toned.end(), to + 3 * x);
        }
        return;
    }
    for (size_t x = 0; x < width; ++x) {
        uint32_t word;
        std::memcpy(&word, from + 4 * x, 4);
        const Colour toned =
            tone(x, Colour{uint8_t(word), uint8_t(word >> 8), uint8_t(word >> 16)});
        word = (word & 0xFF000000) | toned[2] << 16 | toned[1] << 8 | toned[0];
        std::memcpy(to + 4 * x, &word, 4);
    }
}

/// Row `y` of any plane: each sample, or each colour byte, of pixel x becomes `tone(x, value)`.
template <class Tone>
void tonePixels(const Plane &plane, int y, Tone tone)
{
    if (plane.pixelBytes > 1) {
        toneColours(plane, y, [tone](size_t x, Colour colour) {
            return Colour{tone(x, colour[0]), tone(x, colour[1]), tone(x, colour[2])};
        });
        return;
    }
    uint8_t *__restrict to = plane.dstRow(y);
    const uint8_t *__restrict from = plane.srcRow(y);
    for (size_t x = 0, width = plane.width; x < width; ++x)
        to[x] = tone(x, from[x]);
}

// Weighing neighbours

/// One byte of a pixel and of the eight around it.
struct Neighbours
{
    uint8_t aboveLeft, above, aboveRight;
    uint8_t left, centre, right;
    uint8_t belowLeft, below, belowRight;
};

/// Row `y` for `kernel3x3`, all bytes of it.
template <class Kernel>
void weighNeighbours(const Plane &plane, int y, int topRow, Kernel kernel)
{
    const size_t step = plane.pixelBytes;
    const size_t bytes = plane.rowBytes();
    uint8_t *to = plane.dstRow(y);
    const uint8_t *above = plane.srcRow(std::max(y - 1, topRow));
    const uint8_t *row = plane.srcRow(y);
    const uint8_t *below = plane.srcRow(std::min(y + 1, plane.height - 1));
    const auto weigh = [=](size_t left, size_t at, size_t right) {
        return kernel(Neighbours{above[left], above[at], above[right], row[left], row[at],
                                 row[right], below[left], below[at], below[right]});
    };
    for (size_t at = 0; at < step; ++at)
        to[at] = weigh(at, at, at + step < bytes ? at + step : at);
#pragma GCC ivdep
    for (size_t at = step; at < bytes - step; ++at)
        to[at] = weigh(at - step, at, at + step);
    for (size_t at = std::max(step, bytes - step); at < bytes; ++at)
        to[at] = weigh(at - step, at, at);
}

/// Each sample or colour byte of the band becomes `kernel(neighbours)`. For a neighbour beside the
/// plane, below it or above row `topRow`, the pixel's own column or row stands in.
template <class Kernel>
void kernel3x3(const Plane &plane, int topRow, Kernel kernel)
{
    for (int y = plane.firstRow; y < plane.endRow; ++y) {
        weighNeighbours(plane, y, topRow, kernel);
        plane.restoreFourthBytes(y);
    }
}
