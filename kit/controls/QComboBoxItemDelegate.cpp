#include "QComboBoxItemDelegate.h"

#include <QIcon>
#include <QPainter>
#include <QWidget>

QComboBoxItemDelegate::QComboBoxItemDelegate(QObject *parent)
    : QBaseIconListDelegate(parent)
{
    setImageBgColor(Qt::transparent);
}

void QComboBoxItemDelegate::setItemHeight(int height)
{
    if (height >= 0)
        m_itemHeight = height;
}

void QComboBoxItemDelegate::paint(QPainter *painter, const QStyleOptionViewItem &option,
                                  const QModelIndex &index) const
{
    QStyleOptionViewItem row = option;
    row.state &= ~QStyle::State_HasFocus;
    painter->save();
    DrawBackground(painter, row, index);
    drawImage(painter, row, index);
    drawItemText(painter, row, index);
    painter->restore();
}

QSize QComboBoxItemDelegate::sizeHint(const QStyleOptionViewItem &option,
                                      const QModelIndex &index) const
{
    return index.isValid() ? QSize(100, m_itemHeight)
                           : QBaseIconListDelegate::sizeHint(option, index);
}

QColor QComboBoxItemDelegate::itemBgColor(const QModelIndex &index) const
{
    return m_showItemSelectColor && index.row() == m_currentIndex ? getSelectedBgColor()
                                                                  : m_itemBgColor;
}

void QComboBoxItemDelegate::DrawItemBackground(QPainter *painter,
                                               const QStyleOptionViewItem &option,
                                               const QModelIndex &index) const
{
    if (m_showItemSelectColor && (option.state & QStyle::State_Selected) &&
        index.row() != m_currentIndex)
        painter->fillRect(option.rect, m_itemHoverColor);
}

QImage QComboBoxItemDelegate::getDrawImage(const QModelIndex &index) const
{
    const QIcon icon = index.data(Qt::DecorationRole).value<QIcon>();
    if (icon.isNull())
        return QBaseIconListDelegate::getDrawImage(index);
    // Drawings without fixed sizes are rendered as large as they are shown, at double density.
    const QList<QSize> sizes = icon.availableSizes();
    return icon.pixmap(sizes.isEmpty() ? m_iconLocation.size() * 2 : sizes.last()).toImage();
}

QRect QComboBoxItemDelegate::getImgDrawRect(const QStyleOptionViewItem &option,
                                            const QModelIndex &) const
{
    QRect rect = m_iconLocation.translated(option.rect.topLeft());
    if (m_iconLocation.y() == -1)
        rect.moveTop(option.rect.top() + (option.rect.height() - rect.height()) / 2);
    return rect;
}

void QComboBoxItemDelegate::drawItemText(QPainter *painter, const QStyleOptionViewItem &option,
                                         const QModelIndex &index) const
{
    const QString text = index.data().toString();
    if (text.isEmpty())
        return;
    QRect rect = option.rect.marginsRemoved(drawTextMargins());
    if (m_textFollowsIcon && !getDrawImage(index).isNull())
        rect.setLeft(rect.left() + m_iconLocation.width() + 2 * m_iconLocation.x());
    painter->setRenderHint(QPainter::TextAntialiasing);
    if (option.widget)
        painter->setFont(option.widget->font());
    painter->setPen(option.state & QStyle::State_Selected ? getSelectTextColor() : m_itemTextColor);
    painter->drawText(rect, int(getAlignment()),
                      painter->fontMetrics().elidedText(text, Qt::ElideRight, rect.width()));
}
