#pragma once

#include <QMouseEvent>

/// Tells a drag from the click of a hand that slips: nothing follows the mouse before it has gone
/// some pixels from where it was pressed. Then it may come back nearer.
class DragStart
{
public:
    static constexpr double kDistancePx = 4.999;  // five; thirds of one do not add up exactly

    DragStart() = default;
    explicit DragStart(const QMouseEvent &press, double distancePx = kDistancePx)
        : m_press(press.windowPos())
        , m_distancePx(distancePx)
    {
    }

    /// The mouse is that far away in one of the directions, or was so at an earlier move.
    bool isReached(const QMouseEvent &move, Qt::Orientations directions)
    {
        const QPointF way = move.windowPos() - m_press;
        m_reached |= (directions.testFlag(Qt::Horizontal) && qAbs(way.x()) >= m_distancePx) ||
                     (directions.testFlag(Qt::Vertical) && qAbs(way.y()) >= m_distancePx);
        return m_reached;
    }

private:
    QPointF m_press;  // in the window
    double m_distancePx = kDistancePx;
    bool m_reached = false;
};
