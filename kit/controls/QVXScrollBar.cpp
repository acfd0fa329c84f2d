#include "QVXScrollBar.h"

#include "QVXScrollBarStyle.h"

QVXScrollBar::QVXScrollBar(QWidget *parent)
    : QScrollBar(parent)
{
    InitScrollBar();
}

QVXScrollBar::QVXScrollBar(Qt::Orientation orientation, QWidget *parent)
    : QScrollBar(orientation, parent)
{
    setOrientation(orientation);
    InitScrollBar();
}

void QVXScrollBar::InitScrollBar()
{
    setWindowFlags(Qt::FramelessWindowHint);
    setAttribute(Qt::WA_TranslucentBackground);
    m_style = new QVXScrollBarStyle(this);
    setStyle(m_style);
}

void QVXScrollBar::setOrientation(Qt::Orientation orientation)
{
    QScrollBar::setOrientation(orientation);
    setMinimumSize(0, 0);
    setMaximumSize(QWIDGETSIZE_MAX, QWIDGETSIZE_MAX);
    if (orientation == Qt::Vertical)
        setFixedWidth(10);
    else
        setFixedHeight(10);
}

void QVXScrollBar::setStyleAttribute(const QVXScrollBarStyleAttribute &attribute)
{
    m_style->attribute() = attribute;
}

QVXScrollBarStyleAttribute QVXScrollBar::styleAttribute() const
{
    return m_style->attribute();
}
