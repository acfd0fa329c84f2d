#include "CWatermarkMotioner.h"

#include "MotionMath.h"
#include "Saturation.h"

namespace {

/// Half of the pixels that a split or merge has reached of `size`.
int halfReached(int size, double q)
{
    return std::clamp(truncInt(size * q + 0.5), 0, size) / 2;
}

/// The columns and the rows of `centre` are done through the whole mask.
void paintCross(const MaskTransition &t, const MaskBox &centre)
{
    t.mask.eachRow([&](MaskRow &row, int y) {
        if (centre.hasRow(y))
            row.finish(t.done);
        else
            row.runTo(centre.left, t.pending).runTo(centre.right, t.done).finish(t.pending);
    });
}

/// For `eachKindOfRow`, when no row is like the one before.
int ownKind(int y)
{
    return y;
}

/// The four columns at which a row enters and leaves the two bands of a diagonal cross. The middle
/// two are in reverse order where the bands meet.
using CrossEdges = std::array<int, 4>;

CrossEdges crossEdges(const MaskTransition &t, int y, int halfBand)
{
    const double slope = double(t.height) / t.width;
    const int left = y <= t.height / 2 ? y : t.height - y;
    const int right = t.height - left;
    return {truncInt((left - halfBand) / slope), truncInt((left + halfBand) / slope),
            truncInt((right - halfBand) / slope), truncInt((right + halfBand) / slope)};
}

/// For flat edges: ramps as long as the edges move from row to row.
void featherCross(const MaskTransition &t, MaskRow &row, const CrossEdges &edges, bool bandsMeet)
{
    const int length = (t.width + t.height - 1) / t.height;
    const int step = (t.pending - t.done) / length;
    const auto fallingFrom = [&t, step](int start) {
        return [&t, step, start](int x) {
            return t.done + std::abs(x - start) * step;
        };
    };
    const auto leftward = [&](int edge, int leftmost) {
        row.moveTo(std::max(edge - length + 1, leftmost)).rampTo(edge + 1, fallingFrom(edge));
    };
    const auto rightward = [&](int edge) {
        row.moveTo(edge - 1).rampTo(edge + length, fallingFrom(edge - 1));
    };
    if (edges[0] > 0)
        leftward(edges[0], 1);
    if (!bandsMeet && edges[1] >= 2)
        rightward(edges[1]);
    if (!bandsMeet && edges[2] < t.width)
        leftward(edges[2], 0);
    if (edges[3] < t.width)
        rightward(edges[3]);
}

/// For steep edges: one pixel of half the level.
void halveCrossEdges(MaskRow &row, const CrossEdges &edges)
{
    for (std::size_t i = 0; i < edges.size(); ++i) {
        if (i >= 2 || edges[i] > 0)
            row.moveTo(edges[i]).runTo(edges[i] + 1, 128);
    }
}

// The tangent and the cotangent of 10 degrees.
constexpr double kObliqueSlope = 0.17632698;
constexpr double kObliqueShift = 5.671281842404379;

/// Five pixels before the column `from` and five from `to` on, where these lie in the row.
void featherOblique(const MaskTransition &t, MaskRow &row, int from, int to)
{
    const int sign = t.done > t.pending ? 1 : -1;
    const auto ramp = [&row](int start, int end, int first, int step) {
        row.moveTo(start).rampTo(
            end, [=](int x) { return std::clamp(first + (x - start) * step, 0, 255); });
    };
    if (from >= 0 && from < t.width) {
        const int rise = from < 5 ? (5 - from) * 51 / 5 : 51;
        ramp(std::max(from - 5, 0), from, t.pending + rise * sign, 51 * sign);
    }
    if (to >= 0 && to < t.width) {
        const double fall = to < 6 ? (kObliqueShift - to) * 44 / kObliqueShift : 44;
        ramp(to, to + 5, truncInt(t.done - fall * sign), -44 * sign);
    }
}

}  // namespace

void CWatermarkMotioner::ColSplitTrans()
{
    const MaskTransition t = beginMask();
    const int half = halfReached(t.width, clamped(eased()));
    t.box({t.width / 2 - half, 0, t.width / 2 + half, t.height});
}

void CWatermarkMotioner::ColMergeTrans()
{
    const MaskTransition t = beginMask();
    const int half = halfReached(t.width, eased());
    t.inverted().box({half, 0, t.width - half, t.height});
}

