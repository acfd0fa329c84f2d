#include "OverlayLayer.h"

#include "orv_types.h"

#include <algorithm>
#include <cmath>

namespace {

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
constexpr int BlendStep = 16;

void blendStep(uint8_t *__restrict bytes, const uint8_t *__restrict keep,
               const uint16_t *__restrict add)
{
    for (int i = 0; i < BlendStep; ++i)
        bytes[i] = dividedBy255(uint16_t(bytes[i] * keep[i] + add[i]));
}

/// How much of a pixel at this distance inside an edge is covered, where lengths are pixels.
float edgeCoverage(float place, float length)
{
    return std::max(std::min(std::min(place, length - place) + 0.5f, 1.0f), 0.0f);
}

}  // namespace

OverlayCanvas::OverlayCanvas(const Rectangle &area, const PictureSize &picture)
    : m_x(clampedTo(std::floor(area.left), picture.width) & ~1)
    , m_y(clampedTo(std::floor(area.top), picture.height) & ~1)
    , m_width(((clampedTo(std::ceil(area.right), picture.width) + 1) & ~1) - m_x)
    , m_height(((clampedTo(std::ceil(area.bottom), picture.height) + 1) & ~1) - m_y)
{
    if (!isEmpty())
        m_pixels.resize(size_t(m_width) * size_t(m_height));
}

inline void OverlayCanvas::cover(int x, int y, const Color &color, float coverage)
{
    Color &pixel = m_pixels[size_t(y) * size_t(m_width) + size_t(x)];
    const float keep = 1.0f - color.alpha * coverage;
    pixel.red = pixel.red * keep + color.red * coverage;
    pixel.green = pixel.green * keep + color.green * coverage;
    pixel.blue = pixel.blue * keep + color.blue * coverage;
    pixel.alpha = pixel.alpha * keep + color.alpha * coverage;
}

void OverlayCanvas::add(const ASS_Image &map)
{
    const float alpha = float(255 - (map.color & 0xFF)) / 255.0f;
    if (alpha <= 0.0f)
        return;
    const Color color = {float(map.color >> 24) * alpha / 255.0f,
                         float(map.color >> 16 & 0xFF) * alpha / 255.0f,
                         float(map.color >> 8 & 0xFF) * alpha / 255.0f, alpha};
    const int left = std::max(0, m_x - map.dst_x);
    const int right = std::min(map.w, m_x + m_width - map.dst_x);
    const int top = std::max(0, m_y - map.dst_y);
    const int bottom = std::min(map.h, m_y + m_height - map.dst_y);
    for (int y = top; y < bottom; ++y) {
        const uint8_t *line = map.bitmap + ptrdiff_t(y) * map.stride;
        for (int x = left; x < right; ++x) {
            if (line[x] != 0) {
                cover(map.dst_x + x - m_x, map.dst_y + y - m_y, color,
                      float(line[x]) * (1.0f / 255.0f));
            }
        }
    }
}

void OverlayCanvas::add(const ImagePixels &image, const TextBox &box, const PictureSize &picture)
{
    const auto width = float(std::hypot(box.alongX, box.alongY));
    const auto height = float(std::hypot(box.downX, box.downY));
    const auto area = float(box.alongX * box.downY - box.alongY * box.downX);
    if (image.argb.empty() || std::abs(area) < 1e-6f)
        return;

    // How far the middle of a pixel lies inside the box, in pixels along its sides.
    const float alongPerX = float(box.downY) / area * width;
    const float alongPerY = -float(box.downX) / area * width;
    const float downPerX = -float(box.alongY) / area * height;
    const float downPerY = float(box.alongX) / area * height;
    const auto fromX = float(m_x + 0.5 - box.x * picture.width);
    const auto fromY = float(m_y + 0.5 - box.y * picture.height);
    const Color plain = colorAt(image, 0, 0);
    for (int y = 0; y < m_height; ++y) {
        for (int x = 0; x < m_width; ++x) {
            const float along = (fromX + float(x)) * alongPerX + (fromY + float(y)) * alongPerY;
            const float down = (fromX + float(x)) * downPerX + (fromY + float(y)) * downPerY;
            const float coverage = edgeCoverage(along, width) * edgeCoverage(down, height);
            if (coverage <= 0.0f)
                continue;
            const Color color = image.isPlain
                                    ? plain
                                    : smoothColorAt(image, along / width * float(image.width),
                                                    down / height * float(image.height));
            cover(x, y, color, coverage);
        }
    }
}

OverlayCanvas::Color OverlayCanvas::colorAt(const ImagePixels &image, int x, int y)
{
    x = std::clamp(x, 0, image.width - 1);
    y = std::clamp(y, 0, image.height - 1);
    const uint32_t argb = image.argb[size_t(y) * size_t(image.width) + size_t(x)];
    const float alpha = float(argb >> 24) / 255.0f;
    return {float(argb >> 16 & 0xFF) * alpha / 255.0f, float(argb >> 8 & 0xFF) * alpha / 255.0f,
            float(argb & 0xFF) * alpha / 255.0f, alpha};
}

