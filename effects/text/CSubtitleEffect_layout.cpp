// The line's place, size and colours.

#include "CSubtitleEffect.h"

#include "Saturation.h"

#include <algorithm>
#include <cmath>

namespace {

// Places are cut to whole pixels, so the tags depend on exactly this decimal.
constexpr double kPi = 3.141592653;
constexpr double kNoOutlineBelow = 0.001;
constexpr double kLeastOutline = 0.5;
constexpr std::size_t kOutline = 2;  // among the four colours
constexpr std::uint32_t kTransparent = 255;

/// 0 to 360; whole positive turns give 360, whole negative ones 0.
double withinOneTurn(double degrees)
{
    const double rest = std::fmod(degrees, 360);
    return rest < 0 || (rest == 0 && degrees > 0) ? rest + 360 : rest;
}

}  // namespace

bool CSubtitleEffect::SetResXY(std::uint32_t x, std::uint32_t y)
{
    m_resX = x;
    m_resY = y;
    m_resFactorX = x / 384.0;
    m_resFactorY = y / 288.0;
    return true;
}

void CSubtitleEffect::GetResXY(std::uint32_t &x, std::uint32_t &y)
{
    x = m_resX;
    y = m_resY;
}

bool CSubtitleEffect::SetCanvasWH(std::uint32_t w, std::uint32_t h)
{
    m_canvasWidth = w;
    m_canvasHeight = h;
    return true;
}

void CSubtitleEffect::GetCanvasWH(std::uint32_t &w, std::uint32_t &h)
{
    w = m_canvasWidth;
    h = m_canvasHeight;
}

bool CSubtitleEffect::SetFontSize(std::uint32_t size)
{
    m_fontSize = size;
    return true;
}

std::uint32_t CSubtitleEffect::GetFontSize()
{
    return m_fontSize;
}

bool CSubtitleEffect::SetPosition(double x, double y)
{
    m_positionX = x;
    m_positionY = y;
    return true;
}

void CSubtitleEffect::GetPosition(double &x, double &y)
{
    x = m_positionX;
    y = m_positionY;
}

bool CSubtitleEffect::SetScale(std::uint32_t x, std::uint32_t y)
{
    m_scaleX = x;
    m_scaleY = y;
    return true;
}

void CSubtitleEffect::GetScale(std::uint32_t &x, std::uint32_t &y)
{
    x = m_scaleX;
    y = m_scaleY;
}

bool CSubtitleEffect::SetSpace(double x, double y)
{
    m_spaceX = x;
    m_spaceY = y;
    return true;
}

void CSubtitleEffect::GetSpace(double &x, double &y)
{
    x = m_spaceX;
    y = m_spaceY;
}

bool CSubtitleEffect::SetAngle(double degrees)
{
    m_angle = degrees;
    return true;
}

double CSubtitleEffect::GetAngle()
{
    return m_angle;
}

bool CSubtitleEffect::SetTextRectWH(double w, double h)
{
    m_boxWidth = w;
    m_boxHeight = h;
    return true;
}

void CSubtitleEffect::GetTextRectWH(double &w, double &h)
{
    w = m_boxWidth;
    h = m_boxHeight;
}

bool CSubtitleEffect::SetColor(std::uint32_t c1, std::uint32_t c2, std::uint32_t c3,
                               std::uint32_t c4)
{
    const std::array given{c1, c2, c3, c4};
    for (std::size_t i = 0; i < given.size(); ++i) {
        m_colours[i] = (given[i] & 0xFF) << 16 | (given[i] & 0xFF00) | (given[i] >> 16 & 0xFF);
        m_alphas[i] = kTransparent - (given[i] >> 24);
    }
    return SetOutlineSize(m_outlineSize);
}

void CSubtitleEffect::GetColor(std::uint32_t &c1, std::uint32_t &c2, std::uint32_t &c3,
                               std::uint32_t &c4)
{
    c1 = m_colours[0];
    c2 = m_colours[1];
    c3 = m_colours[2];
    c4 = m_colours[3];
}

bool CSubtitleEffect::SetOutlineSize(double size)
{
    m_outlineSize = size;
    if (size < kNoOutlineBelow)
        m_alphas[kOutline] = kTransparent;
    return true;
}

double CSubtitleEffect::GetOutlineSize()
{
    return std::max(kLeastOutline, m_outlineSize);
}

bool CSubtitleEffect::SetAlignment(std::uint32_t alignment)
{
    if (alignment > 11 || alignment % 4 == 0)
        return false;
    m_alignment = alignment;
    return true;
}

std::uint32_t CSubtitleEffect::GetAlignment()
{
    return m_alignment;
}

bool CSubtitleEffect::GetAlignmentEnable()
{
    return m_row && m_id != EffType::Arcuate && m_id != EffType::Bounce;
}

CSubtitleEffect::Point CSubtitleEffect::anchor() const
{
    return {double(truncInt(m_resX * m_positionX)), double(truncInt(m_resY * m_positionY))};
}

TagText CSubtitleEffect::anchorBlock() const
{
    return TagText().format(R"({\a%d\pos(%d,%d)})", m_alignment, anchor());
}

double CSubtitleEffect::width(double percent) const
{
    return percent * (m_scaleX * m_resFactorX / 100);
}

double CSubtitleEffect::height(double percent) const
{
    return percent * (m_scaleY * m_resFactorY / 100);
}

double CSubtitleEffect::sine() const
{
    return std::sin(m_angle * kPi / 180);
}

double CSubtitleEffect::cosine() const
{
    return std::cos(m_angle * kPi / 180);
}

double CSubtitleEffect::outlineInScript(double resolutionFactor) const
{
    const double scale = std::sqrt(m_scaleX * m_scaleY / 10000.0);
    const double aspect = double(m_canvasWidth * m_resY) / double(m_canvasHeight * m_resX);
    return std::max(kLeastOutline, m_outlineSize) * resolutionFactor * scale * aspect;
}

BoxAxis CSubtitleEffect::horizontalAxis() const
{
    const double angle = withinOneTurn(m_angle);
    BoxAxis axis;
    axis.column = BoxAxis::Column(bottomAlignment());
    axis.resolution = m_resX;
    axis.anchor = anchor()[0];
    axis.scriptPerPixel = double(m_resX) / m_canvasWidth;
    axis.outline = outlineInScript(m_resFactorX);
    axis.lengthPx = cosine() * (m_boxWidth * m_canvasWidth);
    axis.thicknessPx = std::abs(sine()) * (m_boxHeight * m_canvasHeight);
    axis.size = (std::abs(cosine()) * (m_boxWidth * m_canvasWidth) + axis.thicknessPx) *
                axis.scriptPerPixel;
    axis.reversed = angle >= 90 && angle <= 270;
    return axis;
}

BoxAxis CSubtitleEffect::verticalAxis() const
{
    BoxAxis axis;
    axis.column = BoxAxis::Column(bottomAlignment());
    axis.resolution = m_resY;
    axis.anchor = anchor()[1];
    axis.scriptPerPixel = double(m_resY) / m_canvasHeight;
    axis.outline = outlineInScript(m_resFactorY);
    axis.lengthPx = sine() * (m_boxWidth * m_canvasWidth);
    axis.thicknessPx = std::abs(cosine()) * (m_boxHeight * m_canvasHeight);
    axis.size =
        (std::abs(sine()) * (m_boxWidth * m_canvasWidth) + axis.thicknessPx) * axis.scriptPerPixel;
    axis.reversed = withinOneTurn(m_angle) >= 180;
    return axis;
}
