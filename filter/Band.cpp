#include "Band.h"

#include <algorithm>
#include <cstring>

namespace {

struct Format
{
    PixelFormat number;
    Band::Layout layout;
    int pixelBytes;
};

constexpr Format kFormats[] = {
    {PixelYuv420, Band::kPlanar, 1}, {PixelYuva420, Band::kPlanar, 1},
    {PixelRgb24, Band::kRgb24, 3},   {PixelBgr24, Band::kBgr24, 3},
    {PixelRgba, Band::kPacked32, 4}, {PixelBgra, Band::kPacked32, 4},
    {PixelRgb0, Band::kPacked32, 4}, {PixelBgr0, Band::kPacked32, 4},
};

const Format *findFormat(int number, int layouts)
{
    for (const Format &format : kFormats) {
        if (format.number == number && (format.layout & layouts))
            return &format;
    }
    return nullptr;
}

FrameHead headOf(const AVFrame *frame)
{
    FrameHead head;
    std::memcpy(&head, frame, sizeof head);
    return head;
}

/// Points `plane`, which has its size, at the frames' plane `index`.
bool attach(Plane &plane, const FrameHead &dst, const FrameHead &src, int index)
{
    plane.dst = dst.data[index];
    plane.src = src.data[index];
    plane.dstStep = dst.linesize[index];
    plane.srcStep = src.linesize[index];
    return plane.isUsable();
}

int halfUp(int value)
{
    return value - value / 2;
}

Plane chromaOf(const Plane &luma)
{
    Plane chroma;
    chroma.width = halfUp(luma.width);
    chroma.height = halfUp(luma.height);
    chroma.firstRow = halfUp(luma.firstRow);
    chroma.endRow = std::min(chroma.firstRow + halfUp(luma.endRow - luma.firstRow), chroma.height);
    return chroma;
}

}  // namespace

std::optional<Band> Band::of(const AVFrame *dst, const AVFrame *src, int firstRow, int rowCount,
                             int layouts)
{
    if (!dst || !src)
        return std::nullopt;
    const FrameHead to = headOf(dst);
    const FrameHead from = headOf(src);
    const Format *format = findFormat(from.format, layouts);
    if (!format || from.width < 1 || from.height < 1)
        return std::nullopt;
    if (to.format != from.format || to.width != from.width || to.height < from.height)
        return std::nullopt;

    Band band;
    band.m_format = format->number;
    band.m_equalHeights = to.height == from.height;
    Plane &pixels = band.m_pixels;
    pixels.width = from.width;
    pixels.height = from.height;
    pixels.pixelBytes = format->pixelBytes;
    pixels.firstRow = std::max(firstRow, 0);
    pixels.endRow = int(std::clamp<int64_t>(int64_t(firstRow) + rowCount, 0, from.height));
    if (pixels.firstRow >= pixels.endRow || !attach(pixels, to, from, 0))
        return std::nullopt;

    if (band.isPlanar()) {
        band.m_chroma.fill(chromaOf(pixels));
        if (!attach(band.m_chroma[0], to, from, 1) || !attach(band.m_chroma[1], to, from, 2))
            return std::nullopt;
    }
    if (band.m_format == PixelYuva420) {
        band.m_alpha = pixels;
        if (!attach(band.m_alpha, to, from, 3))
            return std::nullopt;
    }
    return band;
}
