#include "QRectBubble1ImageDraw.h"

#include "ShapeGeometry.h"

#include <cmath>

using namespace shape;

QRectF QRectBubble1ImageDraw::calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth)
{
    m_text = rect.toRect();
    m_image = centredOn(m_text, pathAround(m_text, lineWidth).boundingRect(),
                        [](double overhang) { return cut(std::abs(overhang)); });
    return m_image;
}

void QRectBubble1ImageDraw::drawImage(QImage *image, int amount, QPen &pen, QBrush &brush)
{
    PathImageDraw::drawImage(image, amount / 2, pen, brush);
}

QPainterPath QRectBubble1ImageDraw::CreateRectBubble1Path(QRectF text, double allowance)
{
    return bubble(text, allowance, Side::Left);
}

QPainterPath QRectBubble1ImageDraw::pathAround(const QRectF &text, int allowance)
{
    return CreateRectBubble1Path(text, allowance);
}
