#pragma once

#include "PathImageDraw.h"

/// A band that points right, with a notch in its tail.
class QRectArrow3ImageDraw : public PathImageDraw
{
public:
    virtual QPainterPath CreateRectArrow3Path(QRectF text, double allowance);

protected:
    QPainterPath pathAround(const QRectF &text, int allowance) override;
};
