#pragma once

#include "OverlaySettings.h"

/// The picture that texts are laid out for.
struct PictureSize
{
    int width = 0;
    int height = 0;
    double pixelAspect = 1.0;  // width of a pixel over its height

    bool operator==(const PictureSize &other) const
    {
        return width == other.width && height == other.height && pixelAspect == other.pixelAspect;
    }
};

/// Size of a text box before it is turned, in pixels of the picture.
struct BoxSize
{
    int width = 0;
    int height = 0;

    bool isEmpty() const { return width < 1 || height < 1; }
};

struct Rectangle
{
    double left;
    double top;
    double right;
    double bottom;

    /// Grows until it holds the other one, too.
    void unite(const Rectangle &other);
};

/// A rectangle that may be turned: its top left corner as it sees itself, and the ways from there
/// along its width and down its height.
struct TextBox
{
    double x;  // in picture widths and heights: a place that a caller gave comes back unrounded
    double y;
    double alongX;  // in pixels
    double alongY;
    double downX;
    double downY;

    /// The upright rectangle around it, in pixels.
    Rectangle bounds(const PictureSize &picture) const;
};

/// The box with its corner at a place, turned about it.
TextBox turnedBox(double x, double y, double width, double height, int degrees,
                  const PictureSize &picture);

/// The box of a text of this size.
TextBox placedBox(const OverlaySettings &settings, const BoxSize &size, const PictureSize &picture);
