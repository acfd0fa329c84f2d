#pragma once

#include "QDelegateStyleWidget.h"

#include <QModelIndex>
#include <QPoint>
#include <QPushButton>

/// An image button that stands in the cells of an item view or on the blocks of the timeline
/// without a widget for each of them: one button stays off screen, and its view paints it into
/// every cell and routes the mouse to it by geometry.
///
/// Pictures are strips of four cells side by side at double density: normal, hover, pressed,
/// disabled. The button takes the size of one cell.
class QVXStyleButton : public QPushButton
{
    Q_OBJECT

public:
    enum BtnState { Normal = 0, Hover = 1, Pressed = 2 };

    explicit QVXStyleButton(QWidget *parent = nullptr);

    /// False when the normal picture cannot be read. Without a selected picture the normal one
    /// serves selected rows, too.
    bool setButtonImage(QString normal, QString selected, bool nineGrid = false);
    bool setButtonImage(const QImage &normal, const QImage &selected, bool nineGrid = false);
    /// Chooses the picture of selected rows; call it before painting the button for a row.
    void SetBgSelected(bool selected);

    /// Paints the button as it looks in one row. Hover and press show while the mouse is in `rect`.
    void paintInCell(QPainter *painter, const QRect &rect, bool selected, bool enabled,
                     const QPoint &mouse);

    void setBtnState(int state) { m_state = state; }
    int getBtnState() const { return m_state; }
    void setColumn(int column) { m_column = column; }
    int getColumn() const { return m_column; }
    void setShow(bool show) { m_show = show; }
    bool isShow() const { return m_show; }
    /// Offset inside the cell, beyond what the layout gives; only table views need it enabled.
    void setPos(QPoint position) { m_position = position; }
    QPoint getPos() const { return m_position; }
    void setTableViewPosEnable(bool enable) { m_positionEnabled = enable; }
    bool getTableViewPosEnable() const { return m_positionEnabled; }

    void clickWidgt(const QModelIndex &index) { emit emitClickIndex(index); }

signals:
    void emitClickIndex(QModelIndex index);

private:
    QDelegateStyleWidget *m_style;  // child
    QDelegateStyleWidget::Cells m_normal;
    QDelegateStyleWidget::Cells m_selected;
    int m_column = -1;
    bool m_show = true;
    int m_state = Normal;
    QPoint m_position;
    bool m_positionEnabled = false;
};
