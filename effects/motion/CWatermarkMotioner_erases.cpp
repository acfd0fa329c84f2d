#include "CWatermarkMotioner.h"

#include "MotionMath.h"
#include "Saturation.h"

namespace {

void eraseFromLeft(const MaskTransition &t, double share)
{
    t.box({0, 0, truncInt(t.width * share), t.height});
}

}  // namespace

void CWatermarkMotioner::EraseLeftTrans()
{
    eraseFromLeft(beginMask(), clamped(eased()));
}

void CWatermarkMotioner::EraseRightTrans()
{
    const MaskTransition t = beginMask();
    t.box({t.width - truncInt(t.width * clamped(eased())), 0, t.width, t.height});
}

void CWatermarkMotioner::EraseUpTrans()
{
    const MaskTransition t = beginMask();
    t.box({0, t.height - truncInt(t.height * clamped(eased())), t.width, t.height});
}

void CWatermarkMotioner::EraseDownTrans()
{
    const MaskTransition t = beginMask();
    t.box({0, 0, t.width, truncInt(t.height * clamped(eased()))});
}

void CWatermarkMotioner::softErase(Qt::Orientation direction, bool backward)
{
    const int size = direction == Qt::Horizontal ? state().maskWidth : state().maskHeight;
    const int band = size / 4;
    if (band < 1)
        return;
    const MaskTransition t = beginMask(overlap());
    const double q = clamped(eased());
    const int end = truncInt((double(size) + band) * (backward ? 1 - q : q));
    const int start = end - band;
    const int before = t.level(!backward);
    const int after = t.level(backward);
    const auto levelAt = [=](int place) {
        return before + double(place - start + 1) * (after - before) / band;
    };
    t.mask.eachRow([&](MaskRow &row, int y) {
        if (direction == Qt::Horizontal)
            row.runTo(start, before).rampTo(end, levelAt).finish(after);
        else if (y >= start && y < end)
            row.fade(levelAt(y));
        else
            row.finish(y < start ? before : after);
    });
}

void CWatermarkMotioner::LinearWipeTrans()
{
    const MaskTransition t = beginMask(overlap(Overlap::Border::Excluded));
    const int side = std::min(t.width, t.height);
    const int halfBand = side / 4;
    const double step = double(t.pending - t.done) / std::max(side / 2, 1);
    const int edge = truncInt((t.width + t.height) * clamped(eased()));
    t.mask.eachRow([&](MaskRow &row, int y) {
        const int start = edge - halfBand - y;
        const auto levelAt = [=, first = t.done](int x) {
            return first + (x - start) * step;
        };
        row.runTo(start, t.done).rampTo(start + 2 * halfBand, levelAt).finish(t.pending);
    });
}

void CWatermarkMotioner::TriangleEraseTrans()
{
    const MaskTransition t = beginMask();
    const int middle = t.height / 2;
    const double tip = (t.width + t.height - middle) * snapped(eased());
    t.mask.eachRow(
        [&](MaskRow &row, int y) { t.bar(row, truncInt(tip - std::abs(y - middle)), true); });
}

void CWatermarkMotioner::PullDownTrans()
{
    const MaskTransition t = beginMask();
    const double q = clamped(eased(Span::Plain));
    const int curtain = truncInt(t.height * (1 - std::abs(1 - 2 * q)));
    t.mask.stack({{curtain, kMaskHidden}}, t.level(q >= 0.5));
}

void CWatermarkMotioner::Test1Trans()
{
    const double share = 0.5 - std::cos(eased() * kMotionPi) * 0.5;
    eraseFromLeft(beginMask({}, MaskMode::Paint), clamped(share));
}

void CWatermarkMotioner::Test2Trans()
{
    // The factor is 1 / (2 tan 1.2).
    const double share = std::tan((eased() - 0.5) * 2.4) * 0.1943897846841025 + 0.5;
    eraseFromLeft(beginMask({}, MaskMode::Paint), clamped(share));
}
