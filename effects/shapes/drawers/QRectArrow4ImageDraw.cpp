#include "QRectArrow4ImageDraw.h"

#include "ShapeGeometry.h"

using namespace shape;

QPainterPath QRectArrow4ImageDraw::CreateRectArrow4Path(QRectF text, double allowance)
{
    return tag(text, allowance, Side::Left);
}

QPainterPath QRectArrow4ImageDraw::pathAround(const QRectF &text, int allowance)
{
    return CreateRectArrow4Path(text, allowance);
}
