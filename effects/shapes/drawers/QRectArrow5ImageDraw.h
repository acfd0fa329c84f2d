#pragma once

#include "PathImageDraw.h"

/// An arrow with a broad head that points right. Its tip is a right angle, whatever is asked for.
class QRectArrow5ImageDraw : public PathImageDraw<QRectArrow5ImageDraw>
{
public:
    virtual QPainterPath CreateRectArrow5Path(QRectF text, double allowance, double headScale,
                                              double /*tipAngle*/);
    QPainterPath pathAround(const QRectF &text, int allowance);
};
