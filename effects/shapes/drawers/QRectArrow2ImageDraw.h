#pragma once

#include "PathImageDraw.h"

/// An arrow with a barbed head that points left.
class QRectArrow2ImageDraw : public PathImageDraw<QRectArrow2ImageDraw>
{
public:
    virtual QPainterPath CreateRectArrow2Path(QRectF text, double allowance, double headScale,
                                              double backAngle, double tipAngle);
    QPainterPath pathAround(const QRectF &text, int allowance);
};
