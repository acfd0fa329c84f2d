#include "QRectBubble2ImageDraw.h"

#include "ShapeGeometry.h"

using namespace shape;

QPainterPath QRectBubble2ImageDraw::CreateRectBubble2Path(QRectF text, double allowance)
{
    return bubble(text, allowance, Side::Right);
}

QPainterPath QRectBubble2ImageDraw::pathAround(const QRectF &text, int allowance)
{
    return CreateRectBubble2Path(text, allowance);
}
