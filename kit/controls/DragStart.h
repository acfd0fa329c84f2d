#pragma once

#include <QMouseEvent>

/// Tells a drag from the click of a hand that slips: nothing follows the mouse before it has gone
/// some pixels from where it was pressed. Then it may come back nearer.
class DragStart
{
public:
    static constexpr double kDistancePx = 4.999;  // five; thirds of one do not add up exactly

    DragStart() = default;
    /// In a double click the hand slips further, but it doesn't hold the button for long.
    explicit DragStart(const QMouseEvent &press, bool isDoubleClick = false)
        : m_press(press.windowPos())
        , m_clickEnd(isDoubleClick ? press.timestamp() + kClickMs : 0)
    {
    }

    /// The mouse is that far away in one of the directions, or was so at an earlier move.
    bool isReached(const QMouseEvent &move, Qt::Orientations directions)
    {
        const QPointF way = move.windowPos() - m_press;
        const double distancePx = (move.timestamp() < m_clickEnd ? 2 : 1) * kDistancePx;
        m_reached |= (directions.testFlag(Qt::Horizontal) && qAbs(way.x()) >= distancePx) ||
                     (directions.testFlag(Qt::Vertical) && qAbs(way.y()) >= distancePx);
        return m_reached;
    }

private:
    static constexpr ulong kClickMs = 250;

    QPointF m_press;       // in the window
    ulong m_clickEnd = 0;  // until then it may be a double click
    bool m_reached = false;
};
