#pragma once

#include "QBaseDrawWidget.h"

/// A widget class of Qt that draws its own ground and, as a window, its frame. Every handler calls
/// that class first and the drawn side after it; only `event` asks the drawn side before Qt.
template <class Widget>
class DrawnWindow : public Widget, public QBaseDrawWidget
{
public:
    DrawnWindow(QWidget *parent, dlgType type)
        : Widget(parent)
        , QBaseDrawWidget(this, type)
    {
    }

protected:
    bool event(QEvent *event) override { return eventDraw(event) || Widget::event(event); }

    void paintEvent(QPaintEvent *event) override
    {
        Widget::paintEvent(event);
        QBaseDrawWidget::paintEvent(event);
    }

    void showEvent(QShowEvent *event) override
    {
        Widget::showEvent(event);
        QBaseDrawWidget::showEvent(event);
    }

    void resizeEvent(QResizeEvent *event) override
    {
        Widget::resizeEvent(event);
        QBaseDrawWidget::resizeEvent(event);
    }

    void mousePressEvent(QMouseEvent *event) override
    {
        Widget::mousePressEvent(event);
        QBaseDrawWidget::mousePressEvent(event);
    }

    void mouseMoveEvent(QMouseEvent *event) override
    {
        Widget::mouseMoveEvent(event);
        QBaseDrawWidget::mouseMoveEvent(event);
    }

    void mouseReleaseEvent(QMouseEvent *event) override
    {
        Widget::mouseReleaseEvent(event);
        QBaseDrawWidget::mouseReleaseEvent(event);
    }
};
