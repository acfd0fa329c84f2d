#include "TextBox.h"

#include <algorithm>
#include <cmath>

void Rectangle::unite(const Rectangle &other)
{
    *this = {std::min(left, other.left), std::min(top, other.top), std::max(right, other.right),
             std::max(bottom, other.bottom)};
}

Rectangle TextBox::bounds(const PictureSize &picture) const
{
    const double left = x * picture.width + std::min(alongX, 0.0) + std::min(downX, 0.0);
    const double top = y * picture.height + std::min(alongY, 0.0) + std::min(downY, 0.0);
    return {left, top, left + std::abs(alongX) + std::abs(downX),
            top + std::abs(alongY) + std::abs(downY)};
}

TextBox turnedBox(double x, double y, double width, double height, int degrees,
                  const PictureSize &picture)
{
    // Pixels need not be square: the box is turned as it is seen.
    const double radians = degrees * std::acos(-1.0) / 180.0;
    const double cosine = degrees % 180 == 90 ? 0.0 : std::cos(radians);
    const double sine = degrees % 180 == 0 ? 0.0 : std::sin(radians);
    return {x,
            y,
            width * cosine,
            -width * picture.pixelAspect * sine,
            height * sine / picture.pixelAspect,
            height * cosine};
}

TextBox placedBox(const OverlaySettings &settings, const BoxSize &size, const PictureSize &picture)
{
    const TextPlacement &placement = settings.placement;
    const int column = (placement.anchor - 1) % 3;  // from the left
    const int row = (placement.anchor - 1) / 3;     // from the bottom
    const double anchorAlong = column / 2.0;        // where the anchor lies in the box, 0 to 1
    const double anchorDown = 1.0 - row / 2.0;

    double x = placement.x;
    double y = placement.y;
    if (placement.byAlignment) {
        // Unturned boxes begin at whole pixels. That keeps their edges sharp, and a caller that
        // writes the corner back as a position gets the same pixels again.
        const double side = settings.layout.sideMargin * picture.width;
        const double edge = placement.edgeMargin * picture.height;
        const double free = picture.width - size.width;
        const double left = column == 0 ? side : column == 1 ? free / 2.0 : free - side;
        const double below = picture.height - size.height;
        const double top = row == 2 ? edge : row == 1 ? below / 2.0 : below - edge;
        x = (std::floor(left + 0.5) + anchorAlong * size.width) / picture.width;
        y = (std::floor(top + 0.5) + anchorDown * size.height) / picture.height;
    }

    TextBox box = turnedBox(x, y, size.width, size.height, placement.degrees, picture);
    box.x -= (anchorAlong * box.alongX + anchorDown * box.downX) / picture.width;
    box.y -= (anchorAlong * box.alongY + anchorDown * box.downY) / picture.height;
    return box;
}
