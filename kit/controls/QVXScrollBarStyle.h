#pragma once

#include "FusionProxyStyle.h"
#include "QVXScrollBarStyleAttribute.h"

#include <QImage>

class QStyleOptionSlider;

/// Draws a `QVXScrollBar` from its attributes: flat fills, then rounded shapes for groove and
/// handle. The bar has no arrow buttons; its groove takes the whole length.
class QVXScrollBarStyle : public FusionProxyStyle
{
    Q_OBJECT

public:
    enum arrowDirection { ArrowLeft = 0, ArrowRight = 1, ArrowDown = 2, ArrowUp = 3 };

    using FusionProxyStyle::FusionProxyStyle;

    QVXScrollBarStyleAttribute &attribute() { return m_attribute; }

    void drawComplexControl(ComplexControl control, const QStyleOptionComplex *option,
                            QPainter *painter, const QWidget *widget = nullptr) const override;
    QRect subControlRect(ComplexControl control, const QStyleOptionComplex *option,
                         SubControl subControl, const QWidget *widget = nullptr) const override;
    int pixelMetric(PixelMetric metric, const QStyleOption *option = nullptr,
                    const QWidget *widget = nullptr) const override;

    /// A triangle that fills the middle half of the picture, if wanted with a frame around it.
    QImage createImage(QSize size, arrowDirection direction, QColor color, bool frame) const;

private:
    void drawScrollbar(ComplexControl control, const QStyleOptionComplex *option, QPainter *painter,
                       const QWidget *widget) const;
    QColor handleColor(const QStyleOptionSlider &bar) const;
    /// The handle in a groove of `length`: start and length along the bar.
    void placeHandle(const QStyleOptionSlider &bar, int length, const QWidget *widget, int *start,
                     int *handleLength) const;

    QVXScrollBarStyleAttribute m_attribute;
};
