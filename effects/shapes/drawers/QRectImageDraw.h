#pragma once

#include "QBaseRectImageDraw.h"

/// A rectangle. The amount is its distance from the edges of the image.
class QRectImageDraw : public QBaseRectImageDraw
{
public:
    QRectF calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth) override;
    void drawImage(QImage *image, int amount, QPen &pen, QBrush &brush) override;
};
