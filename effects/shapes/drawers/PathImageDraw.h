#pragma once

#include "QBaseRectImageDraw.h"

#include <QPainterPath>

/// Draws a shape that is a path around the text. The amount is the allowance: how much larger the
/// path is made to leave room for a pen.
class PathImageDraw : public QBaseRectImageDraw
{
public:
    QRectF calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth) override;
    void drawImage(QImage *image, int amount, QPen &pen, QBrush &brush) override;

protected:
    ~PathImageDraw() = default;

    virtual QPainterPath pathAround(const QRectF &text, int allowance) = 0;

    /// `bounds`, grown on one side of each axis until the text stands in the middle. `overhang`
    /// makes whole pixels of the distance by which a side reaches beyond the text.
    static QRectF centredOn(const QRectF &text, QRectF bounds, double (*overhang)(double));

    QRectF textInImage() const { return m_text.translated(-m_image.topLeft()); }

    // Of the last `calcRect`.
    QRectF m_text;
    QRectF m_image;
};
