#include "CWatermarkMotioner.h"

#include "MotionMath.h"
#include "Saturation.h"

namespace {

/// Moves the rectangle so that turning it about its centre looks like a swing about its top left
/// corner.
void swingAboutCorner(WM_MN::WMMotionChangeParam &s, int degrees)
{
    const double w = s.maskWidth;
    const double h = s.maskHeight;
    const double halfWidth = truncInt(s.width * w) >> 1;
    const double halfHeight = truncInt(s.height * h) >> 1;
    if (degrees == 0 || w < 1 || h < 1 || (halfWidth == 0 && halfHeight == 0))
        return;
    double direction = std::atan(halfHeight / halfWidth) / kMotionPi * 180 + degrees;
    if (std::abs(direction - 90) < kMotionTolerance)
        direction = 91;  // the vertical has no tangent
    const double tangent = std::tan(radiansOf(direction));
    const double across =
        std::sqrt((halfHeight * halfHeight + halfWidth * halfWidth) / (tangent * tangent + 1));
    const double cornerX = s.left * w;
    const double centreX = direction > 90 ? cornerX - across : cornerX + across;
    s.left = (centreX - halfWidth) / w;
    s.top = (std::abs((centreX - cornerX) * tangent + s.top * h) - halfHeight) / h;
}

}  // namespace

void CWatermarkMotioner::push(double &coordinate, int sign)
{
    if (enters())
        coordinate -= sign;
    coordinate += sign * snapped(eased());
}

void CWatermarkMotioner::PressTrans()
{
    if (enters()) {
        PushDownTrans();
        return;
    }
    auto &s = state();
    const double q = snapped(eased());
    s.top += (1 - s.top) * q;
    s.height -= s.height * q;
}

void CWatermarkMotioner::RotateSwitchTrans()
{
    const double q = clamped(eased(Span::Plain));
    if (hideIf(enters() == (q < 0.5)))
        return;
    const int degrees = truncInt((enters() ? 1 - q : q) * 200);
    swingAboutCorner(state(), degrees);
    state().angle = truncInt(double(state().angle) + degrees);
}

void CWatermarkMotioner::ZoomTrans()
{
    const double q = clamped(eased());
    if (!hideIf(enters() == (q < 0.5)))
        scaleAboutCentre(1 - 2 * (enters() ? 1 - q : q) * 0.96);
}

void CWatermarkMotioner::StorageTrans()
{
    const double q = clamped(eased(Span::Plain));
    if (!hasMask() || hideIf(enters() ? q < 0.5 : q > 0.5))
        return;
    auto &s = state();
    const double stowed = 2 * (enters() ? 1 - q : q);
    s.left += 0.4 * stowed * s.width;
    s.top += 1.2 * stowed * s.height;
    s.width *= 1 - 0.8 * stowed;
    s.height *= 1 - 0.96 * stowed;
}

void CWatermarkMotioner::FadeRotateTrans()
{
    const double q = snapped(eased());
    scaleAboutCentre(enters() ? 0.5 * q + 0.5 : 1 - 0.5 * q);
    state().angle = truncInt(enters() ? 90 * q - 90 : state().angle + 90 * q);
    scaleAlpha(enters() ? q : 1 - q);
}

void CWatermarkMotioner::TwirlTrans()
{
    const double c = snapped(sCurve(progress()));
    if (hideIf(enters() ? c <= 0.5 : c >= 0.5))
        return;
    state().angle = truncInt(1800 * c + 0.5);
    scaleAboutCentre(enters() ? 2 * (c - 0.5) * 0.95 + 0.05 : 1 - 1.9 * c);
}

void CWatermarkMotioner::flip(double &coordinate, double &size)
{
    const double c = std::min(sCurve(progress(Span::Plain)), 1.0);
    if (hideIf(enters() ? c < 0.55 : c > 0.45))
        return;
    const double share = (enters() ? c - 0.55 : 0.45 - c) / 0.45;
    size *= share;
    coordinate += (0.5 - coordinate) * (1 - share);
}

void CWatermarkMotioner::FadeTrans()
{
    const double q = limited(eased());
    scaleAlpha(limited(enters() ? 2.5 * (q - 0.6) : 1 - 2.5 * q));
}

void CWatermarkMotioner::fadeMask(const Overlap &opaque)
{
    const double level = enters() ? 255 * progress() : 255 - 255 * progress();
    beginMask(opaque).mask.eachRow([level](MaskRow &row, int) { row.fade(level); });
}

void CWatermarkMotioner::AlphaTrans()
{
    fadeMask(overlap<int>());
}

void CWatermarkMotioner::FadeGrayTrans()
{
    if (!hasMask())
        return;
    fadeMask(overlap());
    const double share = enters() ? progress() : 1 - progress();
    std::uint32_t &saturation = state().colourPercent[1];
    saturation = std::uint32_t(saturation * share * share);
}
