#include "QTrackOptionItem.h"

#include "QBaseImageDraw.h"

#include <QPainter>
#include <QPainterPath>

QImage QTrackOptionItem::createImage(const QRect &rect, int radius, int frameWidth,
                                     const QColor &frameColor, const QColor &cornerColor,
                                     const QColor &fillColor, bool clearCorners)
{
    QImage image(rect.size(), QImage::Format_ARGB32_Premultiplied);
    image.fill(Qt::transparent);
    if (image.isNull())
        return image;

    QPainterPath outline;
    outline.addRoundedRect(rect, radius, radius);
    QPainterPath corners;
    corners.addRect(rect);
    corners.addPath(outline);

    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(QPen(frameColor, frameWidth, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin));
    painter.setBrush(fillColor);
    painter.drawPath(outline);
    painter.fillPath(corners, cornerColor);
    if (clearCorners) {
        painter.setCompositionMode(QPainter::CompositionMode_Clear);
        painter.fillPath(corners, Qt::black);
    }
    return image;
}

void QTrackOptionItem::drawBtnPixmapBg(QPainter &painter, const QRect &rect, const QPixmap &pixmap,
                                       bool nineGrid)
{
    QBaseImageDraw::drawBtnImageBg(painter, rect, pixmap.toImage(), nineGrid);
}
