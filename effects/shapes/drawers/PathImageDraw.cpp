#include "PathImageDraw.h"

#include "ShapeGeometry.h"

#include <QPainter>

#include <algorithm>
#include <cmath>

QRectF PathImageDraw::calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth)
{
    m_text = rect.toRect();
    m_image = centredOn(m_text, pathAround(m_text, lineWidth).boundingRect(), shape::cut);
    return m_image;
}

void PathImageDraw::drawImage(QImage *image, int amount, QPen &pen, QBrush &brush)
{
    paint(image, pen, brush, [this, amount](QPainter &painter) {
        painter.drawPath(pathAround(textInImage(), amount));
    });
}

QRectF PathImageDraw::centredOn(const QRectF &text, QRectF bounds, double (*overhang)(double))
{
    const double moreRight =
        overhang(bounds.right() - text.right()) - overhang(text.x() - bounds.x());
    const double moreBelow =
        overhang(bounds.bottom() - text.bottom()) - overhang(text.y() - bounds.y());
    return {bounds.x() - std::max(moreRight, 0.0), bounds.y() - std::max(moreBelow, 0.0),
            bounds.width() + std::abs(moreRight), bounds.height() + std::abs(moreBelow)};
}
