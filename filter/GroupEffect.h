#pragma once

#include <cstdint>

class FilterParams;

// A group is a transition: two or three filters, applied in order, that follow one level from 0 to
// 10000. Callers read both records, so their layout is fixed.

struct FilterGroupEntry
{
    char *memberName = nullptr;      // owned; null for an entry without a filter
    FilterParams *params = nullptr;  // one reference is owned
    uint32_t paramSize = 0;
    uint64_t reserved1 = 0;
    int32_t percent1 = 100;
    int32_t percent2 = 100;
    int32_t percent3 = 100;
    int32_t reserved2 = 0;
    double progress = 0;
    uint64_t reserved3 = 0;
    int32_t percent4 = 100;
    int32_t percent5 = 100;
};

struct FilterGroupParam
{
    char *groupName = nullptr;  // owned
    int32_t entryCount = 0;
    FilterGroupEntry *entries = nullptr;  // owned
};

static_assert(sizeof(FilterGroupEntry) == 72 && sizeof(FilterGroupParam) == 24);

// Each fills a record for its group. Entries that suit the group keep their blocks, others are
// made anew. A null record is ignored.
void FlipRollUp(int level, FilterGroupParam *group);
void FlipRollDown(int level, FilterGroupParam *group);
void FlipRollLeft(int level, FilterGroupParam *group);
void FlipRollRight(int level, FilterGroupParam *group);
void BlurryRollDown(int level, FilterGroupParam *group);
void BlurryRollLeft(int level, FilterGroupParam *group);
void BlurryCross(int level, FilterGroupParam *group);
void TileZoomBlur(int level, FilterGroupParam *group);
void TileZoomBlur1(int level, FilterGroupParam *group);
