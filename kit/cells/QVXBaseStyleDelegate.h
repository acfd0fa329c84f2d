#pragma once

#include "CellCheckBox.h"

#include <QColor>
#include <QMap>
#include <QStyledItemDelegate>

class IBaseChunk;
class QDelegateControl;
class QMouseEvent;
class QVXStyleButton;

/// Delegate of table views over `QBaseDetailsModel` rows: paints selected rows in its own colours,
/// an image check box in one column, a line under each cell and the image buttons of a column. The
/// mouse state lives in the delegate, so that it serves one view only.
class QVXBaseStyleDelegate : public QStyledItemDelegate
{
    Q_OBJECT

public:
    explicit QVXBaseStyleDelegate(QObject *parent = nullptr);

    void setSelectedBackgroundColor(QColor color) { m_selectedBgColor = color; }
    QColor getSelectedBackgroundColor() const { return m_selectedBgColor; }
    void setSelectedTextColor(QColor color) { m_selectedTextColor = color; }
    QColor getSelectedTextColor() const { return m_selectedTextColor; }
    void setBottomLineColor(QColor color) { m_bottomLineColor = color; }
    void setDrawBottomLine(bool draw) { m_drawBottomLine = draw; }

    /// The buttons of one column; they stay the caller's and replace earlier ones of that column.
    bool addButtonWidget(QDelegateControl *control);
    void removeColumnWidget(int column) { m_controls.remove(column); }

    void setHoverRow(int row);
    int hoverRow() const { return m_hoverRow; }
    void setMouseInCtrlRect(bool inside) { m_mouseInCtrlRect = inside; }
    bool mouseInCtrlRect() const { return m_mouseInCtrlRect; }
    void setMouseState(int state) { m_mouseState = state; }
    int getMouseState() const { return m_mouseState; }
    void setMousePoint(QPoint point) { m_mousePoint = point; }
    QPoint getMousePoint() const { return m_mousePoint; }

    void setCheckInColumn(int column) { m_checkColumn = column; }
    void setCheckboxEnable(bool enable) { m_checkboxEnabled = enable; }
    bool checkboxEnable() const { return m_checkboxEnabled; }
    void setCheckboxImage(QString unchecked, QString partially, QString checked);
    const QImage *unCheckedImage() const { return m_checkBox.image(Qt::Unchecked); }
    const QImage *partiallyImage() const { return m_checkBox.image(Qt::PartiallyChecked); }
    const QImage *checkedImage() const { return m_checkBox.image(Qt::Checked); }
    /// By how much the area that takes clicks is larger than the box.
    void setCheckboxOffest(int all);
    void setCheckboxOffest(int left, int top, int right, int bottom);
    void getCheckboxOffest(int &left, int &top, int &right, int &bottom) const;
    void setCheckboxPos(QPoint position) { m_checkBox.setPosition(position); }
    QPoint checkboxPos() const { return m_checkBox.position(); }
    int checkboxWidth() const { return m_checkBox.size().width(); }
    int checkboxHeight() const { return m_checkBox.size().height(); }
    void setCheckTextSpacing(int spacing) { m_checkTextSpacing = spacing; }

    void paint(QPainter *painter, const QStyleOptionViewItem &option,
               const QModelIndex &index) const override;
    bool editorEvent(QEvent *event, QAbstractItemModel *model, const QStyleOptionViewItem &option,
                     const QModelIndex &index) override;

signals:
    void clickWidgt(QModelIndex index);
    /// The user asks for this check state; the delegate itself never changes the record.
    void emitCheckStateChange(QModelIndex index, int state);

protected:
    virtual bool editorControlEvent(QEvent *event, QAbstractItemModel *model,
                                    const QStyleOptionViewItem &option, const QModelIndex &index);
    virtual void drawBottomLine(QPainter *painter, const QStyleOptionViewItem &option,
                                const QModelIndex &index) const;
    virtual void drawControl(QPainter *painter, const QStyleOptionViewItem &option,
                             const QModelIndex &index) const;
    virtual void DrawCheckbox(QPainter *painter, const QStyleOptionViewItem &option,
                              const QModelIndex &index) const;

    /// The buttons to draw in the row of `index`; null when there are none to draw.
    QDelegateControl *drawnControl(const QModelIndex &index) const;
    QDelegateControl *control(int column) const { return m_controls.value(column); }
    void setButtonState(QVXStyleButton *button, int state);
    /// The mouse is on a shown button. `clickable`: a release reaches the button's own signal.
    void mouseOnButton(QVXStyleButton *button, const QMouseEvent *event, const QModelIndex &index,
                       bool clickable, const QString &toolTip);

private:
    QColor m_selectedBgColor{254, 202, 113};
    QColor m_selectedTextColor{38, 38, 38};
    QColor m_bottomLineColor{28, 28, 28};
    bool m_drawBottomLine = true;

    QMap<int, QDelegateControl *> m_controls;  // by column, not owned
    int m_hoverRow = -1;
    QPoint m_mousePoint;
    bool m_mouseInCtrlRect = false;
    int m_mouseState = 0;  // as QVXStyleButton::BtnState

    CellCheckBox m_checkBox;
    bool m_checkboxEnabled = true;
    int m_checkColumn = -1;
    int m_checkTextSpacing = 5;
};
