#include "CWatermarkMotioner.h"

#include "MotionMath.h"
#include "Saturation.h"

void CWatermarkMotioner::RippleTrans()
{
    const MaskTransition t = beginMask({}, MaskMode::Paint);
    const double q = clamped(eased(Span::Plain));
    if (q >= 0.9) {
        t.mask.fill(truncInt((enters() ? q : 1 - q) * 255));
        return;
    }
    const double rest = 1 - q;
    const double strength = std::pow(rest, 1.0 / 3);
    const auto levelAt = [&](int x) {
        const double u = double(x) / t.width - 0.5;
        const double wave = std::cos(u * 30 * rest) * std::pow(2.71828, -5 * u * u) * strength;
        return std::clamp(truncInt((enters() ? wave : 1 - wave) * 255), 0, 255);
    };
    t.mask.equalRows([&](MaskRow &row) { row.rampTo(t.width, levelAt); });
}

void CWatermarkMotioner::LEraseDownREraseUpTrans()
{
    const MaskTransition t = beginMask();
    const double q = clamped(eased(Span::Plain));
    const int leftEdge = truncInt(t.height * q);
    const int rightEdge = truncInt((1 - q) * t.height);
    t.mask.eachRow([&](MaskRow &row, int y) {
        row.runTo(t.width / 2, t.level(y < leftEdge)).finish(t.level(y >= rightEdge));
    });
}

void CWatermarkMotioner::UEraseRightDEraseLeftTrans()
{
    const MaskTransition t = beginMask();
    const double q = clamped(eased(Span::Plain));
    t.mask.eachRow([&](MaskRow &row, int y) {
        if (y < t.height / 2)
            t.bar(row, truncInt(t.width * q), true);
        else
            t.bar(row, t.width - truncInt((1 - q) * t.width), false);
    });
}

void CWatermarkMotioner::WaveMovesUpTrans()
{
    const int amplitude = (state().maskHeight / 20 + 1) / 2;
    if (amplitude < 1 || !hasMask())
        return;
    const MaskTransition t = beginMask({}, MaskMode::Paint);
    const double p = progress(Span::Plain);
    const double sway = std::cos(4 * kMotionPi * p + kMotionPi / 2) * 0.125;
    const int trough = truncInt((2 * amplitude + t.height) * (sway + (1 - p)));
    const int wavelength = t.width / 10;
    const double frequency = wavelength > 0 ? 2 * kMotionPi / wavelength : 0;
    const int drift = truncInt(t.width * p);
    const auto inMask = [&t](int y) {
        return std::min(y, t.height - 1);
    };

    std::vector<int> edge(std::size_t(t.width));
    for (int x = 0; x < t.width; ++x)
        edge[x] = truncInt(std::sin((x - drift) * frequency) * amplitude + (trough - amplitude));
    t.mask.eachRow([&](MaskRow &row, int y) {
        if (y >= inMask(trough - 2 * amplitude) && y < inMask(trough))
            row.rampTo(t.width, [&](int x) { return t.level(y >= edge[x]); });
        else
            row.finish(t.level(y >= inMask(trough)));
    });
}
