#include "GroupEffect.h"

#include "FEParams.h"
#include "ImageFilter.h"

#include <algorithm>
#include <cmath>
#include <initializer_list>
#include <new>
#include <optional>

namespace {

/// The filters of a group's entries; null for an entry without one.
using Members = std::initializer_list<const char *>;

char *copyOf(const char *name)
{
    return std::strcpy(new char[std::strlen(name) + 1], name);
}

void releaseEntries(FilterGroupParam &group)
{
    for (int i = 0; group.entries && i < group.entryCount; ++i) {
        delete[] group.entries[i].memberName;
        ReleaseParamBuffer(group.entries[i].params);
    }
    delete[] group.entries;
    group.entries = nullptr;
    group.entryCount = 0;
}

bool suits(const char *member, const FilterGroupEntry &entry)
{
    if (!member)
        return !entry.memberName && !entry.params;
    return (!entry.memberName || std::strcmp(entry.memberName, member) == 0) &&
           (!entry.params || entry.params->isFor(member));
}

/// The group's entries, one for each of the `members` and named after it.
FilterGroupEntry *entriesFor(FilterGroupParam &group, Members members)
{
    const int count = int(members.size());
    if (!group.entries || group.entryCount != count ||
        !std::equal(members.begin(), members.end(), group.entries, suits)) {
        releaseEntries(group);
        group.entries = new FilterGroupEntry[count];
        group.entryCount = count;
    }
    FilterGroupEntry *entry = group.entries;
    for (const char *member : members) {
        if (member && !entry->memberName)
            entry->memberName = copyOf(member);
        ++entry;
    }
    return group.entries;
}

template <class Params>
Params &blockOf(FilterGroupEntry &entry)
{
    if (!entry.params) {
        entry.params = new Params;
        entry.paramSize = sizeof(Params);
    }
    return static_cast<Params &>(*entry.params);
}

/// The blur of a roll is longest in the middle of the transition.
void blurRoll(FilterGroupEntry &entry, int level, std::optional<double> angle)
{
    auto &blur = blockOf<MotionBlurParams>(entry);
    const double triangle = level <= 5000 ? level : kFullLevel - level;
    blur.length = triangle * 80 / kFullLevel;
    blur.angle = angle.value_or(blur.angle);
}

template <class Move>
void roll(FilterGroupParam *group, int level, double offset, std::optional<double> blurAngle = {})
{
    if (!group)
        return;
    FilterGroupEntry *entries = entriesFor(*group, {Move::kName, MotionBlurParams::kName});
    blockOf<Move>(entries[0]).offset = offset;
    blurRoll(entries[1], level, blurAngle);
}

/// In picture sizes: a tenth backward, forward to a tenth beyond ten, and back to ten, where the
/// mirrored picture is itself again.
double swingingOffset(double level)
{
    if (level < 1000)
        return -level / kFullLevel;
    if (level < 9000)
        return std::trunc((level - 1000) / 8000 * 102000 - 1000) / kFullLevel;
    return (110000 - level) / kFullLevel;
}

/// Without a `strength` the blur keeps the one it has.
void tileAndZoom(FilterGroupParam *group, double scale, std::optional<double> strength)
{
    if (!group)
        return;
    FilterGroupEntry *entries = entriesFor(*group, {TileScaleParams::kName, ZoomBlurParams::kName});
    blockOf<TileScaleParams>(entries[0]).scale = scale;
    auto &blur = blockOf<ZoomBlurParams>(entries[1]);
    blur.strength = strength.value_or(blur.strength);
}

double growingTileScale(double level)
{
    if (level < 6500)
        return (level - 5000) * 0.2 / 1500 + 0.4;
    return level < 6700 ? (level - 6500) * 0.4 / 200 + 0.6 : 1.0;
}

std::optional<double> fadingZoomStrength(double level)
{
    if (level < 6500)
        return 4.0;
    if (level < 7000)
        return 1 - (level - 6500) / 500;
    if (level < 9000)
        return 2 * (1 - (level - 7000) / 2000);
    return std::nullopt;
}

/// The middle entry has no filter: it tells the caller how far to scale the picture.
void mirrorScaleBlur(int level, FilterGroupParam *group)
{
    FilterGroupEntry *entries =
        entriesFor(*group, {SwirlParams::kName, nullptr, ZoomBlurParams::kName});
    for (FilterGroupEntry *entry : {&entries[0], &entries[2]})
        GetParamBuffer(entry->memberName, level, &entry->params, &entry->paramSize);
    entries[1].percent1 = entries[1].percent2 = 100 + level / 100;
    entries[1].progress = level / kFullLevel;
}

struct Group
{
    const char *name;
    void (*build)(int level, FilterGroupParam *group);
};

constexpr Group kGroups[] = {
    {"Mirror Scale Blur", mirrorScaleBlur}, {"Flip Roll Up", FlipRollUp},
    {"Flip Roll Down", FlipRollDown},       {"Flip Roll Left", FlipRollLeft},
    {"Flip Roll Right", FlipRollRight},     {"Blurry Roll Down", BlurryRollDown},
    {"Blurry Roll Left", BlurryRollLeft},   {"Blurry Cross Right Up", BlurryCross},
    {"Tile Zoom Blur", TileZoomBlur},       {"Tile Zoom Blur 1", TileZoomBlur1},
};

void build(const char *name, int level, FilterGroupParam &record)
{
    if (!record.groupName)
        record.groupName = copyOf(name);
    for (const Group &group : kGroups) {
        if (std::strcmp(group.name, name) == 0)
            return group.build(level, &record);
    }
    releaseEntries(record);
}

}  // namespace

