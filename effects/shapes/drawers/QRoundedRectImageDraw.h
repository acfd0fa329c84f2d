#pragma once

#include "QBaseRectImageDraw.h"

/// A rectangle with half circles at its ends. The amount is its distance from the edges of the
/// image.
class QRoundedRectImageDraw : public QBaseRectImageDraw
{
public:
    QRectF calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth) override;
    void drawImage(QImage *image, int amount, QPen &pen, QBrush &brush) override;
};
