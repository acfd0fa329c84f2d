#include "QVXMenuStyle.h"

#include "QBaseImageDraw.h"

#include <QComboBox>
#include <QPainter>
#include <QStyleOptionButton>
#include <QStyleOptionMenuItem>

#include <algorithm>

namespace {

bool isSelected(const QStyleOptionMenuItem &item)
{
    return (item.state & QStyle::State_Selected) && (item.state & QStyle::State_Enabled);
}

bool isExclusive(const QStyleOptionMenuItem &item)
{
    return item.checkType == QStyleOptionMenuItem::Exclusive;
}

/// A rectangle of the left-to-right layout as it stands in the item.
QRect placed(const QStyleOptionMenuItem &item, const QRect &rect)
{
    return QStyle::visualRect(item.direction, item.rect, rect);
}

/// Width of the column for icons and check marks.
int markWidth(const QStyleOptionMenuItem &item, const QWidget *widget)
{
    if (qobject_cast<const QComboBox *>(widget))
        return item.icon.isNull() ? 0 : item.maxIconWidth;
    return std::max(item.maxIconWidth, 20);
}

void drawCentred(QPainter *painter, const QRect &rect, const QImage &image)
{
    const QSize size = image.size() / 2;
    QRect target(QPoint(), size.boundedTo(rect.size()));
    target.moveTo(rect.left() + (rect.width() - target.width()) / 2,
                  rect.top() + (rect.height() - target.height()) / 2);
    QBaseImageDraw::drawImage(*painter, target, QRect(QPoint(), size), image);
}

}  // namespace

void QVXMenuStyle::drawPrimitive(PrimitiveElement element, const QStyleOption *option,
                                 QPainter *painter, const QWidget *widget) const
{
    if (element != PE_FrameMenu) {
        FusionProxyStyle::drawPrimitive(element, option, painter, widget);
        return;
    }
    painter->save();
    if (m_attribute.backgroundImage.isNull())
        painter->fillRect(option->rect, m_attribute.frameColor);
    else
        QBaseImageDraw::drawBtnImageBg(*painter, option->rect, m_attribute.backgroundImage, true);
    painter->restore();
}

void QVXMenuStyle::drawControl(ControlElement element, const QStyleOption *option,
                               QPainter *painter, const QWidget *widget) const
{
    if (element == CE_MenuEmptyArea) {
        painter->fillRect(option->rect, m_attribute.areaColor);
    } else if (element == CE_MenuItem) {
        if (const auto *item = qstyleoption_cast<const QStyleOptionMenuItem *>(option)) {
            painter->save();
            _DrawMenuItem(*item, painter, widget);
            painter->restore();
        }
    } else {
        FusionProxyStyle::drawControl(element, option, painter, widget);
    }
}

int QVXMenuStyle::pixelMetric(PixelMetric metric, const QStyleOption *option,
                              const QWidget *widget) const
{
    switch (metric) {
    case PM_MenuHMargin:
    case PM_MenuVMargin:
        return 0;
    case PM_MenuPanelWidth:
        return m_attribute.frameWidth;
    case PM_SmallIconSize:
        return m_attribute.iconSize;
    default:
        return FusionProxyStyle::pixelMetric(metric, option, widget);
    }
}

QSize QVXMenuStyle::sizeFromContents(ContentsType type, const QStyleOption *option,
                                     const QSize &size, const QWidget *widget) const
{
    const auto *item = qstyleoption_cast<const QStyleOptionMenuItem *>(option);
    if (type != CT_MenuItem || !item || (m_attribute.itemWidth < 1 && m_attribute.itemHeight < 1))
        return FusionProxyStyle::sizeFromContents(type, option, size, widget);

    int width = 10;
    int height = 2;
    if (item->menuItemType != QStyleOptionMenuItem::Separator) {
        width = size.width();
        height = item->fontMetrics.height() + 8;
        if (!item->icon.isNull()) {
            const int icon = proxy()->pixelMetric(PM_SmallIconSize);
            height = std::max(height, item->icon.actualSize(QSize(icon, icon)).height() + 4);
        }
    }
    if (item->text.contains(QLatin1Char('\t')))
        width += 32;
    if (item->menuHasCheckableItems && item->maxIconWidth < 20)
        width += 20 - item->maxIconWidth;
    if (item->maxIconWidth >= 1)
        width += item->maxIconWidth + 6;
    width += 52;
    if (item->menuHasCheckableItems || item->maxIconWidth >= 1)
        width += 2;
    return QSize(m_attribute.itemWidth >= 1 ? m_attribute.itemWidth : width,
                 m_attribute.itemHeight >= 1 ? m_attribute.itemHeight : height);
}

