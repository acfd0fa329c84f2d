#pragma once

/// Geometry of the band that shows the speed sections of a block.
struct QTLSpeedRateDrawAttribute
{
    int heightPx = 20;
};
