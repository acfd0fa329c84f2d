#pragma once

#include "PathImageDraw.h"

/// A band that points left, with a notch in its tail.
class QRectArrow4ImageDraw : public PathImageDraw<QRectArrow4ImageDraw>
{
public:
    virtual QPainterPath CreateRectArrow4Path(QRectF text, double allowance);
    QPainterPath pathAround(const QRectF &text, int allowance);
};
