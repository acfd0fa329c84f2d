#include "QVXColorButtonEx.h"

#include <QPainter>

QVXColorButtonEx::QVXColorButtonEx(QWidget *parent)
    : QVXBaseButton(parent)
{
}

void QVXColorButtonEx::setColor(int color)
{
    m_color = color;
    update();
}

void QVXColorButtonEx::paintEvent(QPaintEvent *event)
{
    QVXBaseButton::paintEvent(event);
    QPainter(this).fillRect(rect().adjusted(2, 2, -2, -2), converColor(m_color));
}
