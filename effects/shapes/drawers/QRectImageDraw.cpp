#include "QRectImageDraw.h"

#include <QPainter>

QRectF QRectImageDraw::calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth)
{
    return {rect.x - lineWidth, rect.y - lineWidth, rect.width + 2.0 * lineWidth,
            rect.height + 2.0 * lineWidth};
}

void QRectImageDraw::drawImage(QImage *image, int amount, QPen &pen, QBrush &brush)
{
    paint(image, pen, brush, [=](QPainter &painter) {
        painter.drawRect(amount, amount, image->width() - 2 * amount, image->height() - 2 * amount);
    });
}
