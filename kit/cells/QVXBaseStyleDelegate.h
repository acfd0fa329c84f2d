#pragma once

#include "ButtonCellDelegate.h"

#include <QColor>

class IBaseChunk;
class QDelegateControl;
class QMouseEvent;
class QVXStyleButton;

/// Delegate of table views over `QBaseDetailsModel` rows: paints selected rows in its own colours,
/// an image check box in one column, a line under each cell and the image buttons of a column.
class QVXBaseStyleDelegate : public ButtonCellDelegate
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

    /// -1 also gives the mouse its usual cursor back.
    void setHoverRow(int row) override;
    void setCheckInColumn(int column) { m_checkColumn = column; }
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

    int m_checkColumn = -1;
    int m_checkTextSpacing = 5;
};
