#pragma once

#include "PathImageDraw.h"

/// A thought bubble whose tail falls to the right.
class QRectBubble2ImageDraw : public PathImageDraw<QRectBubble2ImageDraw>
{
public:
    virtual QPainterPath CreateRectBubble2Path(QRectF text, double allowance);
    QPainterPath pathAround(const QRectF &text, int allowance);
};
