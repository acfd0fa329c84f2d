#include "QVXWidget.h"

QVXWidget::QVXWidget(QWidget *parent)
    : QVXWidget(parent, DrawChild)
{
}

QVXWidget::QVXWidget(QWidget *parent, dlgType type)
    : QWidget(parent)
    , QBaseDrawWidget(this, type)
{
}

bool QVXWidget::event(QEvent *event)
{
    return eventDraw(event) || QWidget::event(event);
}

void QVXWidget::paintEvent(QPaintEvent *event)
{
    QWidget::paintEvent(event);
    QBaseDrawWidget::paintEvent(event);
}

void QVXWidget::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    QBaseDrawWidget::showEvent(event);
}

void QVXWidget::resizeEvent(QResizeEvent *event)
{
    QWidget::resizeEvent(event);
    QBaseDrawWidget::resizeEvent(event);
}

void QVXWidget::mousePressEvent(QMouseEvent *event)
{
    QWidget::mousePressEvent(event);
    QBaseDrawWidget::mousePressEvent(event);
}

void QVXWidget::mouseMoveEvent(QMouseEvent *event)
{
    QWidget::mouseMoveEvent(event);
    QBaseDrawWidget::mouseMoveEvent(event);
}

void QVXWidget::mouseReleaseEvent(QMouseEvent *event)
{
    QWidget::mouseReleaseEvent(event);
    QBaseDrawWidget::mouseReleaseEvent(event);
}
