#include "CWatermarkMotioner.h"

#include "MaskWedge.h"
#include "MotionMath.h"
#include "Saturation.h"

namespace {

constexpr double kSweepBand = 20;  // degrees
constexpr double kScanBand = 40;
constexpr double kSectorBandRadians = 0.5235987756666667;  // 30 degrees
constexpr int kBesideBeam = 170;                           // the level by which the radar dims

using CentreColumn = MaskWedge::CentreColumn;

/// The level for a direction, in a band that has `t.done` at `rear` and `t.pending` `width` degrees
/// further clockwise; anticlockwise when that is negative.
auto bandLevels(const MaskTransition &t, double rear, double width, bool rounds)
{
    return [rear, slope = (t.pending - t.done) / width, first = t.done,
            rounding = rounds ? 0.5 : 0](double direction) {
        return int(std::min(std::max(first + slope * (direction - rear), 0.0), 255.0) + rounding);
    };
}

/// Two rays with these tangents start below the bottom left corner. Each row is done up to the
/// first and pending from the second on.
void paintSector(const MaskTransition &t, double firstTangent, double secondTangent)
{
    const int leftmost = truncInt(-t.height * 0.57735 + 0.5);  // of a ray 30 degrees further left
    t.mask.eachRow([&](MaskRow &row, int y) {
        const auto crossing = [&](double tangent) {
            const bool isFlat = std::abs(tangent) <= kMotionTolerance;
            return isFlat ? t.width : std::min(truncInt((y - t.height) / tangent), t.width);
        };
        const int start = std::max(crossing(firstTangent), leftmost);
        const int second = crossing(secondTangent);
        const int end = second < 0 ? t.width : second;  // the ray has left the mask below
        const auto levelAt = [=, first = t.done, change = t.pending - t.done](int x) {
            return int(first + double(x - start + 1) * change / (end - start) + 0.5);
        };
        row.runTo(start, t.done).rampTo(end, levelAt).finish(t.pending);
    });
}

/// In radians: up to 120 degrees, so that the band leaves the mask too.
double sectorTurn(double q)
{
    return 2 * q * kMotionPi / 3;
}

/// The two ends of a scan's band, clockwise, each in 0 to 360 degrees.
struct ScanBand
{
    double first;
    double last;

    ScanBand(double turned, bool clockwise)
    {
        const auto wrapped = [](double angle) {
            return angle < 0 ? angle + 360 : angle > 360 ? angle - 360 : angle;
        };
        const double ray = wrapped(clockwise ? 270 + turned : 270 - turned);
        first = clockwise ? wrapped(ray - kScanBand) : ray;
        last = clockwise ? ray : wrapped(ray + kScanBand);
    }

    /// An end on the horizontal counts as around it: no row can be cut with that ray.
    bool isAround(double direction) const
    {
        const double middle = first + kScanBand / 2;
        return std::abs(std::remainder(middle - direction, 360)) <= kScanBand / 2 + 1e-6;
    }
};

/// A ray that has `turned` by 0 to 400 degrees from straight up.
void paintScan(const MaskTransition &t, double turned, bool clockwise)
{
    const ScanBand band(turned, clockwise);
    const int before = t.level(clockwise);
    const int after = t.level(!clockwise);
    MaskWedge wedge(t.mask, {std::tan(radiansOf(band.first)), before},
                    {std::tan(radiansOf(band.last)), after});
    const double rear = clockwise ? band.first : band.last;
    const double width = clockwise ? kScanBand : -kScanBand;
    if (band.isAround(180)) {
        wedge.fill(wedge.right(), before);
        wedge.paintByColumns(wedge.left(), bandLevels(t, rear, width, clockwise));
    } else if (band.isAround(0)) {
        wedge.fill(wedge.left(), after);
        wedge.paintByColumns(wedge.right(),
                             bandLevels(t, rear < 180 ? rear + 360 : rear, width, clockwise));
    } else if (band.first < 180) {
        wedge.fill(wedge.upper().cutTo(wedge.left()), after);
        wedge.fill(wedge.upper().cutTo(wedge.right()), before);
        wedge.paintByRows(wedge.lower(),
                          clockwise ? CentreColumn::AsNextColumn : CentreColumn::Vertical,
                          bandLevels(t, rear, width, clockwise));
    } else {
        // The band neither reaches behind its start nor passes it again.
        const bool ends = turned > 180;
        const bool isLeft = ends == clockwise;
        wedge.fill(wedge.lower(), t.level(ends));
        wedge.fill(wedge.upper().cutTo(isLeft ? wedge.right() : wedge.left()), t.level(ends));
        wedge.paintByRows(wedge.upper().cutTo(isLeft ? wedge.left() : wedge.right()),
                          CentreColumn::AsNextColumn, bandLevels(t, rear, width, true));
    }
}

/// The level for a direction, in a radar beam that brightens clockwise from `rear`.
auto smoothBeam(double rear)
{
    return [rear](double direction) {
        const double into = std::min(std::max(direction - rear, 0.0), kScanBand);
        return int(into * (double(kMaskShown - kBesideBeam) / kScanBand) + kBesideBeam);
    };
}

/// The same in whole degrees.
auto steppedBeam(double rear)
{
    return [rear](double direction) {
        return smoothBeam(0)(int(direction - rear + 0.5));
    };
}

}  // namespace

