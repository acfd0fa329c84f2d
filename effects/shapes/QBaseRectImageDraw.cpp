#include "QBaseRectImageDraw.h"

QImage QBaseRectImageDraw::creatImage(int width, int height)
{
    QImage image(width, height, QImage::Format_ARGB32);
    image.fill(Qt::transparent);
    return image;
}
