#include "FilterEffect.h"

#include "FEAgorithmset.h"
#include "PixelWalks.h"

#include <cmath>

namespace {

/// The shift between -`size` and `size` that shows the same: picture and mirror image repeat.
int reducedShift(int64_t shift, int64_t size)
{
    shift %= 2 * size;
    return int(shift > size ? shift - 2 * size : shift < -size ? shift + 2 * size : shift);
}

template <size_t Bytes>
void reversePixels(uint8_t *__restrict to, const uint8_t *__restrict from, size_t count)
{
    size_t x = 0;
    if constexpr (Bytes == 1) {
        // The compiler has no vector instruction to reverse bytes with.
        for (uint64_t word; x + sizeof word <= count; x += sizeof word) {
            std::memcpy(&word, from + count - x - sizeof word, sizeof word);
            word = __builtin_bswap64(word);
            std::memcpy(to + x, &word, sizeof word);
        }
    }
    for (; x < count; ++x)
        std::memcpy(to + x * Bytes, from + (count - 1 - x) * Bytes, Bytes);
}

void shiftColumns(const Plane &plane, int shift)
{
    const size_t mirrored = std::abs(shift);
    const size_t straight = plane.width - mirrored;
    withPixelBytes(plane, [&](auto bytes) {
        for (int y = plane.firstRow; y < plane.endRow; ++y) {
            uint8_t *to = plane.dstRow(y);
            const uint8_t *from = plane.srcRow(y);
            if (shift >= 0) {
                reversePixels<bytes>(to, from, mirrored);
                std::memcpy(to + mirrored * bytes, from, straight * bytes);
            } else {
                std::memcpy(to, from + mirrored * bytes, straight * bytes);
                reversePixels<bytes>(to + straight * bytes, from + straight * bytes, mirrored);
            }
        }
    });
}

void shiftRows(const Plane &plane, int shift)
{
    const int64_t height = plane.height;
    for (int y = plane.firstRow; y < plane.endRow; ++y) {
        const int64_t row = int64_t(y) - shift;
        plane.copyRow(y, int(row < 0 ? -1 - row : row < height ? row : 2 * height - 1 - row));
    }
}

/// Shifts all planes along their `side` by `offset` times its length.
void mirrorMove(const std::optional<Band> &band, double offset, int Plane::*side,
                void (*shiftPlane)(const Plane &, int))
{
    if (!band || !band->hasEqualHeights())
        return;
    const int size = band->pixels().*side;
    const int64_t shift = truncInt(size * offset + 0.5);
    const int lumaShift = reducedShift(shift, size);
    band->copyAlphaPlane();
    shiftPlane(band->pixels(), lumaShift);
    if (!band->isPlanar())
        return;
    // Chroma drops the rounds that luma dropped. At an odd size its own rounds are half a pixel
    // longer, so it would drift away with each.
    const int64_t chromaShift = shift / 2 - (shift - lumaShift) / 2;
    for (const Plane &chroma : band->chroma())
        shiftPlane(chroma, reducedShift(chromaShift, chroma.*side));
}

/// The small copy of a plane.
struct Tile
{
    double scale;
    int width;
    int height;
    int left;            // of the copy in the middle
    int firstSourceRow;  // what the plane's top row shows
};

/// Which of a tile's `size` columns or rows lies at `position`, when one tile begins at `start`.
int placeInTile(int position, int start, int size)
{
    return int(((int64_t(position) - start) % size + size) % size);
}

int evenTileSize(int size, double scale)
{
    return truncInt(size * scale + 0.5) & ~1;
}

int centredStart(int size, int tileSize)
{
    return truncInt((size - tileSize) * 0.5 + 0.5);
}

/// The source rows for the plane's rows, until they repeat. The walk always begins at the top:
/// its rounding depends on the start, and bands must fit together.
std::vector<int> tileRows(const Plane &plane, const Tile &tile)
{
    std::vector<int> rows(std::min(tile.height, plane.height));
    int64_t start = tile.firstSourceRow;
    double walked = 0;
    for (int &row : rows) {
        row = nearestPixel(start + truncInt(walked + 0.5), plane.height);
        walked += 1 / tile.scale;
        if (start + truncInt(walked + 0.5) >= plane.height) {
            start = 0;
            walked = 0;
        }
    }
    return rows;
}

void tilePlane(const Plane &plane, const Tile &tile)
{
    const std::vector<int> rows = tileRows(plane, tile);
    std::vector<int> columns(std::min(tile.width, plane.width));
    for (int x = 0; x < int(columns.size()); ++x)
        columns[x] = pixelAt(placeInTile(x, tile.left, tile.width) / tile.scale + 0.5, plane.width);

    const size_t rowBytes = plane.rowBytes();
    const size_t tileBytes = columns.size() * plane.pixelBytes;
    for (int y = plane.firstRow; y < plane.endRow; ++y) {
        uint8_t *row = plane.dstRow(y);
        if (y - tile.height >= plane.firstRow) {
            std::memcpy(row, plane.dstRow(y - tile.height), rowBytes);
            continue;
        }
        pickColumns(row, plane, rows[y % tile.height], columns);
        for (size_t at = tileBytes; at < rowBytes; at += tileBytes)
            std::memcpy(row + at, row, std::min(tileBytes, rowBytes - at));
    }
}

}  // namespace

void MirrorMoveX(AVFrame *dst, AVFrame *src, MirrorMoveXParams *params, int firstRow, int rowCount)
{
    if (!params)
        return CopyFrameData(dst, src, firstRow, rowCount);
    mirrorMove(Band::of(dst, src, firstRow, rowCount), params->offset, &Plane::width, shiftColumns);
}

void MirrorMoveY(AVFrame *dst, AVFrame *src, MirrorMoveYParams *params, int firstRow, int rowCount)
{
    if (!params)
        return CopyFrameData(dst, src, firstRow, rowCount);
    mirrorMove(Band::of(dst, src, firstRow, rowCount), params->offset, &Plane::height, shiftRows);
}

void TileScale(AVFrame *dst, AVFrame *src, TileScaleParams *params, int firstRow, int rowCount)
{
    const double scale = params ? notNegative(params->scale) : 1;
    if (std::abs(scale - 1) < kWeakest)
        return CopyFrameData(dst, src, firstRow, rowCount);
    const auto band = Band::of(dst, src, firstRow, rowCount);
    if (!band)
        return;
    const Plane &pixels = band->pixels();
    const int width = evenTileSize(pixels.width, scale);
    const int height = evenTileSize(pixels.height, scale);
    if (width < 1 || height < 1)
        return;
    const int left = centredStart(pixels.width, width);
    const int top = centredStart(pixels.height, height);
    const int firstSourceRow = truncInt(placeInTile(0, top, height) / scale + 0.5);

    band->copyAlphaPlane();
    tilePlane(pixels, {scale, width, height, left, firstSourceRow});
    for (const Plane &chroma : band->chroma())
        tilePlane(chroma, {scale, width / 2, height / 2, (left + 1) / 2, firstSourceRow / 2});
}
