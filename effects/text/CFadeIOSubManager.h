#pragma once

#include "CSubManager.h"

/// Makes only the effects that suit an entrance or an exit, though it lists all. It hides their two
/// durations, which the caller gives through `ISubEff::SetTransitionDuration`.
class CFadeIOSubManager : public CSubManager
{
public:
    ISubEff *CreateEffect(const char *name, SubtitleEffect::EffectUsingType type) override;
    int GetEffectParamCount(const char *name) override;

    bool IsIOEfrfect(const char *name) const;

protected:
    int tableIndex(const char *name, int index) const override;
    int tableIndex(const char *name, const char *paramName) const override;
};
