#include "CWatermarkMotioner.h"

#include "MotionMath.h"
#include "Saturation.h"

namespace {

// Transitions in three phases stand still between these two marks.
constexpr double kFirstPhase = 0.45;  // also the length of the third
constexpr double kThirdPhase = 0.55;

/// From the first to the last pixel given, but at least the 2 by 2 around the centre.
MaskBox aroundCentre(const MaskTransition &t, double left, double top, double right, double bottom)
{
    return {std::min(truncInt(left), t.width / 2 - 1), std::min(truncInt(top), t.height / 2 - 1),
            std::max(truncInt(right), t.width / 2) + 1,
            std::max(truncInt(bottom), t.height / 2) + 1};
}

/// Four strips, each from one corner anticlockwise along the border.
void paintGrowingBorder(const MaskTransition &t, int border, double q)
{
    const int down = truncInt((t.height - border) * q / kFirstPhase);
    const int across = truncInt((t.width - border) * q / kFirstPhase);
    t.mask.eachRow([&](MaskRow &row, int y) {
        const auto fromEdge = [&](bool fromTop) {
            return t.barHasRow(y, border, !fromTop) ? across
                   : t.barHasRow(y, down, fromTop)  ? border
                                                    : 0;
        };
        row.runTo(fromEdge(true), t.done)
            .runTo(t.width - fromEdge(false), t.pending)
            .finish(t.done);
    });
}

/// The whole border, and a rectangle that has grown in the centre for `time` of the progress.
void paintFillingBorder(const MaskTransition &t, int border, double time)
{
    const MaskBox inner{border, border, t.width - border, t.height - border};
    const int across = truncInt((inner.right - border) * time / kFirstPhase);
    const int down = truncInt((inner.bottom - border) * time / kFirstPhase);
    const int left = (t.width - across) / 2;
    const int top = (t.height - down) / 2;
    t.mask.eachRow([&](MaskRow &row, int y) {
        if (inner.hasRow(y)) {
            row.runTo(inner.left, t.done);
            if (y >= top && y < top + down)
                row.runTo(left, t.pending).runTo(left + across, t.done);
            row.runTo(inner.right, t.pending);
        }
        row.finish(t.done);
    });
}

}  // namespace

void CWatermarkMotioner::InsertTrans()
{
    const MaskTransition t = beginMask();
    const double q = clamped(eased());
    t.box({0, 0, truncInt(t.width * q), truncInt(t.height * q)});
}

void CWatermarkMotioner::InsertCenterTrans()
{
    const MaskTransition t = beginMask();
    const double q = snapped(eased());
    const int x = t.width / 2;
    const int y = t.height / 2;
    t.box(aroundCentre(t, x - x * q, y - y * q, x * q + x, y * q + y));
}

void CWatermarkMotioner::InsertCenter1Trans()
{
    const MaskTransition t = beginMask();
    const double q = snapped(eased());
    const double x = t.width / 2 * q;
    const double y = t.height / 2 * q;
    t.inverted().box(aroundCentre(t, x, y, t.width - x, t.height - y));
}

void CWatermarkMotioner::insert(Qt::Orientation direction, int sign)
{
    if (!hasMask())
        return;
    const double q = limited(eased());
    const bool horizontal = direction == Qt::Horizontal;
    if (enters()) {
        double &coordinate = horizontal ? state().left : state().top;
        const double way = sign * (horizontal ? state().width : state().height);
        coordinate = coordinate - way + q * way;
        return;
    }
    const MaskTransition t = beginMask();
    const int size = horizontal ? t.width : t.height;
    const int edge = truncInt(sign > 0 ? size * q : size - q * size);
    t.mask.box({0, 0, horizontal ? edge : t.width, horizontal ? t.height : edge}, t.level(sign > 0),
               t.level(sign < 0));
}

void CWatermarkMotioner::LInsertUpREraseRightTrans()
{
    if (!hasMask())
        return;
    const MaskTransition t = beginMask();
    const double q = clamped(eased(Span::Plain));
    const int half = t.width / 2;
    MaskBox box{0, 0, half, t.height};
    if (q <= kFirstPhase) {
        box.top = truncInt((0.5 - q) * t.height * 2);
        if (enters())
            state().top += (kFirstPhase - q) / kFirstPhase;
    } else if (q > kThirdPhase) {
        box.right = truncInt((q - kThirdPhase) * (t.width - half) / kFirstPhase + half);
    }
    t.box(box);
}

void CWatermarkMotioner::ArroundZoomInTrans()
{
    const MaskTransition t = beginMask();
    const double q = clamped(eased(Span::Plain));
    const int border = std::min(t.width, t.height) / 4;
    if (q < kFirstPhase)
        paintGrowingBorder(t, border, q);
    else
        paintFillingBorder(t, border, std::max(q - kThirdPhase, 0.0));
}
