// Effects that style the line once, without times.

#include "CSubtitleEffect.h"

#include "Saturation.h"
#include "SpecialUtf8.h"

void CSubtitleEffect::NormalEffect(const char *text)
{
    if (beginOutput(text))
        m_output->append(text);
}

void CSubtitleEffect::BlurEffect(const char *text)
{
    if (beginOutput(text))
        m_output = anchorBlock().format(R"({\blur%.1lf})", GetParamValue("Edge Blur")).append(text);
}

void CSubtitleEffect::ColorEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    constexpr std::uint32_t kAllColours = 0xFFFFFF;
    const int step = truncInt(GetParamValue("Step Color") * kAllColours + 0.5);
    std::uint32_t colour =
        m_colours[0] + truncInt(GetParamValue("Start Color") * kAllColours + 0.5);
    m_output = anchorBlock();
    for (const std::string_view character : utf8Characters(text)) {
        m_output->format(R"({\1c%x})", colour & kAllColours).append(character);
        colour += step;
    }
}

void CSubtitleEffect::NarrowEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const double step = GetParamValue("Step") - 50;
    double percent = 100;
    m_output = anchorBlock();
    for (const std::string_view character : utf8Characters(text)) {
        m_output->format(R"({\fscx%.2lf\fscy%.2lf})", size(percent)).append(character);
        percent = percent + step > 0 ? percent + step : 1;
    }
}

void CSubtitleEffect::ArcuateEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const auto characters = utf8Characters(text);
    const auto [x, y] = anchor();
    const int radius = truncInt(m_scaleY * GetParamValue("Radius") * m_resFactorY / 100);
    const double step = GetParamValue("Flare Angle") / characters.size();
    const double first = GetParamValue("Rotate");
    for (std::size_t i = 0; i < characters.size(); ++i) {
        m_output->append(i > 0 ? "\n" : "")
            .format(R"({\a6\org(%d,%d)}{\pos(%d,%d)\frz%.1lf})", x, y, x, y - radius,
                    first - i * step - m_angle)
            .append(characters[i]);
    }
}

void CSubtitleEffect::CurveEffect(const char *text)
{
    if (!beginOutput(text))
        return;
    const double amplitude = (GetParamValue("Curvature") - 3) * 0.4 * 4;
    const int turnCount = truncInt(GetParamValue("Turn Count"));
    const bool turns = turnCount >= 1;
    double step = turns ? amplitude / turnCount : 0;
    double shear = turns ? turnCount * step * -0.5 : 0;
    std::size_t written = 0;
    m_output = anchorBlock();
    for (const std::string_view character : utf8Characters(text)) {
        m_output->format(R"({\fay%.2lf})", shear).append(character);
        shear += step;
        if (turns && ++written % turnCount == 0)
            step = -step;
    }
}
