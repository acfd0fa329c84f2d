#pragma once

#include "IVectorgraphManager.h"

/// Offers the shapes of `VectorEffectInfo`.
class CVectorgrapManager : public IVectorgraphManager
{
public:
    int GetEffectCount() override;
    const char *GetEffectName(int index) override;
    IVectorgraphEff *CreateEffect(const char *name) override;
    void DestroyEffect(IVectorgraphEff *effect) override;
    int GetEffectParamCount(const char *name) override;
    int getEffectParamType(const char *name, int index) override;
    const char *GetEffectParamName(const char *name, int index) override;
    double GetEffectParamMinValue(const char *name, int index) override;
    double GetEffectParamMaxValue(const char *name, int index) override;
    double GetEffectParamDefaultValue(const char *name, int index) override;
    bool SetEffectParamMinValue(const char *name, int index, double value) override;
    bool SetEffectParamMaxValue(const char *name, int index, double value) override;
    bool SetEffectParamDefaultValue(const char *name, int index, double value) override;
};
