#include "CWatermarkMotioner.h"

#include "MotionMath.h"
#include "Saturation.h"

void CWatermarkMotioner::setFilter(const char *name, double strength)
{
    state().filterName = name;
    state().filterIntensity = truncInt(strength * 10000);
}

void CWatermarkMotioner::FlipRollTF(const char *filterName)
{
    const double c = sCurve(progress());
    if (filterName && !hideIf(enters() ? c < 0.5 : c > 0.5))
        setFilter(filterName, c);
}

void CWatermarkMotioner::RippleTF()
{
    if (!hasMask())
        return;
    AlphaTrans();
    if (enters())
        setFilter("", 0);
    else
        setFilter("Ripple", progress());
}

void CWatermarkMotioner::WarpTrans()
{
    const double c = sCurve(progress());
    if (hideIf(enters() == (c < 0.5)))
        return;
    if (!enters()) {
        state().angle = truncInt(state().angle + 60 * c);
        scaleAboutCentre(4 * c + 1);
        shake(0.005);
        setFilter("Zoom Blur", 2 * c);
        return;
    }
    if (c < 0.9)
        setFilter("Tile Zoom Blur", c);
    if (c >= 0.7)
        scaleAboutCentre(1.3 - 0.3 * (c - 0.7) / (1.0 - 0.7));
    else if (c > 0.67)
        scaleAboutCentre(1 + 0.4 * (c - 0.67) / (0.7 - 0.67));
    if (c > 0.65 && c < 0.95)
        shake(0.01);
}

void CWatermarkMotioner::WarpZoomTrans()
{
    constexpr double kSettling = 0.94;  // from here on the watermark is sharp and slides home
    const double c = sCurve(progress());
    if (hideIf(enters() == (c < 0.5)))
        return;
    if (c <= kSettling)
        setFilter("Tile Zoom Blur 1", c);
    if (!enters())
        return;
    auto &s = state();
    const double rest = 1 - c;
    const double factor = 2 * rest + 1;
    s.left += (s.width - factor * s.width) * 0.5;
    s.left -= (c <= kSettling ? 0.06 : rest) * s.width;
    s.top -= 0.5 * s.height * std::max(0.0, (kSettling - c) / (kSettling - 0.5));
    s.width *= factor;
    s.height *= factor;
}
