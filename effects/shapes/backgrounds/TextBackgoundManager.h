#pragma once

#include "ITextBackgoundManager.h"

#include <deque>

class TextBackgoundManager : public ITextBackgoundManager
{
public:
    void AddEffect(const char *name, const TextBackgoundEffInfo *info) override;
    int GetEffectCount() override;
    const char *GetEffectName(int index) override;
    ITextBackgoundEff *CreateEffect(const char *name) override;
    void DestroyEffect(ITextBackgoundEff *effect) override;

    bool EffectIsExist(const char *name) const { return getEffInfo(name) != nullptr; }
    const TextBackgoundEffInfo *getEffInfo(const char *name) const;

private:
    std::deque<TextBackgoundEffInfo> m_records;  // they never move: callers keep their names
};
