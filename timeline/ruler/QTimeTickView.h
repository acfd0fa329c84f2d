#pragma once

#include <QWidget>

class QPainter;

/// The time ruler above the tracks and the owner of the zoom: how many pixels a second takes on the
/// whole timeline. A scale of 1 shows the default tick time on the default number of tick pixels;
/// larger scales are closer. Labels stand at even times, so their distance changes in jumps while
/// the zoom changes smoothly. GUI thread only.
///
/// Colours of its palette:
///   Window      Active: background
///   WindowText  Active: labels
///   Link        Active: minor ticks; Inactive: major ticks; Disabled: line at the bottom
class QTimeTickView : public QWidget
{
    Q_OBJECT

public:
    explicit QTimeTickView(QWidget *parent);

    // Zoom
    void setScaleRatio(double scale);
    double getScaleRatio() const { return m_scale; }
    double getMixScale() const;
    double getMaxScale() const;
    double getScaleSecondPixel() const;
    /// In microseconds.
    void setDefaultTickTime(qint64 time);
    qint64 getDefaultTickTime() const;
    void setDefaultTickPixel(int pixels);
    int getDefaultTickPixel() const { return m_defaultTickPixels; }

    // A zoom slider. Its minimum stands for the lowest scale, `mid` for 1, its maximum for the
    // highest; in between it moves by the logarithm.
    void silderValueChange(int min, int max, int mid, int value);
    int getScaleSilderValue(int min, int max, int mid, double scale) const;

    /// With a length, in microseconds, scale 1 shows exactly that much in the width of the ruler;
    /// 0 for none.
    void setFixedTimeLenght(qint64 length);
    qint64 fixedTimeLenght() const { return m_fixedTimeLength; }
    /// Pixels that stay free behind the fixed length.
    void setFixedTimeOffset(int pixels) { m_fixedTimeOffset = pixels; }
    int getFixedTimeOffset() const { return m_fixedTimeOffset; }

    /// Distance of the labels from the bottom edge.
    void setTickTextBottomGap(int gap) { m_tickTextBottomGap = gap; }
    void setTickLineHeight(int minorHeight, int majorHeight);
    /// Somebody takes `emitZoomIn`.
    bool isZoomedByWheel() const;
    /// Draws the `count` - 1 ticks that divide the room between two points evenly.
    void paintTick(QPainter *painter, QPoint from, QPoint to, int count, int height) const;

public slots:
    /// The pixel of the timeline that stands at the left edge.
    void setStartValue(int value);

signals:
    void emitScaleSencondPixelChange();
    void emitFixedTimeChange();
    // From the play head, which lies over the ruler: its lower part was dragged or wheeled.
    void emitBeginMoveChange();
    void emitMoveChange(int startX, int posX, int playX);
    void emitZoomIn();
    void emitZoomOut();

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void showEvent(QShowEvent *event) override;

private:
    void applyScale(double scale);
    void fiexdTimeChange();
    void drawTick(QPainter *painter) const;

    double m_scale = 1.0;
    int m_startValue = 0;
    qint64 m_fixedTimeLength = 0;
    double m_tickPixels = 0.0;        // between two labels
    double m_step = 0.0;              // seconds between two labels
    double m_defaultTickTime = 60.0;  // seconds
    int m_defaultTickPixels = 150;
    int m_fixedTimeOffset = 1;
    int m_tickTextBottomGap = 15;
    int m_minorTickHeight = 5;
    int m_majorTickHeight = 10;
};
