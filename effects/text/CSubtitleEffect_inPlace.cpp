// Effects that zoom, turn or fade the whole line at its anchor.

#include "CSubtitleEffect.h"

#include "Saturation.h"

#include <algorithm>
#include <cmath>

void CSubtitleEffect::ZoomIn1Effect(const char *text)
{
    if (!beginOutput(text))
        return;
    const EffectTimes times = checkedTimesOfOneEvent();
    m_output->format(R"({\a%d\alphaff\fscx%d\fscy%d\pos(%d,%d)\t(%llu,%llu,\1a%x\2a%x\3a%x\4a%x))"
                     R"(\t(%llu,%llu,0.5,\fscx%d\fscy%d)\t(%llu,%llu,0.5,\fscx%d\fscy%d))"
                     R"(\t(%llu,%llu,\alphaff)})",
                     m_alignment, size(30), anchor(), times.start, times.start + 1, m_alphas,
                     times.entrance(), size(100), times.exit(), size(30), times.end, times.end);
    m_output->append(text);
}

void CSubtitleEffect::ZoomIn2Effect(const char *text)
{
    if (!beginOutput(text))
        return;
    std::uint64_t start = 0;
    std::uint64_t enterLength = 0;
    FixHeadWitrhFrameDuration(start, enterLength);
    m_output->format(R"({\a%d\pos(%d,%d)\t(%llu,%llu,\fscx%d\fscy%d)})", m_alignment, anchor(),
                     start, start + m_duration, size(1000));
    m_output->append(text);
}

/// The tag \frz counts against the clock.
double CSubtitleEffect::startAngle() const
{
    return std::abs(m_angle) < 0.00001 ? m_angle : 360 - m_angle;
}

void CSubtitleEffect::writeRotateZoom(const char *text, double turn)
{
    if (!beginOutput(text))
        return;
    m_output->format(R"({\a%d\pos(%d,%d)\frz%.2lf\fscx%d\fscy%d)"
                     R"(\t(%llu,%llu,\fscx%d\fscy%d\frz%.2lf)})",
                     m_alignment, anchor(), startAngle(), size(50), checkedTimes().entrance(),
                     size(100), startAngle() + turn);
    m_output->append(text);
}

void CSubtitleEffect::RotateZoomIn1Effect(const char *text)
{
    writeRotateZoom(text, 360);
}

void CSubtitleEffect::ClockwiseRotateZoomIn1Effect(const char *text)
{
    writeRotateZoom(text, -360);
}

void CSubtitleEffect::RotateZoomIn2Effect(const char *text)
{
    if (!beginOutput(text))
        return;
    const EffectTimes times = checkedTimes();
    const std::uint64_t third = std::max<std::uint64_t>(times.enterLength / 3, 1);
    const auto [x, y] = anchor();
    const Point corner{x - m_resX / 2, y - m_resY / 2};
    const Point halfway{x - m_resX / 4, y + m_resY / 4};
    const TimeSpan flight{times.start, times.start + third};
    m_output->format(R"({\sts(%llu,%llu)\a%d\frz190\move(%d,%d,%d,%d,%llu,%llu))"
                     R"(\t(%llu,%llu,\frz0\fscx%d\fscy%d)})",
                     0, third, m_alignment, corner, halfway, flight, flight, size(50));
    m_output->append(text).append("\n");

    // The second event counts its times from its own start.
    const TimeSpan spin{0, times.start + times.enterLength / 3};
    m_output->format(R"({\sts(%llu,%llu)\a%d\frz0\fscx%d\fscy%d\move(%d,%d,%d,%d,%llu,%llu))"
                     R"(\t(%llu,%llu,\frz%.2lf)\t(%llu,%llu,\fscx%d\fscy%d)})",
                     third, timeMinus(m_duration, third), m_alignment, size(50), halfway, anchor(),
                     spin, spin, startAngle() - 360, spin[1], timeMinus(times.enterEnd(), third),
                     size(100));
    m_output->append(text);
}

void CSubtitleEffect::BoomEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const EffectTimes times = checkedTimesOfOneEvent();
    const std::uint64_t burst = times.start + times.enterLength / 2;
    const std::uint64_t recoiled = burst + times.enterLength / 4;
    const std::uint64_t swollen = times.exitStart + times.exitLength / 4;
    m_output->format(R"({\a%d\pos(%d,%d)\fscx0\fscy0\t(%llu,%llu,\fscx%d\fscy%d))"
                     R"(\t(%llu,%llu,\fscx%d\fscy%d)\t(%llu,%llu,\fscx%d\fscy%d))"
                     R"(\t(%llu,%llu,\fscx%d\fscy%d)\t(%llu,%llu,\fscx0\fscy0)})",
                     m_alignment, anchor(), times.start, burst, size(120), burst, recoiled,
                     size(90), recoiled, times.enterEnd(), size(100), times.exitStart, swollen,
                     size(110), swollen, times.end);
    m_output->append(text);
}

void CSubtitleEffect::ExpansionEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const EffectTimes times = checkedTimesOfOneEvent();
    m_output->format(R"({\a%d\pos(%d,%d)\fscy0\t(%llu,%llu,\fscy%d)\t(%llu,%llu,\fscy0)})",
                     m_alignment, anchor(), times.entrance(), height(100), times.exit());
    m_output->append(text);
}

void CSubtitleEffect::GrowShrinkEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const TimeSpan exit = checkedTimes().exit();
    const std::uint64_t start = motionWindow()[0];
    m_output->format(R"({\a%d\pos(%d,%d)\fscx%d\fscy%d\t(%llu,%llu,0.3,\fscx%d\fscy%d))"
                     R"(\t(%llu,%llu,5,\fscx%d\fscy%d)})",
                     m_alignment, anchor(), size(10), start, start + m_enterTime, size(100), exit,
                     size(10));
    m_output->append(text);
}

void CSubtitleEffect::TestEffect(const char *text)
{
    GrowShrinkEffect(text);
}

void CSubtitleEffect::FadeAllEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const EffectTimes times = checkedTimesOfOneEvent();
    m_output = anchorBlock();
    writeFading(text, param("Begin Alpha").value_or(255), times.entrance(), times.exit(),
                param("End Alpha").value_or(255));
}

void CSubtitleEffect::writeFading(std::string_view text, double beginAlpha, TimeSpan entrance,
                                  TimeSpan exit, double endAlpha)
{
    m_output->format(R"({\alpha%x\t(%llu,%llu,\1a%x\2a%x\3a%x\4a%x)\t(%llu,%llu,\alpha%x)})",
                     beginAlpha, entrance, m_alphas, exit, endAlpha);
    m_output->append(text);
}

void CSubtitleEffect::BeatEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const EffectTimes times = checkedTimes();
    const std::uint64_t period = truncTime(750 * (1.5 - GetParamValue("Speed")));
    const std::uint64_t beats =
        period > 0 ? truncTime(double(times.enterLength) / period + 0.5) : 0;
    m_output->format(R"({\a%d\pos(%d,%d))", m_alignment, anchor());
    for (std::uint64_t beat = 0; beat < std::min(beats, kMostRepeats); ++beat) {
        const std::uint64_t start = times.start + beat * period;
        const std::uint64_t peak = start + period / 6;
        m_output->format(R"(\t(%llu,%llu,\fs%d)\t(%llu,%llu,\fs%d))", start, peak, m_fontSize + 8.0,
                         peak, start + period / 3, double(m_fontSize));
    }
    m_output->append("}").append(text);
}
