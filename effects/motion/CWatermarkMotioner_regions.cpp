#include "CWatermarkMotioner.h"

#include "ArcTangent.h"
#include "MaskDisc.h"
#include "MotionMath.h"
#include "Saturation.h"

namespace {

/// The pixels that a watermark covers, turned or not; they may reach beyond the mask.
struct Region
{
    int x;
    int y;
    int width;
    int height;

    explicit Region(const WM_MN::WMMotionChangeParam &s)
        : x(truncInt((s.left - 0.5 * s.width) * s.maskWidth + 0.5))
        , y(truncInt((s.top - 0.5 * s.height) * s.maskHeight + 0.5))
        , width(truncInt(s.maskWidth * s.width + 0.5))
        , height(truncInt(s.maskHeight * s.height + 0.5))
    {
        if (s.angle % 360 != 0)
            CWatermarkMotioner::GetRotatedOutRect(x, y, width, height, s.angle, x, y, width,
                                                  height);
    }

    int centreX() const { return x + width / 2; }
    int centreY() const { return y + height / 2; }
    MaskBox box() const { return {x, y, x + width, y + height}; }
};

/// One frame of a motion that overwrites a region, whatever the mask held.
struct RegionFrame
{
    Region region;
    MaskTransition whole;
    MaskPainter mask;  // the region's part of it
    int done;
    int pending;
    double progress;

    RegionFrame(WM_MN::WMMotionChangeParam &state, bool enters, double progress)
        : region(state)
        , whole(MaskPainter(state, MaskMode::Paint), enters)
        , mask(whole.mask.within(region.box()))
        , done(whole.done)
        , pending(whole.pending)
        , progress(progress)
    {
    }

    int feather(double share) const
    {
        return truncInt(std::min(whole.width, whole.height) * share);
    }
};

/// A quarter turn about a point a little left of the region's bottom left corner.
void paintRoll(const RegionFrame &f)
{
    constexpr double kBand = 20;  // degrees
    MaskBox box = f.region.box();
    box.left -= truncInt(f.region.width * 0.1);
    const double rear = 90 * f.progress;
    f.whole.mask.within(box).eachRow([&](MaskRow &row, int y) {
        const auto angleAt = [&](int x) {
            return degreesOf(ArcTangent::of(x - box.left, box.bottom - y));
        };
        const int from =
            firstColumn(row.left(), row.right(), [&](int x) { return angleAt(x) >= rear; });
        const int to =
            firstColumn(from, row.right(), [&](int x) { return angleAt(x) > rear + kBand; });
        const auto levelAt = [&](int x) {
            return int((angleAt(x) - rear) * (f.pending - f.done) / kBand + f.done);
        };
        row.runTo(from, f.done).rampTo(to, levelAt).finish(f.pending);
    });
}

void paintPinwheel(const RegionFrame &f)
{
    const double p = snapped(f.progress);
    if (p == 0 || p == 1) {
        f.mask.fill(f.whole.level(p == 1));
        return;
    }
    const double firstTangent = std::tan(-kMotionPi * p * 0.5);
    const double secondTangent = std::tan((1 - p) * kMotionPi * 0.5);
    const int centreX = f.region.centreX();
    f.mask.eachRow([&](MaskRow &row, int y) {
        const int dy = y - f.region.centreY();
        const auto [left, right] = std::minmax(
            {truncInt(dy / firstTangent + centreX), truncInt(dy / secondTangent + centreX)});
        const int first = f.whole.level(dy >= 0);
        const int second = f.whole.level(dy < 0);
        row.runTo(left, first).runTo(centreX, second).runTo(right, first).finish(second);
    });
}

/// A feathered band that opens from a line rising by 30 degrees through the centre.
void paintSkewSplit(const RegionFrame &f)
{
    constexpr double kSlope = 0.58;
    const Region &region = f.region;
    const int feather = f.feather(0.04);
    const int halfBand =
        truncInt((truncInt(region.width / 2 * kSlope) + region.height / 2) * f.progress);
    const int halfCore = std::max(halfBand - feather, 0);
    f.mask.eachRow([&](MaskRow &row, int y) {
        // Rows from the line down to the pixel; they grow toward the right.
        const auto below = [y, centreX = region.centreX(), centreY = region.centreY()](int x) {
            return y - int((x - centreX) * -kSlope + centreY);
        };
        const auto reaching = [&](int rows) {
            return firstColumn(row.left(), row.right(), [&](int x) { return below(x) >= rows; });
        };
        const auto levelAt = [=, first = f.pending, change = f.done - f.pending](int x) {
            return int(first + double(halfBand - std::abs(below(x))) * change / feather);
        };
        row.runTo(reaching(-halfBand), f.pending).rampTo(reaching(-halfCore), levelAt);
        row.runTo(reaching(halfCore), f.done).rampTo(reaching(halfBand), levelAt).finish(f.pending);
    });
}

void paintRoundZoom(const RegionFrame &f)
{
    const Region &region = f.region;
    const int rim = f.feather(0.08);
    const double halfWidth = region.width / 2;
    const double halfHeight = region.height / 2;
    const float square = float(halfHeight * halfHeight) + float(halfWidth) * float(halfWidth);
    const int radius = truncInt(f.progress * truncInt(rim + std::sqrt(double(square))));
    MaskDisc{region.centreX(), region.centreY(), radius, rim, true}.paint(
        f.mask, f.done, f.pending, [](double square) { return std::sqrt(double(float(square))); });
}

/// Lays the inside mask over the watermark's region.
void placeInsideMask(WM_MN::WMMotionChangeParam &s)
{
    const Region region(s);
    const bool isTurned = s.angle % 360 != 0;
    const double width = isTurned ? double(region.width) / s.maskWidth : s.width;
    const double height = isTurned ? double(region.height) / s.maskHeight : s.height;
    s.insideMaskRect = {s.left - width / 2, s.top - height / 2, width, height};
}

constexpr int kDropStrips = 6;

}  // namespace

