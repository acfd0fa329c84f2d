#pragma once

#include <QtGlobal>

/// The times of one block, in microseconds.
struct VXTLMediaTimeInfo
{
    qint64 start = 0;
    qint64 duration = 0;
    qint64 trimLeft = 0;     // cut from the start of the source
    qint64 trimRight = 0;    // cut from its end
    qint64 rightAppend = 0;  // added after its end

    bool operator==(const VXTLMediaTimeInfo &other) const
    {
        return start == other.start && duration == other.duration && trimLeft == other.trimLeft &&
               trimRight == other.trimRight && rightAppend == other.rightAppend;
    }
    bool operator!=(const VXTLMediaTimeInfo &other) const { return !(*this == other); }
};
