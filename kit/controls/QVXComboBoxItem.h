#pragma once

#include "QComboBoxItemAttribute.h"
#include "QVXBaseRectImageDraw.h"

#include <QWidget>

class QListWidgetItem;

/// One row in the popup of a `QVXComboBox`: background, spacing, icon, text and separator.
class QVXComboBoxItem : public QWidget, public QVXBaseRectImageDraw
{
    Q_OBJECT

public:
    /// `item` holds the text; it goes together with this widget.
    QVXComboBoxItem(QWidget *parent, QListWidgetItem *item);

    void setItemAttribute(const QComboBoxItemAttribute &attribute);
    void setWidgtPos(QPoint position) { m_attribute.widgetPosition = position; }

    /// A widget on the row, placed when the row is shown.
    void setWidgt(QWidget *widget) { m_widget = widget; }
    QWidget *getWidgt() const { return m_widget; }

    /// Line below the row; 0 for none.
    void setSeparatorHeight(int height) { m_separatorHeight = height; }
    int separatorHeight() const { return m_separatorHeight; }

    /// Row in its list, -1 without one.
    int index() const;
    int calcItemWidth(QString text, QFont font) const;

protected:
    void mousePressEvent(QMouseEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void enterEvent(QEvent *event) override;
    void leaveEvent(QEvent *event) override;
    void paintEvent(QPaintEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    void drawSpacing(QPainter &painter) const;

    QListWidgetItem *m_item;
    QComboBoxItemAttribute m_attribute;
    QWidget *m_widget = nullptr;  // child
    int m_separatorHeight = 0;
    bool m_hovered = false;
    bool m_current = false;
};
