#pragma once

#include "ISubManager.h"

/// Offers every subtitle effect with all its parameters.
class CSubManager : public ISubManager
{
public:
    int GetEffectCount() override;
    const char *GetEffectName(int index) override;
    int GetEffectKind(const char *name) override;
    ISubEff *CreateEffect(const char *name, SubtitleEffect::EffectUsingType type) override;
    void DestroyEffect(ISubEff *effect) override;
    int GetEffectParamCount(const char *name) override;
    const char *GetEffectParamName(const char *name, int index) override;
    double GetEffectParamMinValue(const char *name, int index) override;
    double GetEffectParamMaxValue(const char *name, int index) override;
    double GetEffectParamDefaultValue(const char *name, int index) override;
    bool SetEffectParamMinValue(const char *name, int index, double value) override;
    bool SetEffectParamMaxValue(const char *name, int index, double value) override;
    bool SetEffectParamDefaultValue(const char *name, int index, double value) override;
    double GetEffectParamMinValue(const char *name, const char *paramName) override;
    double GetEffectParamMaxValue(const char *name, const char *paramName) override;
    double GetEffectParamDefaultValue(const char *name, const char *paramName) override;
    bool SetEffectParamMinValue(const char *name, const char *paramName, double value) override;
    bool SetEffectParamMaxValue(const char *name, const char *paramName, double value) override;
    bool SetEffectParamDefaultValue(const char *name, const char *paramName, double value) override;

protected:
    /// Where the parameter that the caller means stands in the effect's row; -1 when this manager
    /// offers no such parameter.
    virtual int tableIndex(const char *name, int index) const;
    virtual int tableIndex(const char *name, const char *paramName) const;
};
