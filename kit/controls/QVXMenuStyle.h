#pragma once

#include "FusionProxyStyle.h"
#include "QVXMenuStyleAttribute.h"

class QStyleOptionMenuItem;

/// Draws a `QVXMenu` from its attributes. An item that is selected but disabled looks like one that
/// is not selected.
class QVXMenuStyle : public FusionProxyStyle
{
    Q_OBJECT

public:
    using FusionProxyStyle::FusionProxyStyle;

    QVXMenuStyleAttribute &attribute() { return m_attribute; }

    void drawPrimitive(PrimitiveElement element, const QStyleOption *option, QPainter *painter,
                       const QWidget *widget = nullptr) const override;
    void drawControl(ControlElement element, const QStyleOption *option, QPainter *painter,
                     const QWidget *widget = nullptr) const override;
    int pixelMetric(PixelMetric metric, const QStyleOption *option = nullptr,
                    const QWidget *widget = nullptr) const override;
    QSize sizeFromContents(ContentsType type, const QStyleOption *option, const QSize &size,
                           const QWidget *widget = nullptr) const override;

    /// Mixture of two colours with `factor` per cent of the first, whose alpha it keeps.
    static QColor mergedColors(const QColor &a, const QColor &b, int factor);

private:
    void _DrawMenuItem(const QStyleOptionMenuItem &item, QPainter *painter,
                       const QWidget *widget) const;
    void drawSeparator(const QStyleOptionMenuItem &item, QPainter *painter) const;
    void drawCheckState(const QStyleOptionMenuItem &item, QPainter *painter,
                        const QWidget *widget) const;
    void drawIcon(const QStyleOptionMenuItem &item, QPainter *painter, const QWidget *widget) const;
    void drawMenuText(const QStyleOptionMenuItem &item, QPainter *painter,
                      const QWidget *widget) const;
    void drawArrow(const QStyleOptionMenuItem &item, QPainter *painter) const;

    /// Colour of text and marks.
    QColor inkColor(const QStyleOptionMenuItem &item) const;

    QVXMenuStyleAttribute m_attribute;
};
