#include "CVectorgrapManager.h"

#include "NeutralResult.h"
#include "QVectorgrapEffect.h"

IVectorgraphManager *GetVectorgraphManager()
{
    static CVectorgrapManager manager;
    return &manager;
}

int CVectorgrapManager::GetEffectCount()
{
    static const int kCount = kVectorEffects.count();
    return kCount;
}

const char *CVectorgrapManager::GetEffectName(int index)
{
    return kVectorEffects.name(index);
}

IVectorgraphEff *CVectorgrapManager::CreateEffect(const char *name)
{
    const VectorEffInfo *row = kVectorEffects.row(name);
    return neutralWithoutMemory([row] { return row ? new QVectorgrapEffect(row->type) : nullptr; });
}

void CVectorgrapManager::DestroyEffect(IVectorgraphEff *effect)
{
    delete effect;
}

int CVectorgrapManager::GetEffectParamCount(const char *name)
{
    return kVectorEffects.paramCount(name);
}

int CVectorgrapManager::getEffectParamType(const char *name, int index)
{
    return int(kVectorEffects.get(name, index, &VectorEffParamInfo::type));
}

const char *CVectorgrapManager::GetEffectParamName(const char *name, int index)
{
    return kVectorEffects.get(name, index, &VectorEffParamInfo::name);
}

double CVectorgrapManager::GetEffectParamMinValue(const char *name, int index)
{
    return kVectorEffects.get(name, index, &VectorEffParamInfo::minValue);
}

double CVectorgrapManager::GetEffectParamMaxValue(const char *name, int index)
{
    return kVectorEffects.get(name, index, &VectorEffParamInfo::maxValue);
}

double CVectorgrapManager::GetEffectParamDefaultValue(const char *name, int index)
{
    return kVectorEffects.get(name, index, &VectorEffParamInfo::defaultValue);
}

bool CVectorgrapManager::SetEffectParamMinValue(const char *name, int index, double value)
{
    return kVectorEffects.set(name, index, &VectorEffParamInfo::minValue, value);
}

bool CVectorgrapManager::SetEffectParamMaxValue(const char *name, int index, double value)
{
    return kVectorEffects.set(name, index, &VectorEffParamInfo::maxValue, value);
}

bool CVectorgrapManager::SetEffectParamDefaultValue(const char *name, int index, double value)
{
    return kVectorEffects.set(name, index, &VectorEffParamInfo::defaultValue, value);
}
