#pragma once

#include "ISubEff.h"

/// Lists the subtitle effects and makes them. An unknown name or index gives null, 0 or false. The
/// setters change the one table that all managers share; effects that exist keep their values.
///
/// Callers outside the program rely on the order of the operations.
class ISubManager
{
public:
    virtual int GetEffectCount() = 0;
    virtual const char *GetEffectName(int index) = 0;
    /// 1 for a static look, 2 for an animated effect.
    virtual int GetEffectKind(const char *name) = 0;
    /// The caller gives the effect back through `DestroyEffect`.
    virtual ISubEff *CreateEffect(const char *name, SubtitleEffect::EffectUsingType type) = 0;
    virtual void DestroyEffect(ISubEff *effect) = 0;
    virtual int GetEffectParamCount(const char *name) = 0;
    virtual const char *GetEffectParamName(const char *name, int index) = 0;
    virtual double GetEffectParamMinValue(const char *name, int index) = 0;
    virtual double GetEffectParamMaxValue(const char *name, int index) = 0;
    virtual double GetEffectParamDefaultValue(const char *name, int index) = 0;
    virtual bool SetEffectParamMinValue(const char *name, int index, double value) = 0;
    virtual bool SetEffectParamMaxValue(const char *name, int index, double value) = 0;
    virtual bool SetEffectParamDefaultValue(const char *name, int index, double value) = 0;
    virtual double GetEffectParamMinValue(const char *name, const char *paramName) = 0;
    virtual double GetEffectParamMaxValue(const char *name, const char *paramName) = 0;
    virtual double GetEffectParamDefaultValue(const char *name, const char *paramName) = 0;
    virtual bool SetEffectParamMinValue(const char *name, const char *paramName, double value) = 0;
    virtual bool SetEffectParamMaxValue(const char *name, const char *paramName, double value) = 0;
    virtual bool SetEffectParamDefaultValue(const char *name, const char *paramName,
                                            double value) = 0;

protected:
    ~ISubManager() = default;
};

/// For `type` 1 the manager of entrances and exits, else that of all effects.
extern "C" ISubManager *GetSubManager(int type);
