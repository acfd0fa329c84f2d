#pragma once

#include "PathImageDraw.h"

/// A disc with eight petals. Only the petals grow with the allowance.
class QRectFlowerImageDraw : public PathImageDraw<QRectFlowerImageDraw>
{
public:
    virtual QPainterPath CreateRectFlowerPath(QRectF text, double allowance);
    QPainterPath pathAround(const QRectF &text, int allowance);
};
