#include "CWatermarkMotioner.h"

#include "MotionMath.h"
#include "Saturation.h"

void CWatermarkMotioner::wobbleIn(double &coordinate, int sign)
{
    if (m_variable.duration == 0)
        return;
    const double p = progress(Span::Duration);
    if (p < 0.1) {
        coordinate += sign * (p * 10 * 0.5 - 0.5);
        state().alpha = truncInt(state().alpha + (p * 100 * 10 - 100 + 0.5));
    } else {
        coordinate += (1 - p) * std::sin((p - 0.1) * 16 * sign) * 0.03125;
    }
}

void CWatermarkMotioner::windUpAndOut(double &coordinate, int sign, Opacity opacity)
{
    if (m_variable.duration == 0)
        return;
    const double q = snapped(eased(Span::Duration));
    if (q < 0.5) {
        coordinate += sign * 2 * q * 0.02;
        return;
    }
    coordinate += sign * ((q - 0.5) * -2 * 0.52 + 0.02);
    if (opacity == Opacity::Fades)
        scaleAlpha(2 * (1 - q));
}

void CWatermarkMotioner::slideIn(double &coordinate, int sign)
{
    if (m_variable.duration == 0)
        return;
    const double q = snapped(eased(Span::Duration));
    coordinate += sign * (0.5 * q - 0.5);
    scaleAlpha(q);
}

void CWatermarkMotioner::slideOut(double &coordinate, int sign)
{
    if (m_variable.duration == 0)
        return;
    const double q = snapped(eased(Span::Duration));
    coordinate += sign * -0.5 * q;
    scaleAlpha(1 - q);
}
