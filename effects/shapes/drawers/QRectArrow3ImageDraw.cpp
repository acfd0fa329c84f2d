#include "QRectArrow3ImageDraw.h"

#include "ShapeGeometry.h"

using namespace shape;

QPainterPath QRectArrow3ImageDraw::CreateRectArrow3Path(QRectF text, double allowance)
{
    return tag(text, allowance, Side::Right);
}

QPainterPath QRectArrow3ImageDraw::pathAround(const QRectF &text, int allowance)
{
    return CreateRectArrow3Path(text, allowance);
}
