#pragma once

#include "VXTLMediaTimeInfo.h"

/// A block's times and the play duration of its only speed section, for undo.
struct TLMediaTimeSpeed
{
    qint64 speedTime = 0;
    VXTLMediaTimeInfo timeInfo;
};
