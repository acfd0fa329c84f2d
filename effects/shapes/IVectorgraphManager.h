#pragma once

#include "IVectorgraphEff.h"

/// Lists the vector shapes and makes their effects. An unknown name or index gives null, 0 or
/// false. The setters change the table of the whole process; effects that exist keep their values.
///
/// Callers outside the program rely on the order of the operations.
class IVectorgraphManager
{
public:
    virtual int GetEffectCount() = 0;
    virtual const char *GetEffectName(int index) = 0;
    /// The caller gives the effect back through `DestroyEffect`.
    virtual IVectorgraphEff *CreateEffect(const char *name) = 0;
    virtual void DestroyEffect(IVectorgraphEff *effect) = 0;
    virtual int GetEffectParamCount(const char *name) = 0;
    virtual int getEffectParamType(const char *name, int index) = 0;
    virtual const char *GetEffectParamName(const char *name, int index) = 0;
    virtual double GetEffectParamMinValue(const char *name, int index) = 0;
    virtual double GetEffectParamMaxValue(const char *name, int index) = 0;
    virtual double GetEffectParamDefaultValue(const char *name, int index) = 0;
    virtual bool SetEffectParamMinValue(const char *name, int index, double value) = 0;
    virtual bool SetEffectParamMaxValue(const char *name, int index, double value) = 0;
    virtual bool SetEffectParamDefaultValue(const char *name, int index, double value) = 0;

protected:
    ~IVectorgraphManager() = default;
};

extern "C" IVectorgraphManager *GetVectorgraphManager();
