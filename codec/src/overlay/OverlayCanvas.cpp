#include "OverlayCanvas.h"

#include <algorithm>
#include <cmath>

namespace {

/// How much of a pixel at this distance inside an edge is covered, where lengths are pixels.
float edgeCoverage(float place, float length)
{
    return std::max(std::min(std::min(place, length - place) + 0.5f, 1.0f), 0.0f);
}

}  // namespace

void OverlayCanvas::moveTo(int y, int height)
{
    m_y = y;
    m_height = height;
    m_pixels.assign(size_t(m_width) * size_t(height), Color());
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