void FlipRollUp(int level, FilterGroupParam *group)
{
    roll<MirrorMoveYParams>(group, level, level / -1000.0, 90);
}

void FlipRollDown(int level, FilterGroupParam *group)
{
    roll<MirrorMoveYParams>(group, level, level / 1000.0, 90);
}

void FlipRollLeft(int level, FilterGroupParam *group)
{
    roll<MirrorMoveXParams>(group, level, level / -1000.0);
}

void FlipRollRight(int level, FilterGroupParam *group)
{
    roll<MirrorMoveXParams>(group, level, level / 1000.0);
}

void BlurryRollDown(int level, FilterGroupParam *group)
{
    roll<MirrorMoveYParams>(group, level, swingingOffset(level), 90);
}

void BlurryRollLeft(int level, FilterGroupParam *group)
{
    roll<MirrorMoveXParams>(group, level, -swingingOffset(level));
}

void BlurryCross(int level, FilterGroupParam *group)
{
    if (!group)
        return;
    FilterGroupEntry *entries = entriesFor(
        *group, {MirrorMoveXParams::kName, MirrorMoveYParams::kName, MotionBlurParams::kName});
    blockOf<MirrorMoveXParams>(entries[0]).offset = swingingOffset(level);
    blockOf<MirrorMoveYParams>(entries[1]).offset = -swingingOffset(level);
    blurRoll(entries[2], level, -36);
}

void TileZoomBlur(int level, FilterGroupParam *group)
{
    tileAndZoom(group, growingTileScale(level), fadingZoomStrength(level));
}

void TileZoomBlur1(int level, FilterGroupParam *group)
{
    if (level < 5000)
        tileAndZoom(group, 1 - level / kFullLevel, 3.2 * level / 5000);
    else
        tileAndZoom(group, 1.0, 3.2 * (9600 - level) / 4600);
}

void GetFilterGroupParam(const char *name, int level, FilterGroupParam **group)
{
    if (!group)
        return;
    if (!name) {
        *group = new (std::nothrow) FilterGroupParam;
        return;
    }
    FilterGroupParam *const old = *group;
    const bool reused = old && (!old->groupName || std::strcmp(old->groupName, name) == 0);
    *group = reused ? old : new (std::nothrow) FilterGroupParam;
    try {
        if (*group)
            build(name, level, **group);
    } catch (const std::bad_alloc &) {
        releaseEntries(**group);
    }
    if (!reused)
        ReleaseFilterGroupParam(old);  // last, because `name` may lie in it
}

void ReleaseFilterGroupParam(FilterGroupParam *group)
{
    if (!group)
        return;
    releaseEntries(*group);
    delete[] group->groupName;
    delete group;
}
