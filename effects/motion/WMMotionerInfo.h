#pragma once

#include "ParamTable.h"

#include <cstdint>

class CWatermarkMotioner;

struct WMMotionerParamDesc
{
    const char *name = nullptr;
    std::uint32_t type = 0;
    double minValue = 0;
    double maxValue = 0;
    double defaultValue = 0;
};

/// Binds a name to the member of the motioner that performs it.
struct WMMotionerInfo
{
    enum Kind : std::uint32_t { End = 0, Transition = 1, Motion = 2 };
    static constexpr int kMostParams = 10;

    Kind kind = End;
    const char *name = nullptr;
    std::uint32_t useMask = 0;  // 1: the caller provides a mask, which need not be written
    void (CWatermarkMotioner::*motion)() = nullptr;
    std::int32_t paramCount = 0;
    WMMotionerParamDesc params[kMostParams] = {};
};

/// All transitions, then all motions, then a row of the kind `End`.
extern WMMotionerInfo g_WMMotionerInfo[];

constexpr ParamTable<WMMotionerInfo> kMotionerTable(g_WMMotionerInfo);
