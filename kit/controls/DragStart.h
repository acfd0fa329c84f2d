#pragma once

#include <QMouseEvent>

/// Tells a drag from the click of a hand that trembles: nothing follows the mouse before it has
/// gone a whole pixel from where it was pressed. On a screen of 200 % it also stops half way, and
/// `QMouseEvent::pos` rounds that.
class DragStart
{
public:
    DragStart() = default;
    explicit DragStart(const QMouseEvent &press)
        : m_press(press.windowPos())
    {
    }

    /// The mouse is that far away in one of the directions, or was so at an earlier move.
    bool isReached(const QMouseEvent &move, Qt::Orientations directions)
    {
        constexpr double kWholePixel = 0.999;  // thirds of one do not add up exactly
        const QPointF way = move.windowPos() - m_press;
        m_reached |= (directions.testFlag(Qt::Horizontal) && qAbs(way.x()) >= kWholePixel) ||
                     (directions.testFlag(Qt::Vertical) && qAbs(way.y()) >= kWholePixel);
        return m_reached;
    }

private:
    QPointF m_press;  // in the window
    bool m_reached = false;
};