QColor QVXMenuStyle::mergedColors(const QColor &a, const QColor &b, int factor)
{
    const auto mix = [factor](int first, int second) {
        return first * factor / 100 + second * (100 - factor) / 100;
    };
    QColor color = a;
    color.setRed(mix(a.red(), b.red()));
    color.setGreen(mix(a.green(), b.green()));
    color.setBlue(mix(a.blue(), b.blue()));
    return color;
}

QColor QVXMenuStyle::inkColor(const QStyleOptionMenuItem &item) const
{
    return isSelected(item) ? m_attribute.itemTextSelectColor : m_attribute.itemTextColor;
}

void QVXMenuStyle::_DrawMenuItem(const QStyleOptionMenuItem &item, QPainter *painter,
                                 const QWidget *widget) const
{
    painter->fillRect(item.rect, m_attribute.itemColor);
    if (item.menuItemType == QStyleOptionMenuItem::Separator) {
        drawSeparator(item, painter);
        return;
    }
    if (isSelected(item))
        painter->fillRect(item.rect, m_attribute.itemSelectColor);
    if (!qobject_cast<const QComboBox *>(widget))
        drawCheckState(item, painter, widget);
    if (!(item.state & State_Enabled))
        painter->fillRect(item.rect, m_attribute.itemDisabledColor);
    drawIcon(item, painter, widget);
    drawMenuText(item, painter, widget);
    if (item.menuItemType == QStyleOptionMenuItem::SubMenu)
        drawArrow(item, painter);
}

void QVXMenuStyle::drawSeparator(const QStyleOptionMenuItem &item, QPainter *painter) const
{
    const QRect line = item.rect.adjusted(5, 0, -5, 0);
    int textWidth = 0;
    if (!item.text.isEmpty()) {
        painter->setFont(item.font);
        proxy()->drawItemText(painter, line, Qt::AlignLeft | Qt::AlignVCenter, item.palette,
                              item.state & State_Enabled, item.text, QPalette::Text);
        textWidth = item.fontMetrics.horizontalAdvance(item.text) + 5;
    }
    const int y = (item.rect.top() + item.rect.bottom()) / 2;
    painter->setPen(m_attribute.separatorColor);
    if (item.direction == Qt::RightToLeft)
        painter->drawLine(line.left(), y, line.right() - textWidth, y);
    else
        painter->drawLine(line.left() + textWidth, y, line.right(), y);
}

void QVXMenuStyle::drawCheckState(const QStyleOptionMenuItem &item, QPainter *painter,
                                  const QWidget *widget) const
{
    if (item.checkType == QStyleOptionMenuItem::NotCheckable)
        return;
    const int middle = (item.rect.top() + item.rect.bottom()) / 2;
    const QRect mark = placed(item, QRect(item.rect.left() + 7, middle - 6, 14, 14));
    if (isExclusive(item)) {
        if (!item.checked)
            return;
        if (!m_attribute.radioImage.isNull()) {
            drawCentred(painter, mark, m_attribute.radioImage);
            return;
        }
        painter->save();
        painter->setRenderHint(QPainter::Antialiasing);
        painter->setPen(Qt::NoPen);
        painter->setBrush(inkColor(item));
        painter->drawEllipse(mark.adjusted(4, 4, -4, -4));
        painter->restore();
        return;
    }

    if (!item.icon.isNull())
        return;  // the icon shows the state
    const QImage &image = item.checked ? m_attribute.checkedImage : m_attribute.uncheckedImage;
    if (!image.isNull()) {
        drawCentred(painter, mark, image);
        return;
    }
    QStyleOptionButton box;
    box.QStyleOption::operator=(item);
    box.rect = mark;
    if (item.checked)
        box.state |= State_On;
    proxy()->drawPrimitive(PE_IndicatorCheckBox, &box, painter, widget);
}

