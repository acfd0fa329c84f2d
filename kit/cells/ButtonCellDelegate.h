#pragma once

#include "CellCheckBox.h"

#include <QMap>
#include <QStyledItemDelegate>

class QDelegateControl;

/// What the delegates have in common that draw image buttons and a check box into cells: which
/// ones, and what the mouse does there. That state is the delegate's, so that it serves one view
/// only.
class ButtonCellDelegate : public QStyledItemDelegate
{
public:
    using QStyledItemDelegate::QStyledItemDelegate;

    /// The buttons of one column; they stay the caller's and replace earlier ones of that column.
    bool addButtonWidget(QDelegateControl *control);
    void removeColumnWidget(int column) { m_controls.remove(column); }

    virtual void setHoverRow(int row) { m_hoverRow = row; }
    int hoverRow() const { return m_hoverRow; }
    void setMouseInCtrlRect(bool inside) { m_mouseInCtrlRect = inside; }
    bool mouseInCtrlRect() const { return m_mouseInCtrlRect; }
    void setMouseState(int state) { m_mouseState = state; }
    int getMouseState() const { return m_mouseState; }
    void setMousePoint(QPoint point) { m_mousePoint = point; }
    QPoint getMousePoint() const { return m_mousePoint; }

    void setCheckboxEnable(bool enable) { m_checkboxEnabled = enable; }
    bool checkboxEnable() const { return m_checkboxEnabled; }
    void setCheckboxImage(QString unchecked, QString partially, QString checked);
    const QImage *unCheckedImage() const { return m_checkBox.image(Qt::Unchecked); }
    const QImage *partiallyImage() const { return m_checkBox.image(Qt::PartiallyChecked); }
    const QImage *checkedImage() const { return m_checkBox.image(Qt::Checked); }
    void setCheckboxPos(QPoint position) { m_checkBox.setPosition(position); }
    QPoint checkboxPos() const { return m_checkBox.position(); }
    /// By how much the area that takes clicks is larger than the box.
    void setCheckboxOffest(int all);
    void setCheckboxOffest(int left, int top, int right, int bottom);
    void getCheckboxOffest(int &left, int &top, int &right, int &bottom) const;

protected:
    QMap<int, QDelegateControl *> m_controls;  // by column, not owned
    int m_hoverRow = -1;
    QPoint m_mousePoint;
    bool m_mouseInCtrlRect = false;
    int m_mouseState = 0;  // as QVXStyleButton::BtnState
    CellCheckBox m_checkBox;
    bool m_checkboxEnabled = true;
};
