#pragma once

#include <QtGlobal>

#include <limits>
#include <vector>

/// Finds how far dragged blocks can follow the mouse. They keep their distances, lie on no other
/// block of their track, start at time 0 or later and end within the fixed length.
///
/// Filled once when the drag begins. A question then takes a few steps while the blocks stay
/// between the same obstacles, else one search for each dragged block that has obstacles. Offsets
/// are microseconds from where the blocks lay when they were added, or at the last `moveOrigin`.
class MoveSolver
{
public:
    struct Span
    {
        qint64 start;
        qint64 end;
    };
    struct Move
    {
        bool possible = false;
        qint64 offset = 0;  // the allowed one nearest to the mouse, on the way to it
        /// From here to `offset` everything is allowed. Not 0 when the blocks jump over an
        /// obstacle.
        qint64 otherEnd = 0;
    };

    /// `fixedLength` is 0 when the timeline has none.
    explicit MoveSolver(qint64 fixedLength = 0);

    /// Blocks that are dragged along one track and the others there, these by start.
    void addTrack(const std::vector<Span> &dragged, const std::vector<Span> &obstacles);

    Move moveTo(qint64 offset);
    /// Offsets count from here on.
    void moveOrigin(qint64 offset) { m_origin += offset; }
    /// Whether a block would lie on an obstacle. Each stops at time 0 by itself.
    bool isBlocked(qint64 offset) const;

private:
    /// A dragged block on a track with obstacles.
    struct Dragged
    {
        Span span;
        size_t track;
    };
    enum Direction { Forward, Back };

    const Span *obstacleAt(const Dragged &dragged, qint64 offset) const;
    qint64 firstFree(qint64 offset, qint64 last, Direction direction) const;
    Span freeAround(qint64 offset) const;

    qint64 m_fixedLength;
    std::vector<std::vector<Span>> m_obstacles;  // for each track: in order, with gaps between them
    std::vector<Dragged> m_dragged;
    // These offsets count from where the blocks were added.
    Span m_bounds{std::numeric_limits<qint64>::min(), std::numeric_limits<qint64>::max()};
    Span m_free{1, 0};   // all that is allowed around the last move; empty before the first
    Span m_known{1, 0};  // reaches further, but nothing else in it is allowed
    qint64 m_origin = 0;
};
