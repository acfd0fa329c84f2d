#include "QBaseRectImageDraw.h"

#include <QPainter>

QImage QBaseRectImageDraw::creatImage(int width, int height)
{
    QImage image(width, height, QImage::Format_ARGB32);
    image.fill(Qt::transparent);
    return image;
}

void QBaseRectImageDraw::paint(QImage *image, const QPen &pen, const QBrush &brush,
                               const std::function<void(QPainter &)> &shape)
{
    if (!image || image->isNull())
        return;
    QPainter painter(image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(pen);
    painter.setBrush(brush);
    shape(painter);
}
