#pragma once

#include "PathImageDraw.h"

/// A band that points right, with a notch in its tail.
class QRectArrow3ImageDraw : public PathImageDraw<QRectArrow3ImageDraw>
{
public:
    virtual QPainterPath CreateRectArrow3Path(QRectF text, double allowance);
    QPainterPath pathAround(const QRectF &text, int allowance);
};
