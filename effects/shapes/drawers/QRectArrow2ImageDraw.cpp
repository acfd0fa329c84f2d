#include "QRectArrow2ImageDraw.h"

#include "ShapeGeometry.h"

#include <cmath>

using namespace shape;

QPainterPath QRectArrow2ImageDraw::CreateRectArrow2Path(QRectF text, double allowance,
                                                        double headScale, double backAngle,
                                                        double tipAngle)
{
    const QRectF box = padded(text);
    const double backSlope = std::tan(backAngle);
    const double tipSlope = std::tan(tipAngle);
    const double tail = cut(2 * allowance + text.width() + 2 * kPadX) + cut(box.x() - allowance);
    const double top = cut(box.y() - allowance);
    const double bottom = top + cut(2 * allowance + box.height());
    const double middle = cut(box.y() + (box.height() + 1) * 0.5);

    const double shift = allowance / std::sin(backAngle);
    const double neck = cut(allowance / backSlope + box.x() + shift);
    // Where the backs of the two barbs would meet.
    const double root = cut(box.x() - box.height() / (2 * backSlope) + shift);
    const double tip =
        cut(root - shift - cut(headScale * box.height()) - allowance / std::sin(tipAngle));
    const double flank = (root - tip) * backSlope / (backSlope - tipSlope);
    const QPointF barb(cut(tip + flank), cut(middle - flank * tipSlope));
    return closedPolygon({{tail, top},
                          {neck, top},
                          barb,
                          {tip, middle},
                          {barb.x(), 2 * middle - barb.y()},
                          {neck, bottom},
                          {tail, bottom}});
}

QPainterPath QRectArrow2ImageDraw::pathAround(const QRectF &text, int allowance)
{
    return CreateRectArrow2Path(text, allowance, 1.2, kSixtyDegrees, kThirtyDegrees);
}
