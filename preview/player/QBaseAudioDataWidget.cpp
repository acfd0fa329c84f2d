#include "QBaseAudioDataWidget.h"

#include "QBaseImageDraw.h"

#include <QPainter>
#include <QPainterPath>
#include <QtEndian>

#include <algorithm>

using VX_MEDIA_COM::AudioDataAttribute;

namespace {

constexpr int kShownRate = 16000;

// Of a WAV file
constexpr int kLengthOffset = 40;
constexpr int kSamplesOffset = 44;

int fitting(int length, int size, int spacing)
{
    return (length + spacing) / std::max(size + spacing, 1);
}

}  // namespace

QBaseAudioDataWidget::QBaseAudioDataWidget(QWidget *parent)
    : QWidget(parent)
{
    resize(400, 100);
}

void QBaseAudioDataWidget::setAudioDataAttribute(const AudioDataAttribute &attribute)
{
    m_attribute = attribute;
    if (attribute.drawStyle == AudioDataAttribute::DrawLine)
        m_attribute.barSpacing = m_attribute.unitSpacing = 0;
}

void QBaseAudioDataWidget::setAudioLogo(const QImage &logo)
{
    m_logo = logo;
    update();
}

void QBaseAudioDataWidget::setBackgroundColor(const QColor &color)
{
    if (!color.isValid())
        return;
    m_background = color;
    update();
}

void QBaseAudioDataWidget::refreshTimer()
{
    if (m_sinceBars.isValid() && !m_sinceBars.hasExpired(m_refreshIntervalMs))
        return;
    m_hasNewData = true;
    update();
}

void QBaseAudioDataWidget::resizeChange()
{
    const int bars = fitting(width(), m_attribute.barWidth, m_attribute.barSpacing);
    m_levels.assign(std::size_t(std::max(bars, 0)), 0);
    m_peaks.assign(m_attribute.showPeak ? m_levels.size() : 0, Peak());
    m_units = fitting(height(), m_attribute.unitHeight, m_attribute.unitSpacing);
}

bool QBaseAudioDataWidget::setAudioData(unsigned char *data, int sps)
{
    update();
    if (!data) {
        m_hasNewData = false;
        std::fill(m_peaks.begin(), m_peaks.end(), Peak());
        return true;
    }
    qint64 count = qFromLittleEndian<quint32>(data + kLengthOffset) / 2;
    if (sps >= kShownRate)
        count = count * kShownRate / sps;
    m_hasNewData = true;
    if (count == 0) {
        std::fill(m_levels.begin(), m_levels.end(), 0);
        return true;
    }
    const bool quiet =
        VX_MEDIA_COM::TransData(reinterpret_cast<const unsigned short *>(data + kSamplesOffset),
                                int(count), m_levels.data(), int(m_levels.size()), m_units,
                                m_attribute.drawStyle == AudioDataAttribute::DrawLine);
    updatePeaks();
    return quiet;
}

int QBaseAudioDataWidget::barHeight(unsigned int level) const
{
    if (level == 0)
        return 0;
    return (m_attribute.unitHeight + m_attribute.unitSpacing) * int(level) -
           m_attribute.unitSpacing;
}

void QBaseAudioDataWidget::updatePeaks()
{
    for (std::size_t bar = 0; bar < m_peaks.size(); ++bar) {
        Peak &peak = m_peaks[bar];
        if (peak.height > 0) {
            ++peak.fall;
            peak.height -= m_attribute.peakAccelerate ? (peak.fall * peak.fall) >> 3 : 1;
        }
        const int height = barHeight(m_levels[bar]);
        if (peak.height < height)
            peak = {height, 0};
    }
}

void QBaseAudioDataWidget::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    painter.fillRect(rect(), m_background);
    if (!m_logo.isNull()) {
        const QSizeF size = QSizeF(m_logo.size()) / m_logo.devicePixelRatio();
        painter.drawImage(
            QPoint(int((width() - size.width()) / 2), int((height() - size.height()) / 2)), m_logo);
    }
    if (!m_hasNewData || m_attribute.drawStyle == AudioDataAttribute::DrawNothing)
        return;
    painter.setRenderHint(QPainter::Antialiasing);
    if (m_attribute.drawStyle == AudioDataAttribute::DrawLine)
        drawLine(painter);
    else
        drawBars(painter);
    m_hasNewData = false;
    m_sinceBars.start();
}

void QBaseAudioDataWidget::drawBars(QPainter &painter) const
{
    const int bottom = height() - 1;
    const int step = m_attribute.unitHeight + m_attribute.unitSpacing;
    for (std::size_t bar = 0; bar < m_levels.size(); ++bar) {
        const int x = (m_attribute.barWidth + m_attribute.barSpacing) * int(bar);
        for (int block = 0; block < int(m_levels[bar]); ++block) {
            const QRectF place(x, bottom - m_attribute.unitHeight - step * block,
                               m_attribute.barWidth, m_attribute.unitHeight);
            painter.fillPath(
                QBaseImageDraw::GetRoundedRectanglePath(place, m_attribute.cornerRadius),
                m_attribute.barColor);
        }
        if (!m_peaks.empty() && m_peaks[bar].height > 0)
            painter.fillRect(x, bottom - m_peaks[bar].height - 1, m_attribute.barWidth, 1,
                             m_attribute.peakColor);
    }
}

void QBaseAudioDataWidget::drawLine(QPainter &painter) const
{
    QPolygonF line;
    for (std::size_t bar = 0; bar < m_levels.size(); ++bar)
        line.append({double(m_attribute.barWidth) * bar,
                     double(height() - 1 - m_attribute.unitHeight * int(m_levels[bar]))});
    painter.setPen(QPen(m_attribute.barColor, m_attribute.barWidth));
    painter.drawPolyline(line);
}

void QBaseAudioDataWidget::resizeEvent(QResizeEvent *event)
{
    QWidget::resizeEvent(event);
    resizeChange();
}

void QBaseAudioDataWidget::showEvent(QShowEvent *event)
{
    QWidget::showEvent(event);
    resizeChange();
    update();
}
