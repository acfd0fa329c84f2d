#include "QVXScrollBarStyle.h"

#include <QPainter>
#include <QPainterPath>
#include <QStyleOptionSlider>
#include <QWidget>

#include <algorithm>

namespace {

void fillRounded(QPainter *painter, const QRect &rect, int radius, const QColor &color)
{
    QPainterPath path;
    path.addRoundedRect(QRectF(rect), radius, radius);
    painter->fillPath(path, color);
}

QRect narrowed(const QStyleOptionSlider &bar, const QRect &handle, int inset)
{
    return bar.orientation == Qt::Vertical ? handle.adjusted(inset, 0, -inset, 0)
                                           : handle.adjusted(0, inset, 0, -inset);
}

}  // namespace

void QVXScrollBarStyle::drawComplexControl(ComplexControl control,
                                           const QStyleOptionComplex *option, QPainter *painter,
                                           const QWidget *widget) const
{
    if (control != CC_ScrollBar) {
        FusionProxyStyle::drawComplexControl(control, option, painter, widget);
    } else {
        painter->save();
        drawScrollbar(control, option, painter, widget);
        painter->restore();
    }
}

int QVXScrollBarStyle::pixelMetric(PixelMetric metric, const QStyleOption *option,
                                   const QWidget *widget) const
{
    return metric == PM_ScrollBarExtent ? m_attribute.barWidth
                                        : FusionProxyStyle::pixelMetric(metric, option, widget);
}

QRect QVXScrollBarStyle::subControlRect(ComplexControl control, const QStyleOptionComplex *option,
                                        SubControl subControl, const QWidget *widget) const
{
    const auto *bar = qstyleoption_cast<const QStyleOptionSlider *>(option);
    if (control != CC_ScrollBar || !bar)
        return FusionProxyStyle::subControlRect(control, option, subControl, widget);

    const bool vertical = bar->orientation == Qt::Vertical;
    const int length = vertical ? bar->rect.height() : bar->rect.width();
    int start = 0;
    int handle = 0;
    placeHandle(*bar, length, widget, &start, &handle);
    const auto part = [&](int from, int to) {
        const QRect rect =
            vertical ? QRect(bar->rect.x(), bar->rect.y() + from, bar->rect.width(), to - from)
                     : QRect(bar->rect.x() + from, bar->rect.y(), to - from, bar->rect.height());
        return visualRect(bar->direction, bar->rect, rect);
    };
    switch (subControl) {
    case SC_ScrollBarGroove:
        return part(0, length);
    case SC_ScrollBarSlider:
        return part(start, start + handle);
    case SC_ScrollBarSubPage:
        return part(0, start);
    case SC_ScrollBarAddPage:
        return part(start + handle, length);
    default:
        return {};
    }
}

void QVXScrollBarStyle::placeHandle(const QStyleOptionSlider &bar, int length,
                                    const QWidget *widget, int *start, int *handleLength) const
{
    *handleLength = length;
    if (bar.maximum != bar.minimum) {
        const qint64 range = qint64(bar.maximum) - bar.minimum;
        const int wanted = int(qint64(bar.pageStep) * length / (range + bar.pageStep));
        const int least = proxy()->pixelMetric(PM_ScrollBarSliderMin, &bar, widget);
        *handleLength = std::min(std::max(wanted, least), length);
    }
    *start = sliderPositionFromValue(bar.minimum, bar.maximum, bar.sliderPosition,
                                     length - *handleLength, bar.upsideDown);
}

void QVXScrollBarStyle::drawScrollbar(ComplexControl control, const QStyleOptionComplex *option,
                                      QPainter *painter, const QWidget *widget) const
{
    const auto *slider = qstyleoption_cast<const QStyleOptionSlider *>(option);
    if (!slider)
        return;
    const QStyleOptionSlider &bar = *slider;
    const auto rectOf = [&](SubControl part) {
        return proxy()->subControlRect(control, option, part, widget);
    };
    painter->setRenderHint(QPainter::Antialiasing);
    painter->fillRect(rectOf(SC_ScrollBarAddLine), m_attribute.lineButtonColor);
    painter->fillRect(rectOf(SC_ScrollBarSubLine), m_attribute.lineButtonColor);
    const QRect groove = rectOf(SC_ScrollBarGroove);
    painter->fillRect(groove, m_attribute.grooveColor);
    if (bar.minimum == bar.maximum)
        return;

    const bool vertical = bar.orientation == Qt::Vertical;
    const int thickness = vertical ? bar.rect.width() : bar.rect.height();
    const int radius = m_attribute.radius < 0 ? thickness / 2 : m_attribute.radius;
    const QRect handle = rectOf(SC_ScrollBarSlider);
    const bool underMouse = (bar.state & State_MouseOver) ||
                            (widget && widget->underMouse() && widget->isActiveWindow());
    if (!underMouse && !m_attribute.alwaysExpanded) {
        const int handleThickness = vertical ? handle.width() : handle.height();
        const int inset =
            2 * m_attribute.handleInset > handleThickness ? 0 : m_attribute.handleInset;
        fillRounded(painter, narrowed(bar, handle, inset), radius, m_attribute.handleColor);
        return;
    }
    fillRounded(painter, groove, radius, m_attribute.expandedGrooveColor);
    const QRect narrow = narrowed(bar, handle, m_attribute.handleInset);
    if ((bar.subControls & SC_ScrollBarSlider) && !narrow.isEmpty())
        fillRounded(painter, narrow, radius, handleColor(bar));
}

QColor QVXScrollBarStyle::handleColor(const QStyleOptionSlider &bar) const
{
    if ((bar.state & State_Enabled) && (bar.activeSubControls & SC_ScrollBarSlider)) {
        if (bar.state & State_Sunken)
            return m_attribute.handlePressedColor;
        if (bar.state & State_MouseOver)
            return m_attribute.handleHoverColor;
    }
    return m_attribute.handleColor;
}

QImage QVXScrollBarStyle::createImage(QSize size, arrowDirection direction, QColor color,
                                      bool frame) const
{
    QImage image(size, QImage::Format_ARGB32);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    if (frame) {
        painter.setPen(QPen(color, 1.0));
        painter.drawRect(0, 0, size.width() - 1, size.height() - 1);
    }
    const double w = size.width();
    const double h = size.height();
    QPolygonF triangle;
    switch (direction) {
    case ArrowLeft:
        triangle << QPointF(0.75 * w - 0.5, 0) << QPointF(0.25 * w - 0.5, 0.5 * h)
                 << QPointF(0.75 * w, h);
        break;
    case ArrowRight:
        triangle << QPointF(0.25 * w + 0.5, 0) << QPointF(0.75 * w, 0.5 * h)
                 << QPointF(0.25 * w + 0.5, h);
        break;
    case ArrowDown:
        triangle << QPointF(0, 0.25 * h + 0.5) << QPointF(0.5 * w, 0.75 * h)
                 << QPointF(w, 0.25 * h + 0.5);
        break;
    case ArrowUp:
        triangle << QPointF(0, 0.75 * h) << QPointF(0.5 * w, 0.25 * h - 0.5)
                 << QPointF(w, int(0.75 * h));
        break;
    }
    painter.setPen(Qt::NoPen);
    painter.setBrush(color);
    painter.drawPolygon(triangle);
    return image;
}
