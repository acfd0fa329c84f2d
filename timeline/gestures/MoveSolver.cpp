#include "MoveSolver.h"

#include <algorithm>

using Span = MoveSolver::Span;

MoveSolver::MoveSolver(qint64 fixedLength)
    : m_fixedLength(fixedLength)
{
}

void MoveSolver::addTrack(const std::vector<Span> &dragged, const std::vector<Span> &obstacles)
{
    std::vector<Span> merged;
    for (const Span &obstacle : obstacles) {
        if (obstacle.start >= obstacle.end)
            continue;  // nothing can lie on it
        if (!merged.empty() && obstacle.start <= merged.back().end)
            merged.back().end = std::max(merged.back().end, obstacle.end);
        else
            merged.push_back(obstacle);
    }
    for (const Span &span : dragged) {
        m_bounds.start = std::max(m_bounds.start, -span.start);
        if (m_fixedLength > 0)
            m_bounds.end = std::min(m_bounds.end, m_fixedLength - span.end);
        if (!merged.empty())
            m_dragged.push_back({span, m_obstacles.size()});
    }
    m_obstacles.push_back(std::move(merged));
    m_free = m_known = {1, 0};
}

MoveSolver::Move MoveSolver::moveTo(qint64 offset)
{
    const qint64 target = m_origin + offset;
    const Span way{std::max(std::min(m_origin, target), m_bounds.start),
                   std::min(std::max(m_origin, target), m_bounds.end)};
    if (way.start > way.end)
        return {};
    // From the mouse back to where the blocks came from.
    const bool right = offset > 0;
    const qint64 mouse = right ? way.end : way.start;
    const qint64 last = right ? way.start : way.end;
    const qint64 reached = firstFree(mouse, last, right ? Back : Forward);
    if (reached < way.start || reached > way.end)
        return {};
    if (reached < m_free.start || reached > m_free.end)
        m_free = m_known = freeAround(reached);
    m_known = {std::min(m_known.start, mouse), std::max(m_known.end, mouse)};
    const qint64 otherEnd = right ? std::max(m_free.start, last) : std::min(m_free.end, last);
    return {true, reached - m_origin, otherEnd - m_origin};
}

bool MoveSolver::isBlocked(qint64 offset) const
{
    return std::any_of(m_dragged.begin(), m_dragged.end(), [&](const Dragged &dragged) {
        return obstacleAt(dragged, std::max(m_origin + offset, -dragged.span.start)) != nullptr;
    });
}

/// The first obstacle that the block would lie on, or null.
const Span *MoveSolver::obstacleAt(const Dragged &dragged, qint64 offset) const
{
    const std::vector<Span> &obstacles = m_obstacles[dragged.track];
    const qint64 start = dragged.span.start + offset;
    const auto found = std::partition_point(obstacles.begin(), obstacles.end(),
                                            [start](const Span &o) { return o.end <= start; });
    return found != obstacles.end() && found->start < dragged.span.end + offset ? &*found : nullptr;
}

/// The nearest offset in that direction at which no block lies on an obstacle. Gives up behind
/// `last`.
qint64 MoveSolver::firstFree(qint64 offset, qint64 last, Direction direction) const
{
    // One block after the other pushes the offset on, until none of them has to.
    size_t satisfied = 0;
    for (size_t i = 0; satisfied < m_dragged.size();) {
        if (direction == Back) {
            if (offset < last)
                break;
            if (offset >= m_free.start && offset <= m_known.end)
                return std::min(offset, m_free.end);
        } else {
            if (offset > last)
                break;
            if (offset <= m_free.end && offset >= m_known.start)
                return std::max(offset, m_free.start);
        }
        const Dragged &dragged = m_dragged[i];
        if (const Span *obstacle = obstacleAt(dragged, offset)) {
            offset = direction == Back ? obstacle->start - dragged.span.end
                                       : obstacle->end - dragged.span.start;
            satisfied = 0;
        } else {
            ++satisfied;
            i = (i + 1) % m_dragged.size();
        }
    }
    return offset;
}

/// All offsets that can be reached from this free one without touching an obstacle.
Span MoveSolver::freeAround(qint64 offset) const
{
    Span free = {std::numeric_limits<qint64>::min(), std::numeric_limits<qint64>::max()};
    for (const Dragged &dragged : m_dragged) {
        const std::vector<Span> &obstacles = m_obstacles[dragged.track];
        const qint64 start = dragged.span.start + offset;
        const auto next = std::partition_point(obstacles.begin(), obstacles.end(),
                                               [start](const Span &o) { return o.end <= start; });
        if (next != obstacles.begin())
            free.start = std::max(free.start, std::prev(next)->end - dragged.span.start);
        if (next != obstacles.end())
            free.end = std::min(free.end, next->start - dragged.span.end);
    }
    return free;
}
