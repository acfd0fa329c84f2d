#pragma once

#include "PathImageDraw.h"

/// A cloud with a flat base.
class QRectCloudImageDraw : public PathImageDraw<QRectCloudImageDraw>
{
public:
    QRectF calcRect(const V_EFFECT::vEffectRect &rect, const int &lineWidth) override;
    /// The body of the cloud of the last `calcRect`, in the image's coordinates.
    QRectF getCloudRect() const;
    /// The `fast` form leaves the parts ununited: it only serves to find the bounds.
    virtual QPainterPath creatRectCloudPath(QRectF cloud, double allowance, bool fast);
    QPainterPath pathAround(const QRectF &text, int allowance);
};
