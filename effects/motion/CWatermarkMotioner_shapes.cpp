#include "CWatermarkMotioner.h"

#include "MaskDisc.h"
#include "MotionMath.h"
#include "Saturation.h"

namespace {

constexpr int kGridColumns = 20;
constexpr int kHorizontalSlats = 12;
constexpr int kVerticalSlats = 16;
/// A cell or slat needs two pixels to show a change.
constexpr int kSmallestCell = 2;

/// In every cell a centred square is done whose side is `share` of the cell's.
void paintGrid(const MaskTransition &t, double share)
{
    const int cell = std::min(t.width / kGridColumns, t.height);
    const int side = truncInt(cell * share) / 2 * 2;
    const int margin = (cell - side) / 2;
    const auto meetsSquares = [=](int y) {
        return y % cell >= margin && y % cell < margin + side;
    };
    t.mask.eachKindOfRow(meetsSquares, [&](MaskRow &row, int y) {
        const int level = t.level(meetsSquares(y));
        for (int x = margin; x < t.width; x += cell)
            row.runTo(x, t.pending).runTo(x + side, level);
        row.finish(t.pending);
    });
}

/// A centred disc is done; with a `share` of 1 the inner edge of its rim reaches the corners.
void paintDisc(const MaskTransition &t, double share, bool includesCircle)
{
    const int centreX = t.width / 2;
    const int centreY = t.height / 2;
    const int rim = truncInt(std::min(t.width, t.height) * 0.15);
    const auto square = float(double(centreX) * centreX + double(centreY) * centreY);
    const int radius = truncInt(truncInt(rim + std::sqrt(double(square))) * share);
    MaskDisc{centreX, centreY, radius, rim, includesCircle}.paint(
        t.mask, t.done, t.pending, [](double square) { return std::sqrt(square); });
}

/// A centred diamond is done whose half diagonals are `share` of the mask's sides. `rest` is
/// 1 - `share`, as the caller has it: computing it again could move an edge by a pixel.
void paintDiamond(const MaskTransition &t, double share, double rest)
{
    const double slope = double(t.height) / t.width;
    const int middle = t.height / 2;
    const int reach = truncInt((t.width / 2 * slope + t.height) * share);
    t.mask.eachRow([&](MaskRow &row, int y) {
        if (y >= middle - reach && y < middle + reach) {
            const double beyond = y < middle ? rest * t.height - y : y - share * t.height;
            const int margin = std::clamp(truncInt(beyond / slope), 0, t.width / 2);
            row.runTo(margin, t.pending).runTo(t.width - margin, t.done);
        }
        row.finish(t.pending);
    });
}

}  // namespace

void CWatermarkMotioner::GridZoomInTrans()
{
    if (state().maskWidth >= kGridColumns * kSmallestCell)
        paintGrid(beginMask(), clamped(eased()));
}

void CWatermarkMotioner::GridZoomOutTrans()
{
    if (state().maskWidth >= kGridColumns * kSmallestCell)
        paintGrid(beginMask().inverted(), 1 - clamped(eased()));
}

void CWatermarkMotioner::HorizontalShutterTrans()
{
    const int slat = state().maskHeight / kHorizontalSlats;
    if (slat < kSmallestCell)
        return;
    const MaskTransition t = beginMask();
    const int open = truncInt(slat * clamped(eased()));
    t.mask.eachRow([&](MaskRow &row, int y) { row.finish(t.level(y % slat < open)); });
}

void CWatermarkMotioner::VerticalShutterTrans()
{
    const int slat = state().maskWidth / kVerticalSlats;
    if (slat < kSmallestCell)
        return;
    const MaskTransition t = beginMask();
    const int open = truncInt(slat * clamped(eased()));
    t.mask.equalRows([&](MaskRow &row) {
        for (int x = 0; x < t.width; x += slat)
            row.runTo(x + open, t.done).runTo(x + slat, t.pending);
    });
}

void CWatermarkMotioner::RoundZoomInTrans()
{
    paintDisc(beginMask(overlap()), snapped(eased()), true);
}

void CWatermarkMotioner::RoundZoomOutTrans()
{
    paintDisc(beginMask(overlap()).inverted(), 1 - snapped(eased()), false);
}

void CWatermarkMotioner::StaircaseTrans()
{
    constexpr int kFullSteps = 11;  // the rows that remain make one more
    const MaskTransition t = beginMask();
    const int step = t.height / kFullSteps;
    const double front = (kFullSteps * step + t.width) * snapped(eased());
    t.mask.eachRow([&](MaskRow &row, int y) {
        const int lag = y < kFullSteps * step ? y / step * step : kFullSteps * step;
        t.bar(row, std::min(truncInt(front - lag), t.width - 1), true);
    });
}

void CWatermarkMotioner::PileUpTrans()
{
    // The blocks fall equally fast, and each a block's height less than the one before.
    const auto phase = phaseOf(snapped(eased()), {10, 9, 8, 7, 6, 5, 4, 3, 2, 1});
    if (!phase)
        return;
    const MaskTransition t = beginMask();
    const int block = t.height / 10;
    const int pileTop = t.height - phase->index * block;
    const int lowerEdge = truncInt(pileTop * phase->progress);
    t.mask.stack({{lowerEdge - block, t.pending}, {lowerEdge, t.done}, {pileTop, t.pending}},
                 t.done);
}

void CWatermarkMotioner::DiamondOutTrans()
{
    const double q = snapped(eased());
    paintDiamond(beginMask(), q, 1 - q);
}

void CWatermarkMotioner::DiamondInTrans()
{
    const double q = snapped(eased());
    paintDiamond(beginMask().inverted(), 1 - q, q);
}

void CWatermarkMotioner::CrossGratingTrans()
{
    constexpr int kStripes = 40;
    const MaskTransition t = beginMask({}, MaskMode::Paint);
    const double q = snapped(eased());
    const int size = t.height / kStripes;
    const int across = truncInt(t.width * q);
    const int down = truncInt(t.height * q);
    const auto fromLeft = [size](int y) {
        return y >= kStripes * size || y / size % 2 == 0;
    };
    const auto kindOf = [&](int y) {
        return std::array{fromLeft(y), t.barHasRow(y, down, true), t.barHasRow(y, down, false)};
    };
    t.mask.eachKindOfRow(kindOf, [&](MaskRow &row, int y) {
        t.bar(row, across, fromLeft(y));
        for (int x = 0; size > 0 && x < t.width; x += size) {
            // The narrow strip at the right covers the stripes with both of its levels.
            const bool isDone = t.barHasRow(y, down, x / size % 2 == 0);
            if (isDone || x + size > t.width)
                row.moveTo(x).runTo(x + size, t.level(isDone));
        }
    });
}