void CWatermarkMotioner::RollClockwiseEnter()
{
    paintRoll({state(), true, progress(Span::Trimmed)});
}

void CWatermarkMotioner::RollClockwiseExit()
{
    paintRoll({state(), false, progress(Span::Trimmed)});
}

void CWatermarkMotioner::PinwheelEnter()
{
    paintPinwheel({state(), true, progress(Span::Trimmed)});
}

void CWatermarkMotioner::PinwheelExit()
{
    paintPinwheel({state(), false, progress(Span::Trimmed)});
}

void CWatermarkMotioner::SkewSplitEnter()
{
    paintSkewSplit({state(), true, progress(Span::Trimmed)});
}

void CWatermarkMotioner::SkewSplitExit()
{
    paintSkewSplit({state(), false, progress(Span::Trimmed)});
}

void CWatermarkMotioner::RoundZoomInEnter()
{
    paintRoundZoom({state(), true, progress(Span::Trimmed)});
}

void CWatermarkMotioner::RoundZoomInExit()
{
    paintRoundZoom({state(), false, progress(Span::Trimmed)});
}

void CWatermarkMotioner::DropEnter()
{
    const RegionFrame f(state(), true, progress(Span::Trimmed));
    const auto phase = phaseOf(f.progress, {6, 5, 4, 3, 2, 1});
    if (!phase)
        return;
    const int strip = f.region.height / kDropStrips;
    const int way = f.region.height - phase->index * strip;
    const int lowerEdge = truncInt(way * phase->progress + f.region.y);
    f.mask.stack({{lowerEdge - strip, kMaskHidden},
                  {lowerEdge, kMaskShown},
                  {f.region.y + way, kMaskHidden}},
                 kMaskShown);
}

void CWatermarkMotioner::DropExit()
{
    const RegionFrame f(state(), false, progress(Span::Trimmed));
    const auto phase = phaseOf(f.progress, {1, 2, 3, 4, 5, 6});
    if (!phase) {
        f.mask.fill(kMaskHidden);
        return;
    }
    const int strip = f.region.height / kDropStrips;
    const int standing = (kDropStrips - 1 - phase->index) * strip;
    const int start = f.region.y + standing;
    const int upperEdge = truncInt((f.region.height - standing) * phase->progress + start);
    f.mask.stack({{start, kMaskShown}, {upperEdge, kMaskHidden}, {upperEdge + strip, kMaskShown}},
                 kMaskHidden);
}

void CWatermarkMotioner::EvaporateEnter()
{
    if (InsideMaskAddEnter())
        placeInsideMask(state());
}

void CWatermarkMotioner::EvaporateExit()
{
    if (InsideMaskAddExit())
        placeInsideMask(state());
}
