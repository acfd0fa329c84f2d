// When the line comes and goes.

#include "CSubtitleEffect.h"

#include "Saturation.h"

#include <algorithm>
#include <cmath>

using namespace SubtitleEffect;

namespace {

constexpr double kNoRatio = -1;

std::uint64_t limited(std::uint64_t time)
{
    return std::min(time, kLargestTime);
}

std::uint64_t roundedMilliseconds(double seconds)
{
    return truncTime(seconds * 1000 + 0.5);
}

bool isGiven(double ratio)
{
    return std::abs(ratio - kNoRatio) > 0.00001;
}

/// Whether a still picture is taken when the motion is over, not between entrance and exit.
bool isShownAtItsEnd(EffType id)
{
    return id == EffType::Bounce || id == EffType::Eddy || id == EffType::Beat ||
           (id >= EffType::RotateZoomIn1 && id <= EffType::ClockwiseRotateZoomIn1) ||
           (id >= EffType::Timing1 && id <= EffType::GrowShrink);
}

}  // namespace

bool CSubtitleEffect::SetDuration(std::uint64_t duration)
{
    m_duration = limited(duration);
    FixEnterDurAndExitDur();
    return true;
}

std::uint64_t CSubtitleEffect::GetDuration()
{
    return m_duration;
}

bool CSubtitleEffect::SetMotionTime(std::uint64_t start, std::uint64_t end)
{
    m_givenWindow = {limited(start), limited(end)};
    return true;
}

void CSubtitleEffect::GetMotionTime(std::uint64_t &start, std::uint64_t &end)
{
    start = m_givenWindow[0];
    end = m_givenWindow[1];
}

TimeSpan CSubtitleEffect::motionWindow() const
{
    const bool isGiven = m_givenWindow[0] < m_givenWindow[1] && m_duration != 0;
    return isGiven ? m_givenWindow : TimeSpan{0, m_duration};
}

bool CSubtitleEffect::SetTransitionDuration(std::uint64_t enter, std::uint64_t exit)
{
    if (!m_row || m_row->kind != Animated)
        return false;
    m_enterTime = limited(enter);
    m_exitTime = limited(exit);
    SetParam(kEnterDuration, m_enterTime / 1000.0);
    SetParam(kExitDuration, m_exitTime / 1000.0);
    m_hasEntrance = enter != 0;
    m_hasExit = exit != 0;
    return true;
}

void CSubtitleEffect::GetTransitionDuration(std::uint64_t &enter, std::uint64_t &exit)
{
    if (const auto seconds = param(kEnterDuration))
        enter = truncTime(*seconds * 1000);
    if (const auto seconds = param(kExitDuration))
        exit = truncTime(*seconds * 1000);
}

void CSubtitleEffect::SetIsCombined(bool combined)
{
    m_isCombined = combined;
}

void CSubtitleEffect::SetFrameRate(int num, int den)
{
    if (num > 0 && den >= 0)
        m_frameDuration = std::uint64_t(den) * 1000 / num + 2;
}

void CSubtitleEffect::SetUsingType(EffectUsingType type)
{
    m_usingType = type;
}

std::uint64_t CSubtitleEffect::GetProperTime()
{
    if (!m_row || m_row->kind != Animated || m_id == EffType::ZoomIn2)
        return 0;
    const std::uint64_t given = truncTime(param(kMotionDuration).value_or(0) * 1000);
    const std::uint64_t motion = given != 0 ? given : m_duration;
    if (isShownAtItsEnd(m_id))
        return motion;
    if (!m_hasEntrance && !m_hasExit)
        return motion / 2;
    const auto [start, end] = motionWindow();
    return timeMinus(start + m_enterTime + end, m_exitTime) / 2;
}

void CSubtitleEffect::CheckTime(double enterRatio, double exitRatio)
{
    if (m_duration == 0) {
        m_enterTime = m_exitTime = m_handOver = 0;
        return;
    }
    if (const auto seconds = param(kEnterDuration))
        m_enterTime = roundedMilliseconds(*seconds);
    if (const auto seconds = param(kExitDuration))
        m_exitTime = roundedMilliseconds(*seconds);
    if (const auto seconds = param(kMotionDuration))
        m_enterTime = m_exitTime = roundedMilliseconds(*seconds);
    if (isGiven(enterRatio))
        m_enterTime = truncTime(m_duration * enterRatio);
    if (isGiven(exitRatio))
        m_exitTime = truncTime(m_duration * exitRatio);

    FixEnterDurAndExitDur();
    const std::uint64_t start = motionWindow()[0];
    if (start + m_enterTime >= m_duration) {
        m_enterTime = timeMinus(m_duration, start + 1);
        m_exitTime = 1;
    } else {
        m_exitTime = std::min(m_exitTime, m_duration - (start + m_enterTime));
    }
    // To the renderer, a tag whose times are both 0 lasts for the whole line.
    m_enterTime = std::max<std::uint64_t>(m_enterTime, 1);
    m_exitTime = std::max<std::uint64_t>(m_exitTime, 1);
    m_handOver = start + (!m_hasEntrance && m_enterTime == 1 ? 0 : m_enterTime);
}

void CSubtitleEffect::FixEnterDurAndExitDur()
{
    m_enterTime = std::min(m_enterTime, m_duration);
    m_exitTime = std::min(m_exitTime, m_duration - m_enterTime);
}

void CSubtitleEffect::FixHeadWitrhFrameDuration(std::uint64_t &start, std::uint64_t &enter) const
{
    const bool enters = m_usingType & UseEnter;
    start = motionWindow()[0] + (enters && m_duration > m_frameDuration ? m_frameDuration : 0);
    enter = m_enterTime - (enters && m_enterTime > m_frameDuration ? m_frameDuration : 0);
}

void CSubtitleEffect::FixCharEnterExitTime(std::uint64_t &a, std::uint64_t &b, std::uint64_t &c,
                                           std::uint64_t &d, std::uint64_t enterLength,
                                           std::uint64_t exitLength) const
{
    b = a + enterLength;
    d = c + exitLength;
    if (handsOver() && m_usingType == UseEnter)
        c = d = m_handOver;
    if (handsOver() && m_usingType == UseExit)
        a = b = m_handOver;
}

void CSubtitleEffect::HeadEffectCatchAlphaString()
{
    if (m_output && handsOver())
        m_output->format(R"({\t(%llu,%llu,\alphaff)})", m_handOver, m_handOver);
}

void CSubtitleEffect::TailEffectCatchAlphaString()
{
    if (m_output && handsOver())
        writeShownFrom(m_handOver);
}

void CSubtitleEffect::writeShownFrom(std::uint64_t time)
{
    m_output->append("\n").format(R"({\alphaff\t(%llu,%llu,\1a%x\2a%x\3a%x\4a%x)})", time, time,
                                  m_alphas);
}

EffectTimes CSubtitleEffect::checkedTimes()
{
    CheckTime(kNoRatio, kNoRatio);
    EffectTimes times;
    FixHeadWitrhFrameDuration(times.start, times.enterLength);
    times.end = motionWindow()[1];
    times.exitStart = timeMinus(times.end, m_exitTime);
    times.exitLength = m_exitTime;
    return times;
}

EffectTimes CSubtitleEffect::checkedTimesOfOneEvent()
{
    EffectTimes times = checkedTimes();
    if (m_usingType == UseEnter)
        times.exitStart = times.end;
    return times;
}

bool CSubtitleEffect::handsOver() const
{
    return m_isCombined || m_usingType == UseEnterAndExit;
}
