#include "QRectFlowerImageDraw.h"

#include "ShapeGeometry.h"

#include <algorithm>

using namespace shape;

QPainterPath QRectFlowerImageDraw::CreateRectFlowerPath(QRectF text, double allowance)
{
    const QRectF box = padded(text);
    const double diameter = std::max(cut(box.width()), cut(box.height()));
    const double radius = half(diameter);
    const QRectF disc(half(cut(box.width())) + box.x() - radius,
                      box.y() + half(cut(box.height())) - radius, diameter, diameter);
    const double x = disc.x() + radius;
    const double y = disc.y() + radius;
    const double slant = radius / 1.4142135623730951;
    const double petalRadius = cut(cut(diameter / 4) + allowance);
    const QPointF petals[] = {{disc.right(), y},      {x, disc.top()},
                              {disc.left(), y},       {x, disc.bottom()},
                              {x + slant, y - slant}, {x - slant, y - slant},
                              {x - slant, y + slant}, {x + slant, y + slant}};
    QPainterPath path = getRoundPath(disc);
    for (const QPointF &petal : petals)
        path = path.united(getRoundPath(squareAround(petal, petalRadius)));
    return path;
}

QPainterPath QRectFlowerImageDraw::pathAround(const QRectF &text, int allowance)
{
    return CreateRectFlowerPath(text, allowance);
}