void CWatermarkMotioner::RowSplitTrans()
{
    const MaskTransition t = beginMask();
    const int half = halfReached(t.height, eased());
    t.box({0, t.height / 2 - half, t.width, t.height / 2 + half});
}

void CWatermarkMotioner::RowMergeTrans()
{
    const MaskTransition t = beginMask();
    const int half = halfReached(t.height, eased());
    t.inverted().box({0, half, t.width, t.height - half});
}

void CWatermarkMotioner::RowThroughTrans()
{
    const MaskTransition t = beginMask();
    const int stripHeight = t.height / 6;
    const int length = truncInt(t.width * snapped(eased()));
    t.mask.eachRow([&](MaskRow &row, int y) {
        const int strip = y < 5 * stripHeight ? y / stripHeight : 5;
        t.bar(row, length, strip % 2 == 0);
    });
}

void CWatermarkMotioner::ColThroughTrans()
{
    if (6 * std::int64_t(state().maskWidth) < state().maskHeight)
        return;  // too narrow for one strip
    const MaskTransition t = beginMask();
    const int length = truncInt(t.height * snapped(eased()));
    const auto kindOf = [&](int y) {
        return std::array{t.barHasRow(y, length, true), t.barHasRow(y, length, false)};
    };
    t.mask.eachKindOfRow(kindOf, [&](MaskRow &row, int y) {
        const int strips = 6 * t.width / t.height;
        for (int strip = 0; strip < strips; ++strip) {
            const int end = strip + 1 < strips ? (strip + 1) * (t.width / strips) : t.width;
            row.runTo(end, t.level(t.barHasRow(y, length, strip % 2 == 0)));
        }
    });
}

void CWatermarkMotioner::CrossSplitTrans()
{
    const MaskTransition t = beginMask();
    const double q = snapped(eased());
    const int halfWidth = t.width / 2;
    const int halfHeight = t.height / 2;
    paintCross(t, {truncInt(halfWidth * (1 - q)), truncInt(halfHeight * (1 - q)),
                   truncInt(halfWidth * (1 + q)), truncInt(halfHeight * (1 + q))});
}

void CWatermarkMotioner::CrossMergeTrans()
{
    const MaskTransition t = beginMask();
    const double rest = 1 - snapped(eased());
    const int across = truncInt(t.width * rest);
    const int down = truncInt(t.height * rest);
    paintCross(t.inverted(), {(t.width - across) / 2, (t.height - down) / 2, (t.width + across) / 2,
                              (t.height + down) / 2});
}

void CWatermarkMotioner::XCrossSplitTrans()
{
    const MaskTransition t = beginMask();
    const int halfBand = truncInt(t.height / 2 * snapped(eased()));
    const int markWidth = truncInt(state().width * t.width);
    const int markHeight = truncInt(state().height * t.height);
    t.mask.eachKindOfRow(ownKind, [&](MaskRow &row, int y) {
        CrossEdges edges = crossEdges(t, y, halfBand);
        const bool bandsMeet = edges[2] <= edges[1];
        for (int &edge : edges)
            edge = std::clamp(edge, 0, t.width);
        row.runTo(edges[0], t.pending).runTo(edges[1], t.done);
        row.runTo(edges[2], t.pending).runTo(edges[3], t.done).finish(t.pending);
        if (markHeight < markWidth)
            featherCross(t, row, edges, bandsMeet);
        else if (markWidth < markHeight)
            halveCrossEdges(row, edges);
    });
}

void CWatermarkMotioner::ObliqueRowSplitTrans()
{
    const MaskTransition t = beginMask();
    const double q = limited(eased());
    const double reach = t.height / 2 + t.width / 2 * kObliqueSlope;
    double left = reach * (1 - q) / kObliqueSlope;
    double right = reach * (1 + q) / kObliqueSlope;
    t.mask.eachKindOfRow(ownKind, [&](MaskRow &row, int) {
        const int from = truncInt(left + 0.5);
        const int to = truncInt(right + 0.5);
        row.runTo(from, t.pending).runTo(to, t.done).finish(t.pending);
        featherOblique(t, row, from, to);
        left -= kObliqueShift;
        right -= kObliqueShift;
    });
}
