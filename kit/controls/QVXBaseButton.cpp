#include "QVXBaseButton.h"

#include <QMouseEvent>
#include <QPainter>
#include <QPointer>

QVXBaseButton::QVXBaseButton(QWidget *parent)
    : QPushButton(parent)
    , QVXBaseButtonDraw(this)
{
    // Return in a field of a dialog would else press the first button, which is the close button.
    setAutoDefault(false);
    setAttribute(Qt::WA_Hover);
}

void QVXBaseButton::paintEvent(QPaintEvent *event)
{
    if (!hasButtonImage()) {
        QPushButton::paintEvent(event);
        return;
    }
    QPainter painter(this);
    drawButton(painter);
}

void QVXBaseButton::enterEvent(QEvent *event)
{
    QPushButton::enterEvent(event);
    enterButton();
}

void QVXBaseButton::mousePressEvent(QMouseEvent *event)
{
    QPushButton::mousePressEvent(event);
    if (event->button() == Qt::LeftButton) {
        m_pressX = event->x();
        emit mouseDown(event, m_pressX);
    }
}

void QVXBaseButton::mouseReleaseEvent(QMouseEvent *event)
{
    // A slot of clicked() may delete the button.
    const QPointer<QVXBaseButton> alive(this);
    QPushButton::mouseReleaseEvent(event);
    if (alive && event->button() == Qt::LeftButton)
        emit mouseRelease(event, m_pressX);
}

void QVXBaseButton::mouseMoveEvent(QMouseEvent *event)
{
    QPushButton::mouseMoveEvent(event);
    if (event->buttons() & Qt::LeftButton)
        emit mouseMove(event, m_pressX);
}
