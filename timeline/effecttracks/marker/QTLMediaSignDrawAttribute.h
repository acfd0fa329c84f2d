#pragma once

/// Geometry of the markers that are drawn on blocks.
struct QTLMediaSignDrawAttribute
{
    /// From the top of the block down to that of a marker, in pixels.
    int topOffset = 1;
};
