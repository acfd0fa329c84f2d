#include "QVXBaseProgress.h"

#include "QBaseImageDraw.h"
#include "QVeAnyUtiliy.h"

#include <QPainter>

#include <algorithm>

namespace {

constexpr double kDisabledOpacity = 0.4;

}  // namespace

QVXBaseProgress::QVXBaseProgress(QWidget *parent)
    : QWidget(parent)
{
}

void QVXBaseProgress::setRange(double minimum, double maximum)
{
    m_minimum = minimum;
    m_maximum = std::max(minimum, maximum);
    setValue(m_value);
    update();
}

void QVXBaseProgress::setValue(double value)
{
    value = std::clamp(value, m_minimum, m_maximum);
    if (QVeAnyUtiliy::equalDouble(value, m_value))
        return;
    m_value = value;
    update();
    emit valueChanged(m_value);
}

void QVXBaseProgress::setTopImage(const QString &file)
{
    const QImage image(file);
    if (!image.isNull())
        m_fill = image;
    update();
}

void QVXBaseProgress::setBottomImage(const QString &file)
{
    const QImage image(file);
    if (!image.isNull())
        m_track = image;
    update();
}

void QVXBaseProgress::setInsets(int start, int end)
{
    m_startInset = start;
    m_endInset = end;
    update();
}

double QVXBaseProgress::valuePosition() const
{
    const double range = m_maximum - m_minimum;
    const double part = range > 0 ? (m_value - m_minimum) / range : 0;
    return m_startInset + part * (width() - m_startInset - m_endInset);
}

void QVXBaseProgress::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    drawBar(painter, m_track, width() - m_endInset);
    if (!isEnabled())
        painter.setOpacity(kDisabledOpacity);
    drawBar(painter, m_fill, qRound(valuePosition()));
}

void QVXBaseProgress::drawBar(QPainter &painter, const QImage &image, int end) const
{
    const int height = image.height() / 2;
    const QRect bar(m_startInset, (this->height() - height) / 2, end - m_startInset, height);
    if (!image.isNull() && !bar.isEmpty())
        QBaseImageDraw::drawBtnImageBg(painter, bar, image, true);
}
