#include "QToolTipWgt.h"

#include "ToolTipDlg.h"

#include <QScreen>
#include <QTimer>

#include <algorithm>

QToolTipWgt::QToolTipWgt(QWidget *parent)
    : QVXWidget(parent)
{
    Init();
}

void QToolTipWgt::Init()
{
    delete m_timer;
    m_timer = new QTimer(this);
    connect(m_timer, &QTimer::timeout, this, &QToolTipWgt::timerStop);
}

ToolTipDlg *QToolTipWgt::tipDlg()
{
    if (!m_tip)
        m_tip = new ToolTipDlg(this);
    return m_tip;
}

void QToolTipWgt::showToolTip()
{
    ToolTipDlg *tip = tipDlg();
    tip->setText(m_text);
    // Beside the corner, so that the box never lies under the mouse.
    const QPoint corner = mapToGlobal(QPoint(0, 0));
    const QRect screen = this->screen()->availableGeometry();
    QPoint place = corner + QPoint(width() - 5, height());
    place.setX(std::min(place.x(), screen.right() + 1 - tip->width()));
    if (place.y() + tip->height() > screen.bottom() + 1)
        place.setY(corner.y() - tip->height());
    tip->move(place);
    m_timer->stop();
    tip->show();
}

void QToolTipWgt::timerStop()
{
    m_timer->stop();
    if (m_tip)
        m_tip->close();
}

void QToolTipWgt::mousePressEvent(QMouseEvent *event)
{
    QVXWidget::mousePressEvent(event);
    timerStop();
}

void QToolTipWgt::enterEvent(QEvent *event)
{
    QVXWidget::enterEvent(event);
    showToolTip();
}

void QToolTipWgt::leaveEvent(QEvent *event)
{
    QVXWidget::leaveEvent(event);
    timerStop();
}

void QToolTipWgt::hideEvent(QHideEvent *event)
{
    QVXWidget::hideEvent(event);
    timerStop();
}
