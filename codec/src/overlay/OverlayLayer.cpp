#include "OverlayLayer.h"

#include "orv_types.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kStripHeight = 16;  // even, see below

int clampedTo(double value, int most)
{
    return int(std::clamp(value, 0.0, double(most)));
}

/// Rounded; exact for all products of two bytes.
uint8_t dividedBy255(uint16_t value)
{
    const auto raised = uint16_t(value + 128);
    return uint8_t(uint16_t(raised + (raised >> 8)) >> 8);
}

// Bytes blended at a time: with a fixed number the compiler uses vector instructions.
constexpr int kBlendStep = 16;

void blendStep(uint8_t *__restrict bytes, const uint8_t *__restrict keep,
               const uint16_t *__restrict add)
{
    for (int i = 0; i < kBlendStep; ++i)
        bytes[i] = dividedBy255(uint16_t(bytes[i] * keep[i] + add[i]));
}

}  // namespace

/// alpha 0 to 1; value 0 to 255, already multiplied with alpha.
inline void OverlayLayer::Patch::set(int x, int y, float alpha, float value)
{
    if (alpha <= 0.0f)
        return;
    const size_t index = size_t(y) * size_t(width) + size_t(x);
    keep[index] = uint8_t(std::max(255.0f * (1.0f - alpha), 0.0f) + 0.5f);
    // The limit keeps old * keep + add within 16 bits.
    add[index] = uint16_t(std::min(int(value * 255.0f + 0.5f), 255 * (255 - keep[index])));
}

OverlayLayer::OverlayLayer(const Rectangle &area, int format, const PictureSize &picture,
                           const std::function<void(OverlayCanvas &)> &paint)
    : m_isPlanar(format == OrvPixelYuv420)
{
    // Colour samples of planar pictures begin at even pixels.
    const int x = clampedTo(std::floor(area.left), picture.width) & ~1;
    const int y = clampedTo(std::floor(area.top), picture.height) & ~1;
    const int width = clampedTo(std::ceil(area.right), picture.width) - x;
    const int height = clampedTo(std::ceil(area.bottom), picture.height) - y;
    if (width < 1 || height < 1)
        return;
    if (m_isPlanar) {
        m_patches[0] = Patch(x, y, width, height);
        m_patches[1] = Patch(x / 2, y / 2, (width + 1) / 2, (height + 1) / 2);
        m_patches[2] = m_patches[1];
    } else {
        m_patches[0] = Patch(x * 4, y, width * 4, height);
    }

    OverlayCanvas strip(x, width);
    for (int top = 0; top < height; top += kStripHeight) {
        strip.moveTo(y + top, std::min(kStripHeight, height - top));
        paint(strip);
        if (m_isPlanar)
            addPlanar(strip, picture.height > 576);
        else
            addPacked(strip);
    }
}

/// Pictures up to 576 lines come in the colours of standard television, others in those of high
/// definition.
void OverlayLayer::addPlanar(const OverlayCanvas &strip, bool isHigh)
{
    const float redPart = isHigh ? 0.2126f : 0.299f;
    const float bluePart = isHigh ? 0.0722f : 0.114f;
    const float greenPart = 1.0f - redPart - bluePart;
    const int width = m_patches[0].width;
    const int top = strip.y() - m_patches[0].line;
    for (int y = 0; y < strip.height(); y += 2) {
        for (int x = 0; x < width; x += 2) {
            // A colour sample is the mean of the pixels that share it: one or two at odd edges.
            OverlayCanvas::Color sum = {};
            float lumaSum = 0.0f;
            int count = 0;
            for (int row = y; row < std::min(y + 2, strip.height()); ++row) {
                for (int column = x; column < std::min(x + 2, width); ++column, ++count) {
                    const OverlayCanvas::Color &pixel = strip.line(row)[column];
                    const float luma =
                        redPart * pixel.red + greenPart * pixel.green + bluePart * pixel.blue;
                    m_patches[0].set(column, top + row, pixel.alpha,
                                     16.0f * pixel.alpha + 219.0f * luma);
                    sum.red += pixel.red;
                    sum.blue += pixel.blue;
                    sum.alpha += pixel.alpha;
                    lumaSum += luma;
                }
            }
            const float scale = 1.0f / float(count);
            const float alpha = sum.alpha * scale;
            const float blue = (sum.blue - lumaSum) * scale / (2.0f * (1.0f - bluePart));
            const float red = (sum.red - lumaSum) * scale / (2.0f * (1.0f - redPart));
            const int row = (top + y) / 2;
            m_patches[1].set(x / 2, row, alpha, 128.0f * alpha + 224.0f * blue);
            m_patches[2].set(x / 2, row, alpha, 128.0f * alpha + 224.0f * red);
        }
    }
}

