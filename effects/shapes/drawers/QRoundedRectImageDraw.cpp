#include "QRoundedRectImageDraw.h"

#include <QPainter>

QRectF QRoundedRectImageDraw::calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth)
{
    return {rect.x - lineWidth - rect.height / 2, rect.y - lineWidth,
            rect.width + 2.0 * lineWidth + rect.height, rect.height + 2.0 * lineWidth};
}

void QRoundedRectImageDraw::drawImage(QImage *image, int amount, QPen &pen, QBrush &brush)
{
    paint(image, pen, brush, [=](QPainter &painter) {
        const int height = image->height() - 2 * amount;
        painter.drawRoundedRect(QRectF(amount, amount, image->width() - 2 * amount, height),
                                height / 2, height);
    });
}
