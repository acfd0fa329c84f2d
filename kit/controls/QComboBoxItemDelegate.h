#pragma once

#include "QBaseIconListDelegate.h"

/// Rows in the popup of a `QVXSDComboBox`: icon and text. Colour and text colour of the selected
/// row, text margins and alignment are those of the base class.
class QComboBoxItemDelegate : public QBaseIconListDelegate
{
    Q_OBJECT

public:
    explicit QComboBoxItemDelegate(QObject *parent = nullptr);

    void setItemHeight(int height);
    void setItemBgColor(QColor color) { m_itemBgColor = color; }
    void setItemTextColor(QColor color) { m_itemTextColor = color; }
    /// Both colours need `setShowItemSelectColor`: the selected one then marks the box's current
    /// item, the hover one the row under the mouse.
    void setItemHoverColor(QColor color) { m_itemHoverColor = color; }
    void setShowItemSelectColor(bool show) { m_showItemSelectColor = show; }
    /// Place in the row; y -1 centres the icon.
    void setIconLocation(QRect location) { m_iconLocation = location; }
    void setTextDrawFollowIcon(bool follow) { m_textFollowsIcon = follow; }

    void paint(QPainter *painter, const QStyleOptionViewItem &option,
               const QModelIndex &index) const override;
    QSize sizeHint(const QStyleOptionViewItem &option, const QModelIndex &index) const override;

public slots:
    void changeIndex(int index) { m_currentIndex = index; }

protected:
    QImage getDrawImage(const QModelIndex &index) const override;
    QRect getImgDrawRect(const QStyleOptionViewItem &option,
                         const QModelIndex &index) const override;
    void drawItemText(QPainter *painter, const QStyleOptionViewItem &option,
                      const QModelIndex &index) const override;
    void DrawItemBackground(QPainter *painter, const QStyleOptionViewItem &option,
                            const QModelIndex &index) const override;
    QColor itemBgColor(const QModelIndex &index) const override;

private:
    int m_itemHeight = 25;
    QColor m_itemBgColor;
    QColor m_itemHoverColor;
    QColor m_itemTextColor;
    bool m_showItemSelectColor = false;
    int m_currentIndex = 0;
    QRect m_iconLocation{5, -1, 20, 20};
    bool m_textFollowsIcon = true;
};
