#pragma once

#include <QMouseEvent>

/// Tells a drag from the click of a hand that trembles: nothing follows the mouse before it has
/// gone some whole pixels from where it was pressed. On a screen of 200 % it also stops half way,
/// and `QMouseEvent::pos` rounds that.
class DragStart
{
public:
    DragStart() = default;
    explicit DragStart(const QMouseEvent &press, int distancePx = 1)
        : m_press(press.windowPos())
        , m_distancePx(distancePx)
    {
    }

    /// The mouse is that far away in one of the directions, or was so at an earlier move.
    bool isReached(const QMouseEvent &move, Qt::Orientations directions)
    {
        const double distance = m_distancePx - 0.001;  // thirds of a pixel do not add up exactly
        const QPointF way = move.windowPos() - m_press;
        m_reached |= (directions.testFlag(Qt::Horizontal) && qAbs(way.x()) >= distance) ||
                     (directions.testFlag(Qt::Vertical) && qAbs(way.y()) >= distance);
        return m_reached;
    }

private:
    QPointF m_press;  // in the window
    int m_distancePx = 1;
    bool m_reached = false;
};