void QVXMenuStyle::drawIcon(const QStyleOptionMenuItem &item, QPainter *painter,
                            const QWidget *widget) const
{
    if (item.icon.isNull())
        return;
    QRect rect(item.rect.left() + 4, item.rect.top(), markWidth(item, widget), item.rect.height());
    rect = placed(item, rect);

    QIcon::Mode mode = QIcon::Disabled;
    if (item.state & State_Enabled)
        mode = item.state & State_Selected ? QIcon::Active : QIcon::Normal;
    const int side = proxy()->pixelMetric(PM_SmallIconSize, &item, widget);
    const auto *box = qobject_cast<const QComboBox *>(widget);
    const QPixmap pixmap = item.icon.pixmap(box ? box->iconSize() : QSize(side, side), mode,
                                            item.checked ? QIcon::On : QIcon::Off);

    painter->setPen(m_attribute.itemTextColor);
    if (item.checkType != QStyleOptionMenuItem::NotCheckable && item.checked) {
        QStyleOptionButton panel;
        panel.QStyleOption::operator=(item);
        if (item.state & State_Selected)
            panel.palette.setBrush(QPalette::Button, mergedColors(m_attribute.itemColor,
                                                                  m_attribute.itemSelectColor, 50));
        panel.state |= State_Sunken;
        panel.rect = rect;
        proxy()->drawPrimitive(PE_PanelButtonCommand, &panel, painter, widget);
    }
    const QSize size = pixmap.size() / pixmap.devicePixelRatio();
    painter->drawPixmap((rect.left() + rect.right()) / 2 - (size.width() - 1) / 2,
                        (rect.top() + rect.bottom()) / 2 - (size.height() - 1) / 2, pixmap);
}

void QVXMenuStyle::drawMenuText(const QStyleOptionMenuItem &item, QPainter *painter,
                                const QWidget *widget) const
{
    if (item.text.isEmpty())
        return;
    constexpr int kFlags = Qt::AlignLeft | Qt::AlignVCenter | Qt::TextSingleLine | Qt::TextDontClip;
    const int mnemonic = FusionProxyStyle::styleHint(SH_UnderlineShortcut, &item, widget)
                             ? Qt::TextShowMnemonic
                             : Qt::TextHideMnemonic;
    // Never etched, as Fusion would have it: a second text under the grey one only smears it.
    painter->setPen(item.state & State_Enabled ? inkColor(item)
                                               : m_attribute.itemTextDisabledColor);

    // The rectangle may be lower than a line: the text is centred on it and not clipped.
    const QRect rect = item.rect.adjusted(markWidth(item, widget) + 7, 8, -14 - item.tabWidth, -8);
    const int tab = item.text.indexOf(QLatin1Char('\t'));
    if (tab >= 0) {
        const QRect shortcut(QPoint(rect.right(), rect.top()),
                             QPoint(item.rect.right(), rect.bottom()));
        painter->drawText(placed(item, shortcut), kFlags, item.text.mid(tab + 1));
    }
    QFont font = item.font;
    if (item.menuItemType == QStyleOptionMenuItem::DefaultItem)
        font.setBold(true);
    painter->setFont(font);
    painter->drawText(placed(item, rect), kFlags | mnemonic, item.text.left(tab));
}

void QVXMenuStyle::drawArrow(const QStyleOptionMenuItem &item, QPainter *painter) const
{
    const int height = item.rect.height();
    const int side = (height - 4) / 2;
    const QRectF arrow =
        placed(item, QRect(item.rect.right() - 2 - side,
                           item.rect.top() + height / 2 - (height - 4) / 4, side, side));
    const bool leftwards = item.direction == Qt::RightToLeft;
    const QPointF triangle[] = {
        leftwards ? arrow.topRight() : arrow.topLeft(),
        QPointF(leftwards ? arrow.left() : arrow.right(), arrow.center().y()),
        leftwards ? arrow.bottomRight() : arrow.bottomLeft(),
    };
    painter->setRenderHint(QPainter::Antialiasing);
    painter->setPen(Qt::NoPen);
    painter->setBrush(inkColor(item));
    painter->drawConvexPolygon(triangle, 3);
}
