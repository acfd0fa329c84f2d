#pragma once

#include <QtGlobal>

/// A stretch of source media and the time it plays for, in microseconds.
struct QTLSpeedRateInfo
{
    qint64 sourceDuration = 0;  // 0: a still frame; -1 when adding one: the whole source
    qint64 playDuration = 0;

    bool operator==(const QTLSpeedRateInfo &other) const
    {
        return sourceDuration == other.sourceDuration && playDuration == other.playDuration;
    }
    bool operator!=(const QTLSpeedRateInfo &other) const { return !(*this == other); }
};
