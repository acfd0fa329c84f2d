#pragma once

#include "FusionProxyStyle.h"

#include <QColor>

/// Popup of a `QVXSDComboBox`: a plain list in a frame of one colour, as wide as the box or wider.
class QVXComboboxStyle : public FusionProxyStyle
{
    Q_OBJECT

public:
    using FusionProxyStyle::FusionProxyStyle;

    void setItemWidth(int width) { m_itemWidth = width; }
    /// The width is only kept: the frame fills whatever the list leaves free.
    void setViewBorder(int width, QColor color);

    void drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                       const QWidget *widget = nullptr) const override;
    void drawControl(ControlElement element, const QStyleOption *option, QPainter *painter,
                     const QWidget *widget = nullptr) const override;
    QRect subControlRect(ComplexControl control, const QStyleOptionComplex *option,
                         SubControl subControl, const QWidget *widget = nullptr) const override;
    int pixelMetric(PixelMetric metric, const QStyleOption *option = nullptr,
                    const QWidget *widget = nullptr) const override;
    int styleHint(StyleHint hint, const QStyleOption *option = nullptr,
                  const QWidget *widget = nullptr,
                  QStyleHintReturn *returnData = nullptr) const override;

private:
    int m_itemWidth = 0;
    int m_borderWidth = 1;
    QColor m_borderColor{130, 135, 144};
};
