#pragma once

#include "OverlayCanvas.h"

#include <functional>

/// An overlay ready to be blended into any number of pictures of one size and format.
class OverlayLayer
{
public:
    OverlayLayer() = default;

    /// `paint` puts the overlay on one strip of the area after the other.
    OverlayLayer(const Rectangle &area, int format, const PictureSize &picture,
                 const std::function<void(OverlayCanvas &)> &paint);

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

    void addPlanar(const OverlayCanvas &strip, bool isHigh);
    void addPacked(const OverlayCanvas &strip);

    bool m_isPlanar = true;
    Patch m_patches[3];  // of planes 0 to 2, or one for packed pictures
};
