#include "QBaseSubtitleItemWgt.h"

#include <QMouseEvent>

QBaseSubtitleItemWgt::QBaseSubtitleItemWgt(QWidget *parent)
    : QVXWidget(parent)
{
    setBackgrounColor(m_normalColor);
    setMouseTracking(true);
}

void QBaseSubtitleItemWgt::setWgtColor(const QColor &normal, const QColor &hover,
                                       const QColor &selected, const QColor &)
{
    m_normalColor = normal;
    m_hoverColor = hover;
    m_selectedColor = selected;
    setBackgrounColor(normal);
}

void QBaseSubtitleItemWgt::enterEvent(QEvent *event)
{
    QVXWidget::enterEvent(event);
    setBackgrounColor(m_hoverColor);
}

void QBaseSubtitleItemWgt::leaveEvent(QEvent *event)
{
    QVXWidget::leaveEvent(event);
    setBackgrounColor(m_normalColor);
}

void QBaseSubtitleItemWgt::mousePressEvent(QMouseEvent *event)
{
    QVXWidget::mousePressEvent(event);
    if (event->button() != Qt::LeftButton)
        return;
    setBackgrounColor(m_selectedColor);
    emit emitSelectItem();
}
