#pragma once

#include "ITextBackgoundEff.h"
#include "TextBackgoundEffInfo.h"

/// The text backgrounds that the caller has registered; none at first. It takes no lock.
///
/// Callers outside the program rely on the order of the operations.
class ITextBackgoundManager
{
public:
    /// Stores a copy, which is then known by the name inside it. Nothing happens when that or
    /// `name` is taken.
    virtual void AddEffect(const char *name, const TextBackgoundEffInfo *info) = 0;
    virtual int GetEffectCount() = 0;
    /// In the order of adding; valid until the program ends.
    virtual const char *GetEffectName(int index) = 0;
    /// With one owner, or null for an unknown name.
    virtual ITextBackgoundEff *CreateEffect(const char *name) = 0;
    /// Gives up one ownership.
    virtual void DestroyEffect(ITextBackgoundEff *effect) = 0;
    virtual ~ITextBackgoundManager() = default;
};

extern "C" ITextBackgoundManager *GetTextBackgoundManager();
