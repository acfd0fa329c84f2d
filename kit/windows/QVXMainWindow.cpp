#include "QVXMainWindow.h"

QVXMainWindow::QVXMainWindow(QWidget *parent)
    : QMainWindow(parent)
    , QBaseDrawWidget(this, DrawMainWindow)
{
}

bool QVXMainWindow::event(QEvent *event)
{
    return eventDraw(event) || QMainWindow::event(event);
}

void QVXMainWindow::paintEvent(QPaintEvent *event)
{
    QMainWindow::paintEvent(event);
    QBaseDrawWidget::paintEvent(event);
}

void QVXMainWindow::showEvent(QShowEvent *event)
{
    QMainWindow::showEvent(event);
    QBaseDrawWidget::showEvent(event);
}

void QVXMainWindow::resizeEvent(QResizeEvent *event)
{
    QMainWindow::resizeEvent(event);
    QBaseDrawWidget::resizeEvent(event);
}

void QVXMainWindow::mousePressEvent(QMouseEvent *event)
{
    QMainWindow::mousePressEvent(event);
    QBaseDrawWidget::mousePressEvent(event);
}

void QVXMainWindow::mouseMoveEvent(QMouseEvent *event)
{
    QMainWindow::mouseMoveEvent(event);
    QBaseDrawWidget::mouseMoveEvent(event);
}

void QVXMainWindow::mouseReleaseEvent(QMouseEvent *event)
{
    QMainWindow::mouseReleaseEvent(event);
    QBaseDrawWidget::mouseReleaseEvent(event);
}
