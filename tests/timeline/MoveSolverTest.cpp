#include "MoveSolver.h"
#include "RegisterTest.h"

#include <QTest>

#include <algorithm>
#include <random>

namespace {

using Span = MoveSolver::Span;
using Move = MoveSolver::Move;

struct Line
{
    Span span;
    bool dragged;
};
using Track = std::vector<Line>;  // by start

struct Layout
{
    std::vector<Track> tracks;
    qint64 fixedLength = 0;
};

/// Narrows the ranges of allowed offsets by one track: for each dragged line, the others cut the
/// way that it sweeps into pieces, in the direction of the move.
void narrow(const Track &track, qint64 offset, qint64 fixedLength, std::vector<Span> &ranges)
{
    Track sorted = track;
    if (offset <= 0)
        std::reverse(sorted.begin(), sorted.end());
    for (const Line &line : sorted) {
        if (!line.dragged)
            continue;
        const qint64 duration = line.span.end - line.span.start;
        const qint64 pressed = line.span.start;
        qint64 low = std::max<qint64>(pressed + std::min<qint64>(offset, 0), 0);
        qint64 high = pressed + std::max<qint64>(offset, 0) + duration;
        if (fixedLength > 0)
            high = std::min(high, fixedLength);
        std::vector<Span> candidates;
        bool wayEnds = false;
        for (const Line &other : sorted) {
            if (other.dragged || high - low < duration ||
                std::max(other.span.start, low) >= std::min(other.span.end, high))
                continue;
            if (offset > 0) {
                if (other.span.start - duration >= low)
                    candidates.push_back({low, other.span.start - duration});
                wayEnds = other.span.end >= high;
                low = other.span.end;
            } else {
                if (other.span.end + duration <= high)
                    candidates.push_back({other.span.end, high - duration});
                wayEnds = other.span.start <= low;
                high = other.span.start;
            }
            if (wayEnds)
                break;
        }
        if (!wayEnds && high - duration >= low)
            candidates.push_back({low, high - duration});

        std::vector<Span> narrowed;
        for (const Span &candidate : candidates) {
            for (const Span &range : ranges) {
                const Span common{std::max(candidate.start - pressed, range.start),
                                  std::min(candidate.end - pressed, range.end)};
                if (common.start <= common.end)
                    narrowed.push_back(common);
            }
        }
        ranges = narrowed;
    }
}

Move moveByRanges(const Layout &layout, qint64 offset)
{
    std::vector<Span> ranges{{std::min<qint64>(offset, 0), std::max<qint64>(offset, 0)}};
    for (const Track &track : layout.tracks)
        narrow(track, offset, layout.fixedLength, ranges);
    if (ranges.empty())
        return {};
    const Span &last = ranges.back();
    return offset > 0 ? Move{true, last.end, last.start} : Move{true, last.start, last.end};
}

bool isAllowed(const Layout &layout, qint64 offset)
{
    for (const Track &track : layout.tracks) {
        for (const Line &line : track) {
            const Span moved{line.span.start + offset, line.span.end + offset};
            if (!line.dragged)
                continue;
            if (moved.start < 0 || (layout.fixedLength > 0 && moved.end > layout.fixedLength))
                return false;
            for (const Line &other : track) {
                if (!other.dragged &&
                    std::max(moved.start, other.span.start) < std::min(moved.end, other.span.end))
                    return false;
            }
        }
    }
    return true;
}

/// Tries one offset after the other, from the mouse back to where the lines were.
Move moveByTrying(const Layout &layout, qint64 offset)
{
    const qint64 step = offset > 0 ? -1 : 1;
    for (qint64 reached = offset; reached != step; reached += step) {
        if (!isAllowed(layout, reached))
            continue;
        qint64 otherEnd = reached;
        while (otherEnd != 0 && isAllowed(layout, otherEnd + step))
            otherEnd += step;
        return {true, reached, otherEnd};
    }
    return {};
}

MoveSolver solverFor(const Layout &layout)
{
    MoveSolver solver(layout.fixedLength);
    for (const Track &track : layout.tracks) {
        std::vector<Span> dragged;
        std::vector<Span> others;
        for (const Line &line : track)
            (line.dragged ? dragged : others).push_back(line.span);
        solver.addTrack(dragged, others);
    }
    return solver;
}

class Random
{
public:
    int between(int low, int high)
    {
        return std::uniform_int_distribution<int>(low, high)(m_generator);
    }