void OverlayLayer::addPacked(const OverlayCanvas &strip)
{
    Patch &patch = m_patches[0];
    for (int y = 0; y < strip.height(); ++y) {
        const int row = strip.y() - patch.line + y;
        for (int x = 0; x < patch.width; x += 4) {
            const OverlayCanvas::Color &pixel = strip.line(y)[x / 4];
            patch.set(x, row, pixel.alpha, 255.0f * pixel.blue);
            patch.set(x + 1, row, pixel.alpha, 255.0f * pixel.green);
            patch.set(x + 2, row, pixel.alpha, 255.0f * pixel.red);
            patch.set(x + 3, row, pixel.alpha, 255.0f * pixel.alpha);
        }
    }
}

void OverlayLayer::blend(uint8_t *const planes[], const int lineSizes[]) const
{
    if (!m_isPlanar) {
        m_patches[0].blendStraightAlpha(planes[0], lineSizes[0]);
        return;
    }
    for (int plane = 0; plane < 3; ++plane)
        m_patches[plane].blend(planes[plane], lineSizes[plane]);
}

OverlayLayer::Patch::Patch(int offset, int line, int width, int height)
    : offset(offset)
    , line(line)
    , width(width)
    , height(height)
    , keep(size_t(width) * size_t(height), 255)
    , add(size_t(width) * size_t(height), 0)
{
}

void OverlayLayer::Patch::blend(uint8_t *plane, int lineSize) const
{
    for (int y = 0; y < height; ++y) {
        uint8_t *bytes = plane + ptrdiff_t(line + y) * lineSize + offset;
        const uint8_t *keepLine = &keep[size_t(y) * size_t(width)];
        const uint16_t *addLine = &add[size_t(y) * size_t(width)];
        int x = 0;
        for (; x + kBlendStep <= width; x += kBlendStep)
            blendStep(bytes + x, keepLine + x, addLine + x);
        for (; x < width; ++x)
            bytes[x] = dividedBy255(uint16_t(bytes[x] * keepLine[x] + addLine[x]));
    }
}

/// For pictures whose own pixels may be transparent: their colours are not multiplied with alpha.
void OverlayLayer::Patch::blendStraightAlpha(uint8_t *plane, int lineSize) const
{
    for (int y = 0; y < height; ++y) {
        uint8_t *bytes = plane + ptrdiff_t(line + y) * lineSize + offset;
        const uint8_t *keepLine = &keep[size_t(y) * size_t(width)];
        const uint16_t *addLine = &add[size_t(y) * size_t(width)];
        for (int x = 0; x < width; x += 4) {
            if (keepLine[x] == 255)
                continue;
            const int oldAlpha = bytes[x + 3];
            const int alpha = dividedBy255(oldAlpha * keepLine[x] + addLine[x + 3]);
            for (int channel = x; channel < x + 3; ++channel) {
                const int old = dividedBy255(bytes[channel] * oldAlpha);
                const int mixed = dividedBy255(old * keepLine[channel] + addLine[channel]);
                bytes[channel] = oldAlpha == 255 || alpha == 0
                                     ? uint8_t(mixed)
                                     : uint8_t(std::min((mixed * 255 + alpha / 2) / alpha, 255));
            }
            bytes[x + 3] = uint8_t(alpha);
        }
    }
}
