#include "QBaseImageDraw.h"

#include <QPainter>

#include <algorithm>
#include <array>

namespace {

constexpr int kDensity = 2;

class SmoothScaling
{
public:
    explicit SmoothScaling(QPainter &painter)
        : m_painter(painter)
        , m_before(painter.testRenderHint(QPainter::SmoothPixmapTransform))
    {
        m_painter.setRenderHint(QPainter::SmoothPixmapTransform, true);
    }
    ~SmoothScaling() { m_painter.setRenderHint(QPainter::SmoothPixmapTransform, m_before); }
    SmoothScaling(const SmoothScaling &) = delete;
    SmoothScaling &operator=(const SmoothScaling &) = delete;

private:
    QPainter &m_painter;
    bool m_before;
};

QRect toPixels(const QRect &logical)
{
    return {logical.x() * kDensity, logical.y() * kDensity, logical.width() * kDensity,
            logical.height() * kDensity};
}

/// Three bands along one axis, in the rectangle (logical pixels) and in the picture (its pixels).
struct Bands
{
    std::array<int, 4> target;
    std::array<int, 4> source;

    Bands(int start, int length, int pixels, int first, int last)
    {
        // The corners never meet: a small rectangle or picture cuts them.
        const int room = std::min(length, pixels / kDensity);
        first = std::clamp(first, 0, room);
        last = std::clamp(last, 0, room);
        if (first + last > room) {
            first = room / 2;
            last = room - first;
        }
        target = {start, start + first, start + length - last, start + length};
        source = {0, first * kDensity, pixels - last * kDensity, pixels};
    }
};

}  // namespace

void QBaseImageDraw::drawImage(QPainter &painter, const QRect &target, const QRect &source,
                               const QImage &image)
{
    const SmoothScaling smooth(painter);
    painter.drawImage(target, image, toPixels(source));
}

void QBaseImageDraw::drawPixmap(QPainter &painter, const QRect &target, const QRect &source,
                                const QPixmap &pixmap)
{
    const SmoothScaling smooth(painter);
    painter.drawPixmap(target, pixmap, toPixels(source));
}

void QBaseImageDraw::drawBtnImageBg(QPainter &painter, const QRect &rect, const QImage &image,
                                    bool nineGrid)
{
    if (!nineGrid) {
        const SmoothScaling smooth(painter);
        painter.drawImage(rect, image, image.rect());
        return;
    }
    const rectSize corner{std::min(image.width() / kDensity, rect.width()) / 3,
                          std::min(image.height() / kDensity, rect.height()) / 3};
    drawGridImage(painter, rect, image, corner, corner, corner, corner);
}

void QBaseImageDraw::drawGridImage(QPainter &painter, const QRect &rect, const QImage &image,
                                   const rectSize &leftTop, const rectSize &rightTop,
                                   const rectSize &leftBottom, const rectSize &rightBottom)
{
    if (image.isNull() || rect.isEmpty())
        return;
    const SmoothScaling smooth(painter);
    const Bands x(rect.x(), rect.width(), image.width(), std::max(leftTop.width, leftBottom.width),
                  std::max(rightTop.width, rightBottom.width));
    const Bands y(rect.y(), rect.height(), image.height(),
                  std::max(leftTop.height, rightTop.height),
                  std::max(leftBottom.height, rightBottom.height));
    for (int row = 0; row < 3; ++row) {
        for (int column = 0; column < 3; ++column) {
            const QRect target(QPoint(x.target[column], y.target[row]),
                               QPoint(x.target[column + 1] - 1, y.target[row + 1] - 1));
            const QRect source(QPoint(x.source[column], y.source[row]),
                               QPoint(x.source[column + 1] - 1, y.source[row + 1] - 1));
            if (!target.isEmpty() && !source.isEmpty())
                painter.drawImage(target, image, source);
        }
    }
}

QPainterPath QBaseImageDraw::GetRoundedRectanglePath(const QRectF &rect, double radius)
{
    const int smallerSide = static_cast<int>(std::min(rect.width(), rect.height()));
    const double r = std::max(0.0, std::min(radius, static_cast<double>(smallerSide / 2)));
    QPainterPath path(QPointF(rect.left() + r, rect.top()));
    path.lineTo(rect.right() - r, rect.top());
    path.quadTo(rect.topRight(), QPointF(rect.right(), rect.top() + r));
    path.lineTo(rect.right(), rect.bottom() - r);
    path.quadTo(rect.bottomRight(), QPointF(rect.right() - r, rect.bottom()));
    path.lineTo(rect.left() + r, rect.bottom());
    path.quadTo(rect.bottomLeft(), QPointF(rect.left(), rect.bottom() - r));
    path.lineTo(rect.left(), rect.top() + r);
    path.quadTo(rect.topLeft(), QPointF(rect.left() + r, rect.top()));
    path.closeSubpath();
    return path;
}

QImage QBaseImageDraw::cellImage(const QImage &strip, int cell, int cells)
{
    const int width = strip.width() / cells;
    QImage image = strip.copy(cell * width, 0, width, strip.height());
    image.setDevicePixelRatio(1.0);
    return image;
}
