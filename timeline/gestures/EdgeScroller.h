#pragma once

#include <QBasicTimer>
#include <QObject>
#include <QPoint>

#include <functional>

class QMouseEvent;
class QTrackView;

/// Scrolls the tracks while the mouse of a gesture rests outside of the viewport, the faster the
/// further away it is, and lets the gesture go on below it.
class EdgeScroller : public QObject
{
public:
    /// Before each step `move` gets a move with the left button to where the mouse is. Like a real
    /// one it leads to `follow`, or to `stop`.
    EdgeScroller(QTrackView *view, std::function<void(QMouseEvent *)> move);

    /// For every move of the gesture, with its point of the viewport.
    void follow(const QPoint &position);
    void stop() { m_timer.stop(); }

protected:
    void timerEvent(QTimerEvent *event) override;

private:
    void scrollSideways(bool left);

    QTrackView *m_view;  // outlives the scroller
    std::function<void(QMouseEvent *)> m_move;
    QPoint m_mouse;  // of the last move; the system's pointer need not follow a finger
    QBasicTimer m_timer;
};
