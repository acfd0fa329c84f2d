#include "CWatermarkMotioner.h"

#include "MotionMath.h"
#include "Saturation.h"

namespace {

/// From 0 down to -0.05, up to 0.05 and back to 0, in straight lines.
double swingOf(double q)
{
    if (q < 0.25)
        return -0.2 * q;
    return q < 0.75 ? (q - 0.5) * 0.2 : (q - 1) * -0.2;
}

/// The height of three ever smaller hops, in fractions of the frame.
double jumpOf(double q)
{
    struct Arc
    {
        double end;
        double height;  // at its start
        double speed;
    };
    constexpr Arc kArcs[] = {{0.25, 0, 2.45},   {0.5, 0.30625, 0}, {0.65, 0, 1.47},
                             {0.8, 0.11025, 0}, {0.9, 0, 0.98},    {1, 0.049, 0}};
    double start = 0;
    for (const Arc &arc : kArcs) {
        const double time = q - start;
        if (q - arc.end < kMotionTolerance)
            return arc.height + arc.speed * time - 4.9 * (time * time);
        start = arc.end;
    }
    return 0;
}

/// Out of the frame at one edge and in again at the opposite one.
void roll(double &coordinate, double size, int sign, double q)
{
    coordinate += sign * q * (size + 1);
    if (sign < 0 && coordinate < -size)
        coordinate += size + 1;
    else if (sign > 0 && coordinate > 1)
        coordinate = coordinate - 1 - size;
}

}  // namespace

double CWatermarkMotioner::loopProgress() const
{
    return snapped(eased(Span::Trimmed));
}

void CWatermarkMotioner::RotateMotion()
{
    if (m_variable.duration > 0)
        state().angle =
            int((truncInt(360 * loopProgress()) % 360 + std::int64_t(state().angle)) % 360);
}

void CWatermarkMotioner::EnlargedMotion()
{
    const std::uint64_t duration = m_variable.duration;
    if (duration == 0)
        return;
    const double q = snapped(ease(double(m_work.elapsed % duration) / double(duration)));
    scaleAboutCentre((0.4 * q + 1) * 0.8);
}

void CWatermarkMotioner::ClockwiseRotateZoomInMotion()
{
    const double q = loopProgress();
    scaleAboutCentre((q + 1) * 0.5);
    state().angle = truncInt(double(state().angle) + truncInt(360 * q));
}

void CWatermarkMotioner::Down1Motion()
{
    const double q = loopProgress();
    state().top += 10 * q <= 1 ? 0.3 * (10 * q) - 0.3 : (1 - q) * std::sin((q - 0.1) * 9.42) * 0.5;
}

void CWatermarkMotioner::Down2Motion()
{
    const double p = progress(Span::Trimmed);
    scaleAlpha(p);
    state().top += (1 - p) * -0.3;
}

void CWatermarkMotioner::ExpansionMotion()
{
    auto &s = state();
    const double q = loopProgress();
    scaleAlpha(q);
    // A flat strip slides in, then unfolds.
    const double way = std::max(q / -0.2 + 1, 0.0);
    const double unfolded = std::max((q - 0.2) / 0.8, 0.0);
    s.left += way * -0.2 * s.width;
    s.top += (1 - unfolded) * 0.4 * s.height;
    s.height *= unfolded * 0.8 + 0.2;
}

void CWatermarkMotioner::FadeMotion()
{
    scaleAlpha(loopProgress());
}

void CWatermarkMotioner::SwingMotion()
{
    state().left += swingOf(loopProgress());
}

void CWatermarkMotioner::BreathMotion()
{
    auto &s = state();
    const double inset = swingOf(loopProgress());
    s.left += inset;
    s.top += inset;
    s.width = std::max(0.0, s.width - 2 * inset);
    s.height = std::max(0.0, s.height - 2 * inset);
}

void CWatermarkMotioner::FlickerMotion()
{
    scaleAlpha(std::abs((1 - 2 * loopProgress()) * 0.5) + 0.5);
}

void CWatermarkMotioner::JumpMotion()
{
    state().top -= jumpOf(loopProgress());
}

void CWatermarkMotioner::RollLeftMotion()
{
    roll(state().left, state().width, -1, loopProgress());
}

void CWatermarkMotioner::RollRightMotion()
{
    roll(state().left, state().width, 1, loopProgress());
}

void CWatermarkMotioner::RollUpMotion()
{
    roll(state().top, state().height, -1, loopProgress());
}

void CWatermarkMotioner::RollDownMotion()
{
    roll(state().top, state().height, 1, loopProgress());
}

void CWatermarkMotioner::BounceMotion()
{
    auto &s = state();
    const double q = loopProgress();
    const double pressure = std::sin(2 * kMotionPi * q);
    const double squash = 1 - (q > 0.5 ? 0.1 : 0.2) * pressure;
    s.left += (s.width - s.width / squash) / 2;
    s.top += 0.2 * pressure * s.height;
    s.width /= squash;
    s.height *= squash;
}

void CWatermarkMotioner::TestMotion()
{
    shake(0.01);
}
