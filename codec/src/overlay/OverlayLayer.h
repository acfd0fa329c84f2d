#ifndef OVERLAYLAYER_H
#define OVERLAYLAYER_H

#include "BackImage.h"
#include "TextBox.h"

extern "C" {
#include <ass/ass.h>
}

/// A part of a picture that overlays are put together on, at the picture's size.
class OverlayCanvas
{
public:
    /// Cut to the picture and widened to even pixels, where colour samples of planar pictures
    /// begin.
    OverlayCanvas(const Rectangle &area, const PictureSize &picture);

    bool isEmpty() const { return m_width < 1 || m_height < 1; }

    /// Puts a one-coloured coverage map on top.
    void add(const ASS_Image &map);

    /// Puts an image on top, stretched to the box.
    void add(const ImagePixels &image, const TextBox &box, const PictureSize &picture);

private:
    friend class OverlayLayer;

    /// Colours between 0 and 1, multiplied with alpha.
    struct Color
    {
        float red;
        float green;
        float blue;
        float alpha;
    };

    static Color colorAt(const ImagePixels &image, int x, int y);
    static Color smoothColorAt(const ImagePixels &image, float x, float y);

    /// Puts the part of a colour that covers a pixel on top of it.
    void cover(int x, int y, const Color &color, float coverage);

    int m_x = 0;
    int m_y = 0;
    int m_width = 0;
    int m_height = 0;
    std::vector<Color> m_pixels;
};

/// An overlay ready to be blended into any number of pictures of one size and format.
class OverlayLayer
{
public:
    OverlayLayer() = default;
    OverlayLayer(const OverlayCanvas &canvas, int format, const PictureSize &picture);

    bool isEmpty() const { return m_patches[0].keep.empty(); }
    void blend(uint8_t *const planes[], const int lineSizes[]) const;

private:
    /// For each byte of a rectangle in a plane: new = (old * keep + add) / 255.
    struct Patch
    {
        int offset = 0;  // bytes from the start of a line
        int line = 0;
        int width = 0;  // bytes
        int height = 0;
        std::vector<uint8_t> keep;
        std::vector<uint16_t> add;

        Patch() = default;
        Patch(int offset, int line, int width, int height);
        void set(int x, int y, float alpha, float value);
        void blend(uint8_t *plane, int lineSize) const;
        void blendStraightAlpha(uint8_t *plane, int lineSize) const;
    };

    void makePlanar(const OverlayCanvas &canvas, const PictureSize &picture);
    void makePacked(const OverlayCanvas &canvas, const PictureSize &picture);

    bool m_isPlanar = true;
    Patch m_patches[3];  // of planes 0 to 2, or one for packed pictures
};

#endif
