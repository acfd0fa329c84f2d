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

    /// How long all of the media plays, trimmed ends included.
    qint64 mediaLength() const { return trimLeft + duration + trimRight - rightAppend; }
    /// Trims what media of that length has left behind the end, or appends what it lacks.
    void fitRightEnd(qint64 mediaLength)
    {
        const qint64 left = mediaLength - trimLeft - duration;
        trimRight = left > 0 ? left : 0;
        rightAppend = left < 0 ? -left : 0;
    }

    bool operator==(const VXTLMediaTimeInfo &other) const
    {
        return start == other.start && duration == other.duration && trimLeft == other.trimLeft &&
               trimRight == other.trimRight && rightAppend == other.rightAppend;
    }
    bool operator!=(const VXTLMediaTimeInfo &other) const { return !(*this == other); }
};
