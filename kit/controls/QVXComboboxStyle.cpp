#include "QVXComboboxStyle.h"

#include <QPainter>
#include <QStyleOption>

#include <algorithm>

void QVXComboboxStyle::setViewBorder(int width, QColor color)
{
    m_borderWidth = width;
    m_borderColor = color;
}

void QVXComboboxStyle::drawPrimitive(PrimitiveElement element, const QStyleOption *option,
                                     QPainter *painter, const QWidget *widget) const
{
    if (element == PE_Frame)
        painter->fillRect(option->rect, m_borderColor);
    else
        FusionProxyStyle::drawPrimitive(element, option, painter, widget);
}

void QVXComboboxStyle::drawControl(ControlElement element, const QStyleOption *option,
                                   QPainter *painter, const QWidget *widget) const
{
    if (element == CE_ShapedFrame)
        painter->fillRect(option->rect, m_borderColor);
    else
        FusionProxyStyle::drawControl(element, option, painter, widget);
}

QRect QVXComboboxStyle::subControlRect(ComplexControl control, const QStyleOptionComplex *option,
                                       SubControl subControl, const QWidget *widget) const
{
    if (control == CC_ComboBox && subControl == SC_ComboBoxListBoxPopup)
        return QRect(0, 0, std::max(option->rect.width(), m_itemWidth), option->rect.height());
    return FusionProxyStyle::subControlRect(control, option, subControl, widget);
}

int QVXComboboxStyle::pixelMetric(PixelMetric metric, const QStyleOption *option,
                                  const QWidget *widget) const
{
    switch (metric) {
    case PM_MenuHMargin:
    case PM_MenuVMargin:
        return 0;
    case PM_ComboBoxFrameWidth:
        return 10;
    default:
        return FusionProxyStyle::pixelMetric(metric, option, widget);
    }
}

int QVXComboboxStyle::styleHint(StyleHint hint, const QStyleOption *option, const QWidget *widget,
                                QStyleHintReturn *returnData) const
{
    if (hint == SH_ComboBox_Popup)
        return 0;  // a list below the box, not a menu over it
    return FusionProxyStyle::styleHint(hint, option, widget, returnData);
}
