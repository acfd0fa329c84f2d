#include "CWatermarkMotioner.h"

#include "MotionMath.h"
#include "Saturation.h"

#include <cmath>
#include <cstdlib>

namespace {

/// The centred part of the shape image that has the frame's proportions.
struct ShapeCrop
{
    const std::uint8_t *bytes;
    int width;
    int height;
    int stride;
};

std::optional<ShapeCrop> cropOf(const WM_MN::WMMotionVariable &shape, std::int64_t frameWidth,
                                std::int64_t frameHeight)
{
    const int width = int(shape.shapeWidth);
    const int height = int(shape.shapeHeight);
    const int stride = int(shape.shapeStride);
    if (!shape.shapeBytes || width < 1 || height < 1 || stride < width || frameWidth < 1 ||
        frameHeight < 1)
        return std::nullopt;
    ShapeCrop crop{shape.shapeBytes, width, height, stride};
    if (width * frameHeight > height * frameWidth)
        crop.width = int(height * frameWidth / frameHeight);
    else
        crop.height = int(width * frameHeight / frameWidth);
    crop.bytes += std::ptrdiff_t(height - crop.height) / 2 * stride + (width - crop.width) / 2;
    return crop;
}

/// The levels for the greys of the shape: the darker, the earlier one rises or falls.
struct Dissolve
{
    int lead;  // -255 to 255 for a progress of 0 to 1
    bool isSoft;
    bool falls;

    void paint(const std::uint8_t *greys, int count, std::uint8_t *row) const
    {
        const Dissolve d = *this;  // no byte of the row can alias a copy
        for (int x = 0; x < count; ++x) {
            auto level = std::int16_t(255 - greys[x] + d.lead);
            level = std::min<std::int16_t>(std::max<std::int16_t>(level, 0), 255);
            if (d.isSoft)
                level = std::int16_t(std::sqrt(level * 255.0f));
            row[x] = std::uint8_t(d.falls ? 255 - level : level);
        }
    }
};

void fillInsideMask(std::uint8_t *mask, const ShapeCrop &crop, const Dissolve &dissolve,
                    const Overlap &opaque, int frameWidth)
{
    const double scale = double(frameWidth) / crop.width;
    const auto columnOf = [&crop, scale](int frameX) {
        return firstColumn(0, crop.width, [=](int x) { return truncInt(x * scale) >= frameX; });
    };
    for (int y = 0; y < crop.height; ++y) {
        const std::uint8_t *greys = crop.bytes + std::ptrdiff_t(y) * crop.stride;
        std::uint8_t *row = mask + std::ptrdiff_t(y) * crop.stride;
        dissolve.paint(greys, crop.width, row);
        opaque.forEachRun(truncInt(y * scale), 0, frameWidth, [&](int from, int to) {
            std::fill(row + columnOf(from), row + columnOf(to), kMaskShown);
        });
    }
}

}  // namespace

void FreeInsideMask(void *buffer)
{
    std::free(buffer);
}

bool CWatermarkMotioner::addInsideMask(PatternLook look, const Overlap &opaque)
{
    auto &s = state();
    const std::optional<ShapeCrop> crop = cropOf(m_variable, s.maskWidth, s.maskHeight);
    if (!hasMask() || !crop)
        return false;
    // A crop without rows has a buffer too, so that null only ever means failure.
    const std::size_t size = std::max<std::size_t>(std::size_t(crop->height) * crop->stride, 1);
    auto *buffer = static_cast<std::uint8_t *>(std::malloc(size));
    if (!buffer)
        return false;
    const bool isSoft = look == PatternLook::SoftRising || look == PatternLook::SoftFalling;
    const bool falls = look == PatternLook::Falling || look == PatternLook::SoftFalling;
    const int lead = truncInt(limited(eased()) * 510 - 255);
    fillInsideMask(buffer, *crop, {lead, isSoft, falls}, opaque, s.maskWidth);
    s.insideMaskBuffer = buffer;
    s.insideMaskWidth = crop->width;
    s.insideMaskHeight = crop->height;
    s.insideMaskStride = crop->stride;
    s.insideMaskRelease = FreeInsideMask;
    s.maskWritten = 1;
    return true;
}

void CWatermarkMotioner::InsideMaskAdd()
{
    addInsideMask(enters() ? PatternLook::SoftRising : PatternLook::SoftFalling,
                  overlap(Overlap::Border::Excluded));
}

void CWatermarkMotioner::InsideMaskAddReverse()
{
    addInsideMask(enters() ? PatternLook::Falling : PatternLook::Rising,
                  overlap(Overlap::Border::Excluded));
}

bool CWatermarkMotioner::InsideMaskAddEnter()
{
    return addInsideMask(PatternLook::Rising, {});
}

bool CWatermarkMotioner::InsideMaskAddExit()
{
    return addInsideMask(PatternLook::Falling, {});
}
