#include "CFadeIOSubManager.h"

#include "EffectInfo.h"

#include <algorithm>
#include <string_view>

namespace {

constexpr std::string_view IOEffectName[] = {
    "Brake",        "Fall",      "Flash",      "Fade Singly", "Float",        "Pop Up",
    "Zoom In 1",    "Reveal",    "Pulsate",    "Left Insert", "Right Insert", "Up Insert",
    "Down Insert",  "Boom",      "Random",     "Expansion",   "Fly In",       "Left Scroll",
    "Right Scroll", "Up Scroll", "Down Scroll"};

constexpr int kHiddenParams = 2;

bool isHidden(std::string_view paramName)
{
    return paramName == kEnterDuration || paramName == kExitDuration;
}

}  // namespace

ISubEff *CFadeIOSubManager::CreateEffect(const char *name, SubtitleEffect::EffectUsingType type)
{
    const bool offered = IsIOEfrfect(name) && GetEffectKind(name) == Animated;
    return offered ? CSubManager::CreateEffect(name, type) : nullptr;
}

int CFadeIOSubManager::GetEffectParamCount(const char *name)
{
    return CSubManager::GetEffectParamCount(name) - (IsIOEfrfect(name) ? kHiddenParams : 0);
}

bool CFadeIOSubManager::IsIOEfrfect(const char *name) const
{
    return name && std::count(std::begin(IOEffectName), std::end(IOEffectName), name) > 0;
}

int CFadeIOSubManager::tableIndex(const char *name, int index) const
{
    const SubtitleEffectRow *row = IsIOEfrfect(name) ? kSubtitleEffects.row(name) : nullptr;
    for (int place = 0, visible = 0; row && place < row->paramCount; ++place) {
        if (!isHidden(row->params[place].name) && visible++ == index)
            return place;
    }
    return -1;
}

int CFadeIOSubManager::tableIndex(const char *name, const char *paramName) const
{
    const bool offered = IsIOEfrfect(name) && paramName && !isHidden(paramName);
    return offered ? CSubManager::tableIndex(name, paramName) : -1;
}
