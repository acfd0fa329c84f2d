#pragma once

#include "BackImage.h"
#include "TextBox.h"

extern "C" {
#include <ass/ass.h>
}

/// A strip of a picture that overlays are put together on. Going through a large text strip by
/// strip keeps the memory small; what lies outside the strip is cut off.
class OverlayCanvas
{
public:
    /// Between 0 and 1, colours multiplied with alpha.
    struct Color
    {
        float red;
        float green;
        float blue;
        float alpha;
    };

    OverlayCanvas(int x, int width)
        : m_x(x)
        , m_width(width)
    {
    }

    /// Empties the canvas and moves it to these lines of the picture.
    void moveTo(int y, int height);

    /// Puts a one-coloured coverage map on top.
    void add(const ASS_Image &map);

    /// Puts an image on top, stretched to the box.
    void add(const ImagePixels &image, const TextBox &box, const PictureSize &picture);

    int y() const { return m_y; }
    int height() const { return m_height; }
    const Color *line(int y) const { return &m_pixels[size_t(y) * size_t(m_width)]; }

private:
    static Color colorAt(const ImagePixels &image, int x, int y);
    static Color smoothColorAt(const ImagePixels &image, float x, float y);

    /// Puts the part of a colour that covers a pixel on top of it.
    void cover(int x, int y, const Color &color, float coverage);

    const int m_x;
    const int m_width;
    int m_y = 0;
    int m_height = 0;
    std::vector<Color> m_pixels;
};
