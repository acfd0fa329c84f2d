#include "QVXComboBoxItem.h"

#include <QListWidget>
#include <QPainter>

QVXComboBoxItem::QVXComboBoxItem(QWidget *parent, QListWidgetItem *item)
    : QWidget(parent)
    , QVXBaseRectImageDraw(this)
    , m_item(item)
{
    setDrawTextMargins(5, 0, 0, 0);
    setMouseTracking(true);  // for the list, which gets the moves from here
}

void QVXComboBoxItem::setItemAttribute(const QComboBoxItemAttribute &attribute)
{
    m_attribute = attribute;
    setAlignment(attribute.alignment);
    update();
}

int QVXComboBoxItem::index() const
{
    const QListWidget *list = m_item ? m_item->listWidget() : nullptr;
    return list ? list->row(m_item) : -1;
}

int QVXComboBoxItem::calcItemWidth(QString text, QFont font) const
{
    return QFontMetrics(font).horizontalAdvance(text) + drawTextMargins().left() +
           drawTextMargins().right() + 1;
}

void QVXComboBoxItem::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    const QListWidget *list = m_item ? m_item->listWidget() : nullptr;
    const bool current = list && list->currentItem() == m_item;
    if (current != m_current) {
        m_current = current;
        setCheckState(current);  // the text takes the pressed colour
    }
    setBtnMode(current || m_attribute.hoverColorSet);
    QColor background = m_attribute.backgroundColor;
    if (current)
        background = m_attribute.selectedColor;
    else if (m_hovered && m_attribute.hoverColorSet)
        background = m_attribute.hoverColor;
    painter.fillRect(rect(), background);
    drawSpacing(painter);

    if (m_item) {
        setDrawText(m_item->text());
        drawIcon(painter);
        drawRectText(painter);
    }
    if (m_separatorHeight > 0)
        painter.fillRect(1, height() - m_separatorHeight, width() - 2, m_separatorHeight,
                         m_attribute.separatorColor);
}

void QVXComboBoxItem::drawSpacing(QPainter &painter) const
{
    const int row = index();
    const int spacing = m_attribute.spacing;
    if (row < 0 || spacing < 1)
        return;
    const int above = spacing / 2;
    const int below = (spacing + 1) / 2;
    if (row > 0)
        painter.fillRect(0, 0, width(), above, m_attribute.spacingColor);
    if (row + 1 < m_item->listWidget()->count())
        painter.fillRect(0, height() - below - m_separatorHeight, width(), below,
                         m_attribute.spacingColor);
}

void QVXComboBoxItem::mousePressEvent(QMouseEvent *event)
{
    mousePressEventDraw(event);
    QWidget::mousePressEvent(event);
}

void QVXComboBoxItem::mouseReleaseEvent(QMouseEvent *event)
{
    mouseReleaseEventDraw(event);
    QWidget::mouseReleaseEvent(event);
}

void QVXComboBoxItem::enterEvent(QEvent *event)
{
    enterEventDraw(event);
    m_hovered = true;
    update();
}

void QVXComboBoxItem::leaveEvent(QEvent *event)
{
    leaveEventDraw(event);
    m_hovered = false;
    update();
}

void QVXComboBoxItem::changeEvent(QEvent *event)
{
    changeEventDraw(event);
    QWidget::changeEvent(event);
}

void QVXComboBoxItem::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    if (!m_widget)
        return;
    const QPoint place = m_attribute.widgetPosition;
    m_widget->move(place.x() < 0 ? 2 : place.x(),
                   place.y() < 0 ? (height() - m_widget->height()) / 2 : place.y());
}
