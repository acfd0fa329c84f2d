#include "QTimeTickView.h"

#include "QTimelinePrivate.h"

#include <QMetaMethod>
#include <QPainter>

#include <algorithm>
#include <array>
#include <cmath>

namespace {

/// Seconds between two labels, from far to close.
constexpr std::array<double, 26> kSteps = {7200, 5400, 3600, 1800, 1200, 600,  300,  150,  120,
                                           60,   30,   20,   10,   5,    3,    2,    1,    0.5,
                                           0.3,  0.2,  0.1,  0.05, 0.03, 0.02, 0.01, 0.005};
/// A distance only just above a step still takes the next smaller one.
constexpr double kStepMargin = 1.01;
constexpr double kLongestTick = kSteps.front() * kStepMargin;
constexpr double kShortestTick = kSteps.back();
constexpr double kMicroseconds = 1000000.0;  // in a second
constexpr int kHiddenTicks = 5;              // left of the view, whose labels reach into it
constexpr int kManyTicksPx = 140;            // from here on there are nine minor ticks, not four

}  // namespace

QTimeTickView::QTimeTickView(QWidget *parent)
    : QWidget(parent)
{
    QPalette colors = palette();
    colors.setColor(QPalette::Active, QPalette::Window, QColor(31, 36, 42));
    colors.setColor(QPalette::Active, QPalette::WindowText, QColor(167, 177, 183));
    colors.setColor(QPalette::Active, QPalette::Link, QColor(78, 89, 96));
    colors.setColor(QPalette::Inactive, QPalette::Link, QColor(101, 93, 111));
    colors.setColor(QPalette::Disabled, QPalette::Link, QColor(78, 89, 96));
    setPalette(colors);
    QFont labels = font();
    labels.setPixelSize(9);
    setFont(labels);
    applyScale(m_scale);
}

void QTimeTickView::applyScale(double scale)
{
    scale = std::clamp(scale, getMixScale(), getMaxScale());
    const double wanted = std::min(m_defaultTickTime / scale, kLongestTick);
    const auto step = std::find_if(kSteps.begin(), kSteps.end(),
                                   [=](double seconds) { return wanted > seconds * kStepMargin; });
    m_scale = scale;
    m_step = step == kSteps.end() ? wanted : *step;
    m_tickPixels = m_defaultTickPixels * m_step / wanted;
    emit emitScaleSencondPixelChange();
    update();
}

void QTimeTickView::setScaleRatio(double scale)
{
    applyScale(scale);
}

double QTimeTickView::getMixScale() const
{
    return m_defaultTickTime / kLongestTick;
}

double QTimeTickView::getMaxScale() const
{
    return m_defaultTickTime / kShortestTick;
}

double QTimeTickView::getScaleSecondPixel() const
{
    return m_tickPixels / m_step;
}

void QTimeTickView::setDefaultTickTime(qint64 time)
{
    if (time < 1)
        return;
    m_defaultTickTime = time / kMicroseconds;
    applyScale(m_scale);
}

qint64 QTimeTickView::getDefaultTickTime() const
{
    return qint64(m_defaultTickTime * kMicroseconds);
}

void QTimeTickView::setDefaultTickPixel(int pixels)
{
    if (pixels < 1)
        return;
    m_defaultTickPixels = pixels;
    applyScale(m_scale);
}

void QTimeTickView::silderValueChange(int min, int max, int mid, int value)
{
    const double lowest = std::log(getMixScale());
    const double highest = std::log(getMaxScale());
    double logarithm = 0.0;  // a slider without one of its halves stands at scale 1
    if (value >= mid && max != mid)
        logarithm = (value - mid) * highest / (max - mid);
    else if (value < mid && mid != min)
        logarithm = lowest - lowest * (value - min) / (mid - min);
    applyScale(std::exp(logarithm));
}

int QTimeTickView::getScaleSilderValue(int min, int max, int mid, double scale) const
{
    const double lowest = std::log(getMixScale());
    const double highest = std::log(getMaxScale());
    const double logarithm = std::clamp(std::log(scale), lowest, highest);
    if (logarithm > 0)
        return int(mid + logarithm * (max - mid) / highest);
    if (logarithm < 0)
        return int(min + (mid - min) * (logarithm - lowest) / -lowest);
    return mid;
}

void QTimeTickView::setFixedTimeLenght(qint64 length)
{
    if (length == m_fixedTimeLength)
        return;
    m_fixedTimeLength = length;
    fiexdTimeChange();
    emit emitFixedTimeChange();
}

void QTimeTickView::fiexdTimeChange()
{
    const int room = width() - m_fixedTimeOffset;
    if (m_fixedTimeLength < 1 || room < 1)
        return;
    m_defaultTickTime = m_fixedTimeLength / kMicroseconds / (double(room) / m_defaultTickPixels);
    applyScale(m_scale);
}

void QTimeTickView::setTickLineHeight(int minorHeight, int majorHeight)
{
    m_minorTickHeight = minorHeight;
    m_majorTickHeight = majorHeight;
}

void QTimeTickView::setStartValue(int value)
{
    m_startValue = value;
    update();
}

void QTimeTickView::resizeEvent(QResizeEvent *event)
{
    QWidget::resizeEvent(event);
    fiexdTimeChange();
}

void QTimeTickView::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    fiexdTimeChange();
}

void QTimeTickView::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), palette().color(QPalette::Active, QPalette::Window));
    drawTick(&painter);
    painter.setPen(palette().color(QPalette::Disabled, QPalette::Link));
    painter.drawLine(0, height() - 1, width(), height() - 1);
}

void QTimeTickView::drawTick(QPainter *painter) const
{
    if (!painter)
        return;
    const QColor minorColor = palette().color(QPalette::Active, QPalette::Link);
    const QColor majorColor = palette().color(QPalette::Inactive, QPalette::Link);
    const QColor textColor = palette().color(QPalette::Active, QPalette::WindowText);
    const qint64 stepMs = qint64(m_step * 1000 + 0.01);
    const int parts = m_tickPixels > kManyTicksPx ? 10 : 5;
    const int bottom = height() - 1;

    qint64 tick = qint64(m_startValue / m_tickPixels - kHiddenTicks);
    for (double x = tick * m_tickPixels - m_startValue; x < width() + m_tickPixels;
         x += m_tickPixels, ++tick) {
        const int major = int(x);
        const int previous = int(x - m_tickPixels);
        painter->setPen(minorColor);
        paintTick(painter, QPoint(previous, bottom), QPoint(major, bottom), parts,
                  m_minorTickHeight);
        painter->setPen(majorColor);
        painter->drawLine(major, bottom, major, height() - m_majorTickHeight);
        if (tick < 0)
            continue;
        painter->setPen(textColor);
        painter->drawText(major, height() - m_tickTextBottomGap,
                          QTimelinePrivate::timeConvertSting(tick * stepMs * 1000));
    }
}

bool QTimeTickView::isZoomedByWheel() const
{
    return isSignalConnected(QMetaMethod::fromSignal(&QTimeTickView::emitZoomIn));
}

void QTimeTickView::paintTick(QPainter *painter, QPoint from, QPoint to, int count,
                              int height) const
{
    for (int part = 1; part < count; ++part) {
        const int x = from.x() + (to.x() - from.x()) * part / count;
        painter->drawLine(x, from.y(), x, from.y() - height);
    }
}
