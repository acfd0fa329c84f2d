#include "FilterEffect.h"

#include "Band.h"

namespace {

/// `weight` is in 1024ths.
constexpr GrayTable grayTable(int weight)
{
    GrayTable table{};
    for (int value = 0; value < int(table.size()); ++value)
        table[value] = (value * weight) >> 10;
    return table;
}

}  // namespace

constexpr GrayTable g_table_r = grayTable(306);
constexpr GrayTable g_table_g = grayTable(601);
constexpr GrayTable g_table_b = grayTable(117);

void CopyFrameData(AVFrame *dst, AVFrame *src, int firstRow, int rowCount)
{
    const auto band = Band::of(dst, src, firstRow, rowCount);
    if (!band)
        return;
    band->pixels().copyRows();
    for (const Plane &chroma : band->chroma())
        chroma.copyRows();
    band->copyAlphaPlane();
}

void RGB2Gray(uint8_t *gray, const uint8_t *src, int width, int rows, int srcPad, int bytesPerPixel,
              int order)
{
    if (order != BlueFirst && order != RedFirst)
        return;
    const GrayTable &first = order == RedFirst ? g_table_r : g_table_b;
    const GrayTable &third = order == RedFirst ? g_table_b : g_table_r;
    for (int row = 0; row < rows; ++row) {
        const uint8_t *pixel = src + row * (ptrdiff_t(width) * bytesPerPixel + srcPad);
        for (int x = 0; x < width; ++x, pixel += bytesPerPixel)
            *gray++ = uint8_t(first[pixel[0]] + g_table_g[pixel[1]] + third[pixel[2]]);
    }
}
