#pragma once

#include <QImage>
#include <QRectF>

#include <functional>

class QBrush;
class QPainter;
class QPen;

namespace V_EFFECT {

/// Where a text stands, in the caller's pixels.
struct vEffectRect
{
    double x = 0;
    double y = 0;
    double width = 0;
    double height = 0;

    QRectF toRect() const { return {x, y, width, height}; }
};

}  // namespace V_EFFECT

/// Draws one kind of shape around the rectangle of a text.
class QBaseRectImageDraw
{
public:
    /// The area that the image of the shape covers; the text stands in its middle.
    virtual QRectF calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth) = 0;
    /// To be called after `calcRect`, with an image of that size.
    virtual void drawImage(QImage *image, int amount, QPen &pen, QBrush &brush) = 0;

    /// A transparent image in 32-bit ARGB, not premultiplied.
    static QImage creatImage(int width, int height);

protected:
    ~QBaseRectImageDraw() = default;

    /// Has `shape` draw with a painter that is set up; nothing happens without an image.
    static void paint(QImage *image, const QPen &pen, const QBrush &brush,
                      const std::function<void(QPainter &)> &shape);
};
