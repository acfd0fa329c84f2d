#include "QProgressIndicator.h"

#include <QPainter>
#include <QTimerEvent>

#include <algorithm>

namespace {

constexpr int kSpokes = 12;
constexpr int kTickMs = 40;

}  // namespace

QProgressIndicator::QProgressIndicator(QWidget *parent)
    : QWidget(parent)
{
    resize(sizeHint());
}

void QProgressIndicator::setDisplayedWhenStopped(bool displayed)
{
    m_displayedWhenStopped = displayed;
    update();
}

void QProgressIndicator::setColor(const QColor &color)
{
    m_color = color;
    update();
}

void QProgressIndicator::startAnimation()
{
    m_running = true;
    if (isVisible())
        m_timer.start(kTickMs, this);
    update();
}

void QProgressIndicator::stopAnimation()
{
    m_running = false;
    m_timer.stop();
    update();
}

void QProgressIndicator::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    if (m_running)
        m_timer.start(kTickMs, this);
}

void QProgressIndicator::hideEvent(QHideEvent *event)
{
    QWidget::hideEvent(event);
    m_timer.stop();
}

void QProgressIndicator::timerEvent(QTimerEvent *event)
{
    if (event->timerId() != m_timer.timerId()) {
        QWidget::timerEvent(event);
        return;
    }
    m_spoke = (m_spoke + 1) % kSpokes;
    update();
}

void QProgressIndicator::paintEvent(QPaintEvent *)
{
    if (!m_running && !m_displayedWhenStopped)
        return;
    const double radius = std::min(width(), height()) / 2.0;
    const double length = radius * 0.5;
    const double thickness = radius * 0.17;
    QPainter painter(this);
    painter.setRenderHint(QPainter::Antialiasing);
    painter.setPen(Qt::NoPen);
    painter.translate(rect().width() / 2.0, rect().height() / 2.0);
    painter.rotate(m_spoke * 360.0 / kSpokes);
    for (int spoke = 0; spoke < kSpokes; ++spoke) {
        QColor color = m_color;
        color.setAlphaF(m_color.alphaF() * (kSpokes - spoke) / kSpokes);
        painter.setBrush(color);
        painter.drawRoundedRect(QRectF(-thickness / 2, -radius, thickness, length), thickness / 2,
                                thickness / 2);
        painter.rotate(-360.0 / kSpokes);
    }
}
