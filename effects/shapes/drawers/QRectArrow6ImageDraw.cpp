#include "QRectArrow6ImageDraw.h"

#include "ShapeGeometry.h"

using namespace shape;

QPainterPath QRectArrow6ImageDraw::CreateRectArrow6Path(QRectF text, double allowance,
                                                        double headScale, double /*tipAngle*/)
{
    return broadArrow(text, allowance, headScale, Side::Left);
}

QPainterPath QRectArrow6ImageDraw::pathAround(const QRectF &text, int allowance)
{
    return CreateRectArrow6Path(text, allowance, 1.0, kRightAngle);
}
