#pragma once

#include "PathImageDraw.h"

/// A thought bubble whose tail falls to the left. It is drawn with half the allowance.
class QRectBubble1ImageDraw : public PathImageDraw<QRectBubble1ImageDraw>
{
public:
    QRectF calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth) override;
    void drawImage(QImage *image, int amount, QPen &pen, QBrush &brush) override;
    virtual QPainterPath CreateRectBubble1Path(QRectF text, double allowance);
    QPainterPath pathAround(const QRectF &text, int allowance);
};
