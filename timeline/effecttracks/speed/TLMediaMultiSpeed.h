#pragma once

#include "QTLSpeedRateInfo.h"
#include "VXTLMediaTimeInfo.h"

#include <QList>

/// A block's times and all its speed sections, for undo.
struct TLMediaMultiSpeed
{
    QList<QTLSpeedRateInfo> sections;
    VXTLMediaTimeInfo timeInfo;
};
