#include "TextBackgoundManager.h"

#include "NeutralResult.h"
#include "TextBackgoundEffect.h"

#include <cstring>

namespace {

TextBackgoundManager s_manager;

}  // namespace

ITextBackgoundManager *GetTextBackgoundManager()
{
    return &s_manager;
}

void TextBackgoundManager::AddEffect(const char *name, const TextBackgoundEffInfo *info)
{
    if (name && info && !EffectIsExist(name) && !EffectIsExist(info->name.c_str()))
        neutralWithoutMemory([this, info] { m_records.push_back(*info); });
}

int TextBackgoundManager::GetEffectCount()
{
    return int(m_records.size());
}

const char *TextBackgoundManager::GetEffectName(int index)
{
    return index >= 0 && index < GetEffectCount() ? m_records[index].name.c_str() : nullptr;
}

ITextBackgoundEff *TextBackgoundManager::CreateEffect(const char *name)
{
    const TextBackgoundEffInfo *info = getEffInfo(name);
    return neutralWithoutMemory([info] { return info ? new TextBackgoundEffect(*info) : nullptr; });
}

void TextBackgoundManager::DestroyEffect(ITextBackgoundEff *effect)
{
    if (effect)
        effect->Release();
}

const TextBackgoundEffInfo *TextBackgoundManager::getEffInfo(const char *name) const
{
    for (const TextBackgoundEffInfo &record : m_records) {
        if (name && std::strcmp(record.name.c_str(), name) == 0)
            return &record;
    }
    return nullptr;
}