/// Mixes the four pixels around a place; the middle of the first one lies at 0.5.
OverlayCanvas::Color OverlayCanvas::smoothColorAt(const ImagePixels &image, float x, float y)
{
    const int column = int(std::floor(x - 0.5f));
    const int row = int(std::floor(y - 0.5f));
    const float partX = x - 0.5f - float(column);
    const float partY = y - 0.5f - float(row);
    Color sum = {};
    for (int i = 0; i < 4; ++i) {
        const Color color = colorAt(image, column + i % 2, row + i / 2);
        const float part = (i % 2 ? partX : 1.0f - partX) * (i / 2 ? partY : 1.0f - partY);
        sum.red += color.red * part;
        sum.green += color.green * part;
        sum.blue += color.blue * part;
        sum.alpha += color.alpha * part;
    }
    return sum;
}

OverlayLayer::OverlayLayer(const OverlayCanvas &canvas, int format, const PictureSize &picture)
    : m_isPlanar(format == OrvPixelYuv420)
{
    if (canvas.isEmpty())
        return;
    if (m_isPlanar)
        makePlanar(canvas, picture);
    else
        makePacked(canvas, picture);
}

void OverlayLayer::makePlanar(const OverlayCanvas &canvas, const PictureSize &picture)
{
    // Pictures up to this height come in the colours of standard television.
    const bool isHigh = picture.height > 576;
    const float redPart = isHigh ? 0.2126f : 0.299f;
    const float bluePart = isHigh ? 0.0722f : 0.114f;
    const float greenPart = 1.0f - redPart - bluePart;

    const int width = std::min(canvas.m_width, picture.width - canvas.m_x);
    const int height = std::min(canvas.m_height, picture.height - canvas.m_y);
    m_patches[0] = Patch(canvas.m_x, canvas.m_y, width, height);
    for (int plane = 1; plane < 3; ++plane) {
        m_patches[plane] =
            Patch(canvas.m_x / 2, canvas.m_y / 2, canvas.m_width / 2, canvas.m_height / 2);
    }

    for (int y = 0; y < height; y += 2) {
        for (int x = 0; x < width; x += 2) {
            // A colour sample is the mean of the pixels that share it: one or two at odd edges.
            OverlayCanvas::Color sum = {};
            int count = 0;
            for (int row = y; row < std::min(y + 2, height); ++row) {
                for (int column = x; column < std::min(x + 2, width); ++column, ++count) {
                    const auto &pixel =
                        canvas.m_pixels[size_t(row) * size_t(canvas.m_width) + size_t(column)];
                    const float luma =
                        redPart * pixel.red + greenPart * pixel.green + bluePart * pixel.blue;
                    m_patches[0].set(column, row, pixel.alpha, 16.0f * pixel.alpha + 219.0f * luma);
                    sum = {sum.red + pixel.red, sum.green + pixel.green, sum.blue + pixel.blue,
                           sum.alpha + pixel.alpha};
                }
            }
            const float scale = 1.0f / float(count);
            const float alpha = sum.alpha * scale;
            const float luma = (redPart * sum.red + greenPart * sum.green + bluePart * sum.blue);
            const float blue = (sum.blue - luma) * scale / (2.0f * (1.0f - bluePart));
            const float red = (sum.red - luma) * scale / (2.0f * (1.0f - redPart));
            m_patches[1].set(x / 2, y / 2, alpha, 128.0f * alpha + 224.0f * blue);
            m_patches[2].set(x / 2, y / 2, alpha, 128.0f * alpha + 224.0f * red);
        }
    }
}

void OverlayLayer::makePacked(const OverlayCanvas &canvas, const PictureSize &picture)
{
    const int width = std::min(canvas.m_width, picture.width - canvas.m_x);
    const int height = std::min(canvas.m_height, picture.height - canvas.m_y);
    m_patches[0] = Patch(canvas.m_x * 4, canvas.m_y, width * 4, height);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const auto &pixel = canvas.m_pixels[size_t(y) * size_t(canvas.m_width) + size_t(x)];
            m_patches[0].set(x * 4, y, pixel.alpha, 255.0f * pixel.blue);
            m_patches[0].set(x * 4 + 1, y, pixel.alpha, 255.0f * pixel.green);
            m_patches[0].set(x * 4 + 2, y, pixel.alpha, 255.0f * pixel.red);
            m_patches[0].set(x * 4 + 3, y, pixel.alpha, 255.0f * pixel.alpha);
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

/// alpha 0 to 1; value 0 to 255, already multiplied with alpha.
void OverlayLayer::Patch::set(int x, int y, float alpha, float value)
{
    if (alpha <= 0.0f)
        return;
    const size_t index = size_t(y) * size_t(width) + size_t(x);
    keep[index] = uint8_t(std::max(255.0f * (1.0f - alpha), 0.0f) + 0.5f);
    // The limit keeps old * keep + add within 16 bits.
    add[index] = uint16_t(std::min(int(value * 255.0f + 0.5f), 255 * (255 - keep[index])));
}

void OverlayLayer::Patch::blend(uint8_t *plane, int lineSize) const
{
    for (int y = 0; y < height; ++y) {
        uint8_t *bytes = plane + ptrdiff_t(line + y) * lineSize + offset;
        const uint8_t *keepLine = &keep[size_t(y) * size_t(width)];
        const uint16_t *addLine = &add[size_t(y) * size_t(width)];
        int x = 0;
        for (; x + BlendStep <= width; x += BlendStep)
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
