#pragma once

#include "PathImageDraw.h"

/// An arrow with a broad head that points left. Its tip is a right angle, whatever is asked for.
class QRectArrow6ImageDraw : public PathImageDraw<QRectArrow6ImageDraw>
{
public:
    virtual QPainterPath CreateRectArrow6Path(QRectF text, double allowance, double headScale,
                                              double /*tipAngle*/);
    QPainterPath pathAround(const QRectF &text, int allowance);
};
