#include "PixelWalks.h"

namespace {

// The processor does not foresee scattered reads. The next rows mostly read a little further down.
constexpr size_t kPrefetchEvery = 8;
constexpr int kRowsAhead = 4;

void takeRow(const Plane &plane, int y, const Places &places)
{
    withPixelBytes(plane, [&](auto bytes) {
        uint8_t *to = plane.dstRow(y);
        const uint8_t *source = plane.src;
        const ptrdiff_t step = plane.srcStep;
        const int *columns = places.x.data();
        const int *rows = places.y.data();
        const size_t width = plane.width;
        const int lastRow = plane.height - 1;
        const auto take = [=](size_t x) {
            std::memcpy(to + x * bytes, source + rows[x] * step + columns[x] * bytes, bytes);
        };
        size_t x = 0;
        for (; x + kPrefetchEvery <= width; x += kPrefetchEvery) {
            __builtin_prefetch(source + std::min(rows[x] + kRowsAhead, lastRow) * step +
                               columns[x] * bytes);
            for (size_t i = 0; i < kPrefetchEvery; ++i)
                take(x + i);
        }
        for (; x < width; ++x)
            take(x);
    });
}

}  // namespace

void pickColumns(uint8_t *row, const Plane &plane, int sourceY, const std::vector<int> &columns)
{
    withPixelBytes(plane, [&](auto bytes) {
        uint8_t *to = row;
        const uint8_t *from = plane.srcRow(sourceY);
        const int *column = columns.data();
        const size_t count = columns.size();
#pragma GCC unroll 8
        for (size_t x = 0; x < count; ++x)
            std::memcpy(to + x * bytes, from + column[x] * bytes, bytes);
    });
}

void Places::halve(const Places &luma)
{
    for (size_t i = 0; i < x.size(); ++i) {
        x[i] = luma.x[2 * i] / 2;
        y[i] = luma.y[2 * i] / 2;
    }
}

void mapPixels(const Band &band, const RowMap &map)
{
    const Plane &pixels = band.pixels();
    Places places(pixels.width);
    Places chromaPlaces(band.chroma()[0].width);
    band.copyAlphaPlane();
    for (int y = pixels.firstRow; y < pixels.endRow; ++y) {
        const bool hasChroma = band.isPlanar() && y % 2 == 0;
        map(y, places, hasChroma ? &chromaPlaces : nullptr);
        takeRow(pixels, y, places);
        if (hasChroma) {
            for (const Plane &chroma : band.chroma())
                takeRow(chroma, y / 2, chromaPlaces);
        }
    }
}
