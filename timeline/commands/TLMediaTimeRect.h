#pragma once

#include "VXTLMediaTimeInfo.h"

/// Where a block lay: its source row and its times.
struct TLMediaTimeRect
{
    int row = -1;
    VXTLMediaTimeInfo timeInfo;
};
