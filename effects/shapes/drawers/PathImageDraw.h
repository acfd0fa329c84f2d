#pragma once

#include "QBaseRectImageDraw.h"
#include "ShapeGeometry.h"

#include <QPainter>
#include <QPainterPath>

#include <algorithm>
#include <cmath>

/// Draws a shape that is a path around the text: `Drawer::pathAround(text, allowance)`. The
/// allowance is how much larger the path is made to leave room for a pen. `pathAround` is not
/// virtual, because callers find a drawer's own path builder in the slot behind `drawImage`.
template <class Drawer>
class PathImageDraw : public QBaseRectImageDraw
{
public:
    QRectF calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth) override
    {
        m_text = rect.toRect();
        m_image = centredOn(m_text, path(m_text, lineWidth).boundingRect(), shape::cut);
        return m_image;
    }

    void drawImage(QImage *image, int amount, QPen &pen, QBrush &brush) override
    {
        paint(image, pen, brush,
              [this, amount](QPainter &painter) { painter.drawPath(path(textInImage(), amount)); });
    }

protected:
    ~PathImageDraw() = default;

    /// `bounds`, grown on one side of each axis until the text stands in the middle. `overhang`
    /// makes whole pixels of the distance by which a side reaches beyond the text.
    static QRectF centredOn(const QRectF &text, QRectF bounds, double (*overhang)(double))
    {
        const double moreRight =
            overhang(bounds.right() - text.right()) - overhang(text.x() - bounds.x());
        const double moreBelow =
            overhang(bounds.bottom() - text.bottom()) - overhang(text.y() - bounds.y());
        return {bounds.x() - std::max(moreRight, 0.0), bounds.y() - std::max(moreBelow, 0.0),
                bounds.width() + std::abs(moreRight), bounds.height() + std::abs(moreBelow)};
    }

    QRectF textInImage() const { return m_text.translated(-m_image.topLeft()); }

    // Of the last `calcRect`.
    QRectF m_text;
    QRectF m_image;

private:
    QPainterPath path(const QRectF &text, int allowance)
    {
        return static_cast<Drawer *>(this)->pathAround(text, allowance);
    }
};
