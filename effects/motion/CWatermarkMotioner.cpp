#include "CWatermarkMotioner.h"

#include "MotionMath.h"
#include "NeutralResult.h"
#include "Saturation.h"

#include <cstdlib>
#include <functional>

CWatermarkMotioner::CWatermarkMotioner(const char *name)
    : m_name(name)
{
    Init();
}

void CWatermarkMotioner::Init()
{
    const auto isMine = [this](const WMMotionerInfo &row) {
        return row.name == m_name;
    };
    if (const WMMotionerInfo *row = kMotionerTable.find(isMine))
        m_info = row;
    for (int i = 0; m_info && i < m_info->paramCount; ++i)
        m_paramValues[i] = m_info->params[i].defaultValue;
}

bool CWatermarkMotioner::ChangeWatermarkParam(WM_MN::WMMotionerParam &param)
{
    if (!m_info)
        return true;
    neutralWithoutMemory([&] {
        m_work = param;
        std::invoke(m_info->motion, this);
        param = std::move(m_work);
    });
    return true;
}

bool CWatermarkMotioner::SetParam(const char *name, double value)
{
    const int index = kMotionerTable.paramIndex(m_info, name);
    if (index >= 0)
        m_paramValues[index] = value;
    return index >= 0;
}

int CWatermarkMotioner::GetParamIndex(const char *name) const
{
    const int index = kMotionerTable.paramIndex(m_info, name);
    if (index >= 0)
        return index;
    return m_info ? m_info->paramCount : 0;
}

double CWatermarkMotioner::GetParamValue(const char *name) const
{
    const int index = kMotionerTable.paramIndex(m_info, name);
    return index >= 0 ? m_paramValues[index] : 0;
}

std::uint64_t CWatermarkMotioner::FixDuration(std::uint64_t duration) const
{
    if (std::abs(m_fps) < kMotionTolerance)
        return 0;
    // A thousandth more than a frame, which also covers rates such as 30000 / 1001.
    return duration - truncTime(1001000.0f / m_fps);
}

double CWatermarkMotioner::lengthOf(Span span) const
{
    const std::uint64_t window = timePlus(m_variable.offset, m_variable.duration);
    switch (span) {
    case Span::Corrected:
        return double(FixDuration(window));
    case Span::Plain:
        return double(window);
    case Span::Trimmed:
        // Wraps like `FixDuration`: a run that is too short shows its first state.
        return double(m_variable.duration - m_work.frameValue);
    case Span::Duration:
        break;
    }
    return double(m_variable.duration);
}

double CWatermarkMotioner::progress(Span span) const
{
    const double length = lengthOf(span);
    const auto elapsed = double(m_work.elapsed);
    return elapsed < length ? elapsed / length : 1;
}

double CWatermarkMotioner::ease(double progress) const
{
    const double k = m_variable.easing;
    const double value = (1 - k) * progress + k * progress * progress;
    return std::isnan(value) ? progress : value;  // the easing is not finite
}

MaskTransition CWatermarkMotioner::beginMask(const Overlap &opaque, std::optional<MaskMode> mode)
{
    MaskPainter painter(state(), mode);
    painter.keepOpaque(opaque);
    return {painter, enters()};
}

bool CWatermarkMotioner::hideIf(bool hidden)
{
    if (hidden)
        state().alpha = 0;
    return hidden;
}

void CWatermarkMotioner::scaleAlpha(double factor)
{
    state().alpha = truncInt(state().alpha * factor);
}

void CWatermarkMotioner::scaleAboutCentre(double factor)
{
    auto &s = state();
    s.left += (s.width - factor * s.width) * 0.5;
    s.top += (s.height - factor * s.height) * 0.5;
    s.width *= factor;
    s.height *= factor;
}

void CWatermarkMotioner::shake(double reach)
{
    for (double *coordinate : {&state().left, &state().top})
        *coordinate += (std::rand() % 21 - 10) / 10.0 * reach;
}
