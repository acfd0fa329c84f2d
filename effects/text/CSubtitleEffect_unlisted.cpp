// Generators that no row of the table names. A row for one must give it the parameters it reads.

#include "CSubtitleEffect.h"

#include "Saturation.h"
#include "SpecialUtf8.h"
#include "TimeShare.h"

#include <algorithm>
#include <cmath>

void CSubtitleEffect::TransparentEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const double alpha = GetParamValue("Transparent");
    m_output = anchorBlock().format(R"({\1a%x\4a%x})", alpha, alpha).append(text);
}

void CSubtitleEffect::ShakeEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    constexpr double kTolerance = 0.00001;
    constexpr std::uint64_t kSwingLength = 50;
    CheckTime(-1, -1);
    const auto characters = utf8Characters(text);
    const std::size_t count = characters.size();
    const double slowness = 1 - GetParamValue("Speed");
    const std::uint64_t period =
        truncTime(500 * (std::abs(slowness) < kTolerance ? 0.01 : slowness));
    const bool rests = period == 0 || std::abs(slowness - 1) < kTolerance;
    const std::uint64_t swings = rests ? 0 : std::min(m_enterTime / period, kMostRepeats / count);
    const auto [x, y] = anchor();
    for (std::size_t i = 0; i < count; ++i) {
        int angle = i % 2 == 1 ? 15 : -15;
        m_output->format(R"({\a%d\pos(%d,%d)\frz%d)", m_alignment,
                         m_scaleX * ((i - count * 0.5) * (m_fontSize + m_spaceX)) / 100 + x, y,
                         angle);
        for (std::uint64_t swing = 0; swing < swings; ++swing) {
            angle = -angle;
            m_output->format(R"(\t(%llu,%llu,\frz%d))", swing * period,
                             swing * period + kSwingLength, angle);
        }
        m_output->append("}").append(characters[i]).append("\n");
    }
}

void CSubtitleEffect::SpiralDescentEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    CheckTime(-1, -1);
    TimeSpan whole = motionWindow();
    const std::uint64_t quarter = whole[0] + (whole[1] - whole[0]) / 4;
    // To the renderer, a tag whose times are both 0 lasts for the whole line.
    whole[1] = std::max(whole[1], whole[0] + 1);
    m_output->format(R"({\a%d\be40\frz5\move(%d,0,%d,%d,%llu,%llu)\t(%llu,%llu,0.2,\fry3600))"
                     R"(\t(%llu,%llu,\frz1\be0)})",
                     m_alignment, anchor()[0], anchor(), whole, whole, quarter, whole[1]);
    m_output->append(text);
}

void CSubtitleEffect::FadeEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const int beginAlpha = truncInt(GetParamValue("Begin Alpha"));
    const int holdAlpha = truncInt(GetParamValue("Hold Alpha"));
    const int endAlpha = truncInt(GetParamValue("End Alpha"));
    if (beginAlpha == holdAlpha && holdAlpha == endAlpha) {
        m_output->append(text);
        return;
    }
    CheckTime(-1, -1);
    const auto characters = utf8Characters(text);
    const auto [begin, end] = motionWindow();
    const TimeShare share =
        TimeShare::standard(begin, end - begin, characters.size(), GetParamValue("Offset"));
    const std::uint64_t fadeIn = truncTime(share.length * GetParamValue("FadeInTime"));
    std::uint64_t fadeOut = truncTime(share.length * GetParamValue("FadeOutTime"));
    std::uint64_t gap = 1;
    if (fadeIn + fadeOut > share.length)
        fadeOut = timeMinus(share.length, fadeIn);
    else
        gap = share.length - fadeIn - fadeOut;
    m_output = anchorBlock();
    for (std::size_t i = 0; i < characters.size(); ++i) {
        const auto [start, end] = share.spanOf(i);
        writeFading(characters[i], fadeIn != 0 ? beginAlpha : holdAlpha, {start, start + fadeIn},
                    {start + fadeIn + gap, end}, fadeOut != 0 ? endAlpha : holdAlpha);
    }
}

void CSubtitleEffect::FloatOutEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const auto characters = utf8Characters(text);
    const std::size_t count = characters.size();
    const EffectTimes times = checkedTimes();
    const std::uint64_t length = 2 * timeMinus(times.end, times.start) / (count + 1);
    const TimeShare share{times.start, length, length / 2};
    m_output = anchorBlock();
    for (std::size_t i = 0; i < count; ++i) {
        m_output->format(R"({\r\t(%llu,%llu,\alphaff\fay-1)})", share.spanOf(count - 1 - i));
        m_output->append(characters[i]);
    }
}