    Layout layout(bool overlaps)
    {
        Layout result;
        result.tracks.resize(size_t(between(1, 3)));
        const int draggedPercent = between(5, 100);
        qint64 end = 0;
        for (Track &track : result.tracks) {
            qint64 start = between(0, 20);
            for (int lines = between(0, 12); lines > 0; --lines) {
                const qint64 duration = between(1, 12);
                const bool dragged = between(1, 100) <= draggedPercent;
                track.push_back({{start, start + duration}, dragged});
                end = std::max(end, start + duration);
                start += overlaps ? between(0, 15) : duration + between(0, 3) * between(0, 8);
            }
        }
        // At times shorter than the lines are, as with a subtitle file that is longer than the
        // video.
        if (between(0, 2) > 0)
            result.fixedLength = std::max<qint64>(end + between(-10, 40), 1);
        return result;
    }

private:
    std::mt19937 m_generator{20};
};

QString describe(const Layout &layout, qint64 offset)
{
    QString text = QString("to %1, length %2").arg(offset).arg(layout.fixedLength);
    for (const Track &track : layout.tracks) {
        text += " |";
        for (const Line &line : track)
            text += QString(line.dragged ? " [%1 %2]" : " %1 %2")
                        .arg(line.span.start)
                        .arg(line.span.end);
    }
    return text;
}

}  // namespace

class MoveSolverTest : public QObject
{
    Q_OBJECT

private slots:
    void findsTheNearestPlace_data();
    void findsTheNearestPlace();
    void stopsAndJumps();
};

void MoveSolverTest::findsTheNearestPlace_data()
{
    QTest::addColumn<bool>("overlaps");

    QTest::newRow("as the ranges of allowed offsets have it") << false;
    QTest::newRow("with lines over one another, as trying has it") << true;
}

/// Random drags, each of several moves, on random layouts.
void MoveSolverTest::findsTheNearestPlace()
{
    QFETCH(bool, overlaps);
    Random random;
    int refused = 0;
    int jumps = 0;
    for (int drag = 0; drag < 10000; ++drag) {
        Layout layout = random.layout(overlaps);
        MoveSolver solver = solverFor(layout);
        for (int move = 0; move < 6; ++move) {
            const qint64 offset = random.between(-80, 80);
            const Move expected =
                overlaps ? moveByTrying(layout, offset) : moveByRanges(layout, offset);
            const Move actual = solver.moveTo(offset);
            const QByteArray where = describe(layout, offset).toUtf8();
            QVERIFY2(actual.possible == expected.possible, where);
            QVERIFY2(actual.offset == expected.offset, where);
            QVERIFY2(actual.otherEnd == expected.otherEnd, where);
            refused += !actual.possible;
            if (actual.otherEnd == 0)
                continue;
            ++jumps;
            solver.moveOrigin(actual.offset);
            for (Track &track : layout.tracks) {
                for (Line &line : track) {
                    if (line.dragged) {
                        line.span.start += actual.offset;
                        line.span.end += actual.offset;
                    }
                }
                std::sort(track.begin(), track.end(),
                          [](const Line &a, const Line &b) { return a.span.start < b.span.start; });
            }
        }
    }
    // The layouts are no easy ones.
    QVERIFY2(refused > 1000, QByteArray::number(refused));
    QVERIFY2(jumps > 3000, QByteArray::number(jumps));
}

void MoveSolverTest::stopsAndJumps()
{
    MoveSolver solver(100);
    solver.addTrack({{10, 20}}, {{30, 40}});
    QCOMPARE(solver.moveTo(15).offset, 10);  // flush before the other line
    QCOMPARE(solver.moveTo(29).offset, 10);
    QVERIFY(solver.isBlocked(29));
    QCOMPARE(solver.moveTo(30).offset, 30);  // behind it
    QCOMPARE(solver.moveTo(30).otherEnd, 30);
    QVERIFY(!solver.isBlocked(30));
    solver.moveOrigin(30);
    QCOMPARE(solver.moveTo(-5).offset, 0);
    QCOMPARE(solver.moveTo(200).offset, 50);
    QCOMPARE(solver.moveTo(-200).offset, -40);
}

static const RegisterTest<MoveSolverTest> s_registered;

#include "MoveSolverTest.moc"
