#pragma once

#include <QBasicTimer>
#include <QColor>
#include <QWidget>

/// Busy spinner of twelve spokes, 20 x 20 unless the caller gives it another size.
class QProgressIndicator : public QWidget
{
    Q_OBJECT

public:
    explicit QProgressIndicator(QWidget *parent = nullptr);

    /// All policies draw the same spokes.
    void setIndicatorPolicy(int policy) { Q_UNUSED(policy) }
    void setDisplayedWhenStopped(bool displayed);
    void setColor(const QColor &color);

    void startAnimation();
    void stopAnimation();

    QSize sizeHint() const override { return {20, 20}; }

protected:
    void paintEvent(QPaintEvent *event) override;
    void timerEvent(QTimerEvent *event) override;
    void showEvent(QShowEvent *event) override;
    void hideEvent(QHideEvent *event) override;

private:
    QBasicTimer m_timer;  // runs only while the spinner is seen
    bool m_running = false;
    bool m_displayedWhenStopped = false;
    int m_spoke = 0;  // the darkest one
    QColor m_color = Qt::black;
};
