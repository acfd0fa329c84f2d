#include "CSubManager.h"

#include "CSubtitleEffect.h"
#include "NeutralResult.h"

using Param = SubtitleEffectParam;

int CSubManager::GetEffectCount()
{
    static const int kCount = kSubtitleEffects.count();
    return kCount;
}

const char *CSubManager::GetEffectName(int index)
{
    return kSubtitleEffects.name(index);
}

int CSubManager::GetEffectKind(const char *name)
{
    const SubtitleEffectRow *row = kSubtitleEffects.row(name);
    return row ? int(row->kind) : 0;
}

ISubEff *CSubManager::CreateEffect(const char *name, SubtitleEffect::EffectUsingType type)
{
    const SubtitleEffectRow *row = kSubtitleEffects.row(name);
    return neutralWithoutMemory([=] { return row ? new CSubtitleEffect(row->id, type) : nullptr; });
}

void CSubManager::DestroyEffect(ISubEff *effect)
{
    delete effect;
}

int CSubManager::GetEffectParamCount(const char *name)
{
    return kSubtitleEffects.paramCount(name);
}

const char *CSubManager::GetEffectParamName(const char *name, int index)
{
    return kSubtitleEffects.get(name, tableIndex(name, index), &Param::name);
}

double CSubManager::GetEffectParamMinValue(const char *name, int index)
{
    return kSubtitleEffects.get(name, tableIndex(name, index), &Param::minValue);
}

double CSubManager::GetEffectParamMaxValue(const char *name, int index)
{
    return kSubtitleEffects.get(name, tableIndex(name, index), &Param::maxValue);
}

double CSubManager::GetEffectParamDefaultValue(const char *name, int index)
{
    return kSubtitleEffects.get(name, tableIndex(name, index), &Param::defaultValue);
}

bool CSubManager::SetEffectParamMinValue(const char *name, int index, double value)
{
    return kSubtitleEffects.set(name, tableIndex(name, index), &Param::minValue, value);
}

bool CSubManager::SetEffectParamMaxValue(const char *name, int index, double value)
{
    return kSubtitleEffects.set(name, tableIndex(name, index), &Param::maxValue, value);
}

bool CSubManager::SetEffectParamDefaultValue(const char *name, int index, double value)
{
    return kSubtitleEffects.set(name, tableIndex(name, index), &Param::defaultValue, value);
}

double CSubManager::GetEffectParamMinValue(const char *name, const char *paramName)
{
    return kSubtitleEffects.get(name, tableIndex(name, paramName), &Param::minValue);
}

double CSubManager::GetEffectParamMaxValue(const char *name, const char *paramName)
{
    return kSubtitleEffects.get(name, tableIndex(name, paramName), &Param::maxValue);
}

double CSubManager::GetEffectParamDefaultValue(const char *name, const char *paramName)
{
    return kSubtitleEffects.get(name, tableIndex(name, paramName), &Param::defaultValue);
}

bool CSubManager::SetEffectParamMinValue(const char *name, const char *paramName, double value)
{
    return kSubtitleEffects.set(name, tableIndex(name, paramName), &Param::minValue, value);
}

bool CSubManager::SetEffectParamMaxValue(const char *name, const char *paramName, double value)
{
    return kSubtitleEffects.set(name, tableIndex(name, paramName), &Param::maxValue, value);
}

bool CSubManager::SetEffectParamDefaultValue(const char *name, const char *paramName, double value)
{
    return kSubtitleEffects.set(name, tableIndex(name, paramName), &Param::defaultValue, value);
}

int CSubManager::tableIndex(const char *name, int index) const
{
    return kSubtitleEffects.paramIndex(kSubtitleEffects.row(name), index);
}

int CSubManager::tableIndex(const char *name, const char *paramName) const
{
    return kSubtitleEffects.paramIndex(kSubtitleEffects.row(name), paramName);
}
