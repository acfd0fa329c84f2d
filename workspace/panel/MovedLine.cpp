#include "MovedLine.h"

#include "MoveSolver.h"
#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"

#include <algorithm>
#include <iterator>
#include <limits>
#include <optional>
#include <vector>

namespace {

using Span = MoveSolver::Span;

std::vector<Span> othersOnTrackOf(const QMediaBlockChunk &line)
{
    std::vector<Span> others;
    if (const auto *track = static_cast<const QTrackItemChunk *>(line.getParent())) {
        for (const TrackTimeIndex::Entry &entry : track->timeIndex().entries()) {
            if (entry.block != &line)
                others.push_back({entry.start, entry.end});
        }
    }
    return others;
}

/// As seen when time runs backwards.
Span mirrored(const Span &span)
{
    return {-span.end, -span.start};
}

/// What the line gets of its length if it begins at `time`, or behind another one that lies there.
Span roomFrom(qint64 time, qint64 duration, const std::vector<Span> &others, qint64 limit)
{
    Span room{time, limit};
    for (const Span &other : others) {
        if (other.start <= time)
            room.start = std::max(room.start, other.end);
        else
            room.end = std::min(room.end, other.start);
    }
    room.end = std::min(room.end, room.start + duration);
    return room;
}

/// Where the line lies when it begins at `time`. If another one lies or begins there, behind that.
/// Null without room.
std::optional<Span> placeFrom(qint64 time, qint64 duration, const std::vector<Span> &others,
                              qint64 limit)
{
    constexpr qint64 kShortest = 100000;  // or it would only flash by
    Span room = roomFrom(time, duration, others, limit);
    if (room.start == time) {
        if (room.end - time >= std::min(kShortest, duration))
            return room;
        room = roomFrom(room.end, duration, others, limit);
    }
    // A gap that was not asked for must take half of the line.
    return room.end - room.start >= duration / 2 ? std::optional(room) : std::nullopt;
}

}  // namespace

VXTLMediaTimeInfo movedLine(const QMediaBlockChunk &line, qint64 time, bool isStart,
                            qint64 fixedLength)
{
    VXTLMediaTimeInfo times = line.getCurrtTimeInfo();
    const Span now{times.start, times.start + times.duration};
    const std::vector<Span> others = othersOnTrackOf(line);
    std::optional<Span> place;
    if (isStart) {
        const qint64 limit = fixedLength > 0 ? fixedLength : std::numeric_limits<qint64>::max();
        place = placeFrom(time, times.duration, others, limit);
    } else {
        std::vector<Span> before;
        std::transform(others.begin(), others.end(), std::back_inserter(before), mirrored);
        if ((place = placeFrom(-time, times.duration, before, 0)))
            place = mirrored(*place);
    }
    if (place) {
        times.start = isStart ? place->start : place->end - times.duration;
        return line.timesBetween(times, place->start, place->end);
    }
    // As far as it could be dragged.
    MoveSolver solver(fixedLength);
    solver.addTrack({now}, others);
    times.start += solver.moveTo(time - (isStart ? now.start : now.end)).offset;
    return times;
}
