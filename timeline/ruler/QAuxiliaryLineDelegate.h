#pragma once

#include <QColor>
#include <QPointer>
#include <QWidget>

#include <vector>

class QPainter;
class QTLCutBtnDrawWgt;
class QTLPlayControl;
class QTimeSignView;
class QTimelinePrivate;
class QVXTimeLineWgt;

/// The lines through all tracks: where dragged edges snap, under the play head and under the
/// markers of the ruler. A transparent widget over ruler and tracks that lets the mouse through.
///
/// Whatever it repaints is repainted below it, too, rows of thousands of blocks included. So it
/// only ever asks for the strips where a line was or will be.
class QAuxiliaryLineDelegate : public QWidget
{
    Q_OBJECT

public:
    explicit QAuxiliaryLineDelegate(QVXTimeLineWgt *parent);
    ~QAuxiliaryLineDelegate() override;

    QTimelinePrivate *TimelineInfo() const;
    /// The split button on the play head, hidden at first.
    QTLCutBtnDrawWgt *cutBtn();
    void setPlayControl(QTLPlayControl *playControl);
    void setTimeSignView(QTimeSignView *signs);

    // Lines to snap to, in pixels from time 0. They show after `nearLineRefresh`.
    void clearNearLine();
    void addNearLine(int x);
    void nearLineRefresh();

    void setMagnetLineColor(const QColor &color);
    void setPlayLineColor(const QColor &color);
    /// Width of the lines to snap to.
    void setDrawLineWidth(int width);
    int getDrawLineWidth() const { return m_lineWidth; }

    void resetControlLocation();

public slots:
    void playTimeRefresh();
    void timeSignRefresh();

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void showEvent(QShowEvent *event) override;

private:
    /// One line as it is drawn, in pixels of this widget.
    struct Line
    {
        int x;
        int top;
        int width;  // 0: one pixel, whatever the scale of the display
        QColor color;

        bool operator==(const Line &other) const;
    };

    // The lines of each kind that are in sight.
    std::vector<Line> nearLines() const;
    std::vector<Line> playLines() const;
    std::vector<Line> signLines() const;
    void addIfInSight(std::vector<Line> &lines, int contentX, int top, int lineWidth,
                      const QColor &color) const;

    void drawNearLine(QPainter *painter) const { drawLines(painter, nearLines()); }
    void drawPlayLine(QPainter *painter) const { drawLines(painter, playLines()); }
    void drawTimeSignLine(QPainter *painter) const { drawLines(painter, signLines()); }
    void drawLines(QPainter *painter, const std::vector<Line> &lines) const;
    /// Asks for the strips where lines changed since they were last drawn.
    void refreshLines();
    void updateStrip(const Line &line);

    QVXTimeLineWgt *m_timeline;
    QPointer<QTLPlayControl> m_playControl;
    QPointer<QTimeSignView> m_signs;
    QTLCutBtnDrawWgt *m_cutButton = nullptr;  // child
    std::vector<int> m_nearLines;
    std::vector<Line> m_drawnLines;
    QColor m_magnetLineColor{255, 255, 0};
    QColor m_playLineColor{255, 255, 255};
    int m_lineWidth = 2;
};
