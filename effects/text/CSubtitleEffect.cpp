#include "CSubtitleEffect.h"

#include "NeutralResult.h"
#include "SpecialUtf8.h"

#include <cmath>
#include <functional>

CSubtitleEffect::CSubtitleEffect(EffType id, SubtitleEffect::EffectUsingType type)
    : m_id(id)
    , m_usingType(type)
{
    Init();
}

void CSubtitleEffect::Init()
{
    m_row = kSubtitleEffects.find([this](const SubtitleEffectRow &row) { return row.id == m_id; });
    m_params.clear();
    for (int index = 0; m_row && index < m_row->paramCount; ++index)
        m_params.push_back(m_row->params[index].defaultValue);
}

bool CSubtitleEffect::SetParam(const char *name, double value)
{
    return SetParam(GetParamIndex(name), value);
}

bool CSubtitleEffect::SetParam(int index, double value)
{
    if (kSubtitleEffects.paramIndex(m_row, index) < 0)
        return false;
    m_params[index] = value;
    return true;
}

double CSubtitleEffect::GetParam(const char *name)
{
    return GetParamValue(name);
}

double CSubtitleEffect::GetParam(int index)
{
    return GetParamValue(index);
}

int CSubtitleEffect::GetParamIndex(const char *name) const
{
    return kSubtitleEffects.paramIndex(m_row, name);
}

double CSubtitleEffect::GetParamValue(const char *name) const
{
    return GetParamValue(GetParamIndex(name));
}

double CSubtitleEffect::GetParamValue(int index) const
{
    const bool exists = kSubtitleEffects.paramIndex(m_row, index) >= 0;
    return exists ? m_params[index] : SubtitleEffect::kMissingParam;
}

std::optional<double> CSubtitleEffect::param(const char *name) const
{
    const double value = GetParamValue(name);
    if (std::abs(value - SubtitleEffect::kMissingParam) <= 0.00001)
        return std::nullopt;
    return value;
}

const char *CSubtitleEffect::ProcessString(const char *text)
{
    if (!text || !m_row)
        return nullptr;
    return neutralWithoutMemory([this, text]() -> const char * {
        // `text` may be the last result, so it is read before that is freed.
        const std::string encoded = specialUtf8(fromFirstCharacter(text));
        ReleaseDstString();
        std::invoke(m_row->generator, this, encoded.c_str());
        return m_output ? m_output->str().c_str() : nullptr;
    });
}

const char *CSubtitleEffect::GetNormalAssTypeString(const char *text)
{
    if (!text) {
        ReleaseNormalString();
        return nullptr;
    }
    return neutralWithoutMemory([this, text] {
        m_normalText = anchorBlock().append(text);
        return m_normalText->str().c_str();
    });
}

char *CSubtitleEffect::ChangeStringToSpecialUtf8(const char *text)
{
    return neutralWithoutMemory([text] { return text ? newCString(specialUtf8(text)) : nullptr; });
}

bool CSubtitleEffect::beginOutput(const char *text)
{
    if (!text || fromFirstCharacter(text).empty())
        return false;
    m_output.emplace();
    return true;
}
