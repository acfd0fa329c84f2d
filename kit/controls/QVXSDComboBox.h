#pragma once

#include "DrawnComboBox.h"

class QComboBoxItemDelegate;
class QVXComboboxStyle;

/// The combo box that most of the application uses. Its popup is Qt's list with rows drawn by a
/// delegate.
class QVXSDComboBox : public DrawnComboBox
{
    Q_OBJECT

public:
    explicit QVXSDComboBox(QWidget *parent = nullptr);
    ~QVXSDComboBox() override;

    /// Shows the line edit of an editable box, and the popup's scroll bar when it is needed.
    void InitMacStyle();

    /// Of the closed box and its line edit; the popup has colours of its own.
    void setTextColor(QColor color);
    void setTextColor(QColor normal, QColor hover, QColor pressed, QColor disabled);

    void setItemTextColor(QColor text, QColor selectedText);
    void setItemBgColor(QColor color);
    void setItemSelectedColor(QColor color);
    void setItemTextMargins(int left, int top, int right, int bottom);
    void setItemHeight(int height);
    void setItemFont(const QFont &font);
    /// Of the popup, which is never narrower than the box.
    void setItemWidth(int width);
    void setItemBorder(int width, QColor color);

    QComboBoxItemDelegate *comboBoxItemDelegate() const { return m_delegate; }

protected:
    QColor lineEditColor() const override;

private:
    QComboBoxItemDelegate *m_delegate;  // child
    QVXComboboxStyle *m_style;          // child
    QColor m_textColor{Qt::black};
    QColor m_disabledTextColor{Qt::black};
};
