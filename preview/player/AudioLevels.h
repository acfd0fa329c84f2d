#pragma once

#include <QColor>

namespace VX_MEDIA_COM {

/// How levels of sound are drawn. Bar and spacing together are at least one pixel, in both
/// directions.
struct AudioDataAttribute
{
    enum Style : int { DrawNothing = 0, DrawBlocks = 1, DrawLine = 2 };

    int barWidth = 1;
    int unitHeight = 1;  // of one block of a bar
    int barSpacing = 0;
    int unitSpacing = 0;
    bool showPeak = false;
    int peakAccelerate = 0;  // not 0: peaks fall faster and faster
    double cornerRadius = 0;
    QColor barColor = Qt::white;
    QColor peakColor = Qt::white;
    int drawStyle = DrawNothing;
};

/// Writes the mean of each stretch of `samples` as a level of 0 to `units` blocks; with no units
/// the mean itself. True when there is nothing to see: all means are 0 or, with `flatTest`, all
/// samples that were read are nearly equal.
bool TransData(const unsigned short *samples, int count, unsigned int *levels, int bars, int units,
               bool flatTest);

}  // namespace VX_MEDIA_COM
