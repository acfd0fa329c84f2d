#include "QRectArrow5ImageDraw.h"

#include "ShapeGeometry.h"

using namespace shape;

QPainterPath QRectArrow5ImageDraw::CreateRectArrow5Path(QRectF text, double allowance,
                                                        double headScale, double /*tipAngle*/)
{
    return broadArrow(text, allowance, headScale, Side::Right);
}

QPainterPath QRectArrow5ImageDraw::pathAround(const QRectF &text, int allowance)
{
    return CreateRectArrow5Path(text, allowance, 1.0, kRightAngle);
}
