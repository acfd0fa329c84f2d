#include "RoundFrame.h"

#include "QTrackOptionItem.h"

#include <QPaintDevice>
#include <QPainter>

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>

namespace {

constexpr size_t kKeptPictures = 1000;
constexpr int kNarrowWidth = 7;
constexpr int kNarrowRadius = 3;

/// Size, density, radius and width of the frame, its three colours, clear corners.
using PictureKey = std::tuple<int, int, int, int, int, QRgb, QRgb, QRgb, bool>;

/// The part of a rectangle that is drawn: what lies far outside of the device costs time and,
/// beyond the range of the rasterizer, precision.
QRect visiblePart(const QPainter &painter, const QRect &rect, int margin)
{
    const QPaintDevice *device = painter.device();
    const QRect area = painter.worldTransform()
                           .inverted()
                           .mapRect(QRect(0, 0, device->width(), device->height()))
                           .adjusted(-margin, 0, margin, 0);
    QRect part = rect;
    part.setLeft(std::max(rect.left(), area.left()));
    part.setRight(std::min(rect.right(), area.right()));
    return part;
}

/// Draws the columns from `first` to before `last` of a picture that is as high as the target.
void drawColumns(QPainter &painter, const QRect &target, const QImage &picture, int density,
                 int first, int last)
{
    painter.drawImage(target, picture,
                      QRect(first * density, 0, (last - first) * density, picture.height()));
}

}  // namespace

int RoundFrame::radiusFor(int radius, int blockWidth)
{
    if (radius <= 0)
        return radius;
    if (radius >= blockWidth)
        return blockWidth - 1;
    return blockWidth < kNarrowWidth ? kNarrowRadius : radius;
}

void RoundFrame::draw(QPainter &painter, const QRect &rect) const
{
    // The ends hold all that is not straight, so one column between them can be stretched.
    const int end = std::max(radius, width / 2) + 1;
    const int longest = 2 * end + 1;
    const QRect part = visiblePart(painter, rect, longest);
    if (part.isEmpty())
        return;
    const qreal screenDensity = painter.device()->devicePixelRatioF();
    const int density = int(std::ceil(screenDensity));
    const bool wasSmooth = painter.testRenderHint(QPainter::SmoothPixmapTransform);
    painter.setRenderHint(QPainter::SmoothPixmapTransform, density != screenDensity);
    const QImage &image = picture(std::min(part.width(), longest), part.height(), density);
    if (part.width() <= longest) {
        painter.drawImage(part, image);
    } else {
        const QSize endSize(end, part.height());
        const QRect right(QPoint(part.right() + 1 - end, part.top()), endSize);
        drawColumns(painter, QRect(part.topLeft(), endSize), image, density, 0, end);
        drawColumns(painter, part.adjusted(end, 0, -end, 0), image, density, end, end + 1);
        drawColumns(painter, right, image, density, end + 1, longest);
    }
    painter.setRenderHint(QPainter::SmoothPixmapTransform, wasSmooth);
}

const QImage &RoundFrame::picture(int pictureWidth, int pictureHeight, int density) const
{
    static std::map<PictureKey, QImage> s_pictures;

    const PictureKey key(pictureWidth, pictureHeight, density, radius, width, color.rgba(),
                         cornerColor.rgba(), fillColor.rgba(), clearCorners);
    const auto known = s_pictures.find(key);
    if (known != s_pictures.end())
        return known->second;
    if (s_pictures.size() == kKeptPictures)
        s_pictures.clear();
    const QRect rect(0, 0, pictureWidth * density, pictureHeight * density);
    const QImage image = QTrackOptionItem::createImage(rect, radius * density, width * density,
                                                       color, cornerColor, fillColor, clearCorners);
    return s_pictures.emplace(key, image).first->second;
}