void CWatermarkMotioner::SweepTrans()
{
    const MaskTransition t = beginMask(overlap());
    const int turned = truncInt(200 * clamped(eased(Span::Plain)));
    const double rear = turned + 90 - kSweepBand;
    MaskWedge wedge(t.mask, {std::tan(radiansOf(rear)), t.done},
                    {std::tan(radiansOf(turned + 90)), t.pending});
    // The line is two opposite rays, of which `rear` belongs to the left one.
    const auto levels = [&](double turn, bool rounds) {
        return bandLevels(t, rear + turn, kSweepBand, rounds);
    };
    if (turned >= 90 && rear <= 180) {
        wedge.paintByColumns(wedge.left(), levels(0, false));
        wedge.paintByColumns(wedge.right(), levels(180, false));
        return;
    }
    // It passes two opposite quarters; the other two lie wholly before or behind it.
    const bool ends = turned >= 90;
    const MaskBox above = ends ? wedge.left() : wedge.right();
    const MaskBox below = ends ? wedge.right() : wedge.left();
    wedge.paintByRows(wedge.upper().cutTo(above), CentreColumn::Computed,
                      levels(ends ? 0 : 180, !ends));
    wedge.paintByRows(wedge.lower().cutTo(below), CentreColumn::Computed,
                      levels(ends ? -180 : 0, false));
    wedge.fill(wedge.upper().cutTo(below), t.level(ends));
    wedge.fill(wedge.lower().cutTo(above), t.level(ends));
}

void CWatermarkMotioner::SectorClockwiseTrans()
{
    const double ray = kMotionPi / 2 + sectorTurn(snapped(eased()));
    paintSector(beginMask(overlap()), std::tan(ray - kSectorBandRadians), std::tan(ray));
}

void CWatermarkMotioner::SectorAntiClockwiseTrans()
{
    const double ray = -sectorTurn(snapped(eased()));
    paintSector(beginMask(overlap()).inverted(), std::tan(ray), std::tan(ray + kSectorBandRadians));
}

void CWatermarkMotioner::ScanTrans()
{
    paintScan(beginMask(overlap()), 400 * snapped(eased()), false);
}

void CWatermarkMotioner::ScanClockwiseTrans()
{
    paintScan(beginMask(overlap()), 400 * snapped(eased()), true);
}

void CWatermarkMotioner::RadarMotion()
{
    const MaskPainter mask(state(), MaskMode::BlendRunsPaintRamps);
    const ScanBand beam(truncInt(360 * loopProgress()), true);
    const int rear = int(beam.first);
    const auto side = [](double degrees) {
        return MaskWedge::Side{std::tan(int(degrees) % 360 / 180.0 * kMotionPi), kBesideBeam};
    };
    MaskWedge wedge(mask, side(beam.first), side(beam.last));
    if (beam.isAround(180)) {
        wedge.fill(wedge.right(), kBesideBeam);
        wedge.paintByColumns(wedge.left(), smoothBeam(rear));
    } else if (beam.isAround(0)) {
        wedge.fill(wedge.left(), kBesideBeam);
        wedge.paintByColumns(wedge.right(), smoothBeam(rear == 0 ? 360 : rear));
    } else if (rear < 180) {
        wedge.fill(wedge.upper(), kBesideBeam);
        wedge.paintByRows(wedge.lower(), CentreColumn::Vertical, steppedBeam(rear));
    } else {
        wedge.fill(wedge.lower(), kBesideBeam);
        wedge.paintByRows(wedge.upper(), CentreColumn::AsNextColumn, steppedBeam(rear));
    }
}
