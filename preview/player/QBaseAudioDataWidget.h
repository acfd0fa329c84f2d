#pragma once

#include "AudioLevels.h"

#include <QElapsedTimer>
#include <QImage>
#include <QWidget>

#include <vector>

/// Shows the level of the sound being played as bars of blocks or as a line, with falling peaks.
class QBaseAudioDataWidget : public QWidget
{
    Q_OBJECT

public:
    explicit QBaseAudioDataWidget(QWidget *parent = nullptr);

    /// Takes effect with the next resize or show. A line has no spacing.
    void setAudioDataAttribute(const VX_MEDIA_COM::AudioDataAttribute &attribute);
    VX_MEDIA_COM::AudioDataAttribute audioDataAttribute() const { return m_attribute; }
    /// Drawn in the middle.
    void setAudioLogo(const QImage &logo);
    void setBackgroundColor(const QColor &color);

public slots:
    /// Draws the bars once more when they have not been drawn for a while.
    void refreshTimer();
    /// A WAV file in memory with unsigned samples, of which those of `sps` = 16000 a second are
    /// shown. True when there is nothing to see in them; null clears the widget.
    virtual bool setAudioData(unsigned char *data, int sps);

protected:
    /// How long nothing must have been drawn before `refreshTimer` draws.
    void setRefreshInterval(int milliseconds) { m_refreshIntervalMs = milliseconds; }

    virtual void resizeChange();
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void showEvent(QShowEvent *event) override;

private:
    void updatePeaks();
    int barHeight(unsigned int level) const;
    void drawBars(QPainter &painter) const;
    void drawLine(QPainter &painter) const;

    VX_MEDIA_COM::AudioDataAttribute m_attribute;
    QImage m_logo;
    QColor m_background = Qt::transparent;

    struct Peak
    {
        int height = 0;  // in pixels
        int fall = 0;
    };
    std::vector<unsigned int> m_levels;  // one for each bar, in blocks
    std::vector<Peak> m_peaks;           // empty unless they are shown
    int m_units = 0;                     // blocks that fit into the height
    bool m_hasNewData = false;           // the next paint draws the bars
    QElapsedTimer m_sinceBars;
    int m_refreshIntervalMs = 200;
};
