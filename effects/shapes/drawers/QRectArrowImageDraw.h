#pragma once

#include "PathImageDraw.h"

/// An arrow with a barbed head that points right.
class QRectArrowImageDraw : public PathImageDraw<QRectArrowImageDraw>
{
public:
    QRectF calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth) override;
    virtual QPainterPath creatRectArrowPath(QRectF text, int allowance, double headScale,
                                            double backAngle, double tipAngle);
    QPainterPath pathAround(const QRectF &text, int allowance);
};
