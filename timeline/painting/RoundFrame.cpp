#include "RoundFrame.h"

#include "QBaseImageDraw.h"
#include "QTrackOptionItem.h"

#include <QPaintDevice>
#include <QPainter>

#include <algorithm>
#include <map>
#include <tuple>

namespace {

constexpr int s_density = 2;
constexpr size_t s_keptPictures = 500;
constexpr int s_narrowWidth = 7;
constexpr int s_narrowRadius = 3;

/// Size in pixels of the screen, radius and width of the frame, its three colours, clear corners.
using PictureKey = std::tuple<int, int, int, int, QRgb, QRgb, QRgb, bool>;

/// The part of a side that is drawn: what lies far outside of the device costs time and, beyond
/// the range of the rasterizer, precision.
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

}  // namespace

int RoundFrame::radiusFor(int radius, int blockWidth)
{
    if (radius <= 0)
        return radius;
    if (radius >= blockWidth)
        return blockWidth - 1;
    return blockWidth < s_narrowWidth ? s_narrowRadius : radius;
}

void RoundFrame::draw(QPainter &painter, const QRect &rect) const
{
    static std::map<PictureKey, QImage> s_pictures;

    // The corners hold all that is not straight, so the edges between them can be stretched.
    const int corner = std::max(radius, width / 2) + 1;
    const int side = 2 * corner + 1;
    const QRect part = visiblePart(painter, rect, side);
    if (part.isEmpty())
        return;
    const QSize size(std::min(part.width(), side), std::min(part.height(), side));
    const PictureKey key(size.width(), size.height(), radius, width, color.rgba(),
                         cornerColor.rgba(), fillColor.rgba(), clearCorners);
    auto picture = s_pictures.find(key);
    if (picture == s_pictures.end()) {
        if (s_pictures.size() == s_keptPictures)
            s_pictures.clear();
        picture =
            s_pictures
                .emplace(key, QTrackOptionItem::createImage(
                                  QRect(QPoint(0, 0), size * s_density), s_density * radius,
                                  s_density * width, color, cornerColor, fillColor, clearCorners))
                .first;
    }
    const rectSize corners{corner, corner};
    QBaseImageDraw::drawGridImage(painter, part, picture->second, corners, corners, corners,
                                  corners);
}
