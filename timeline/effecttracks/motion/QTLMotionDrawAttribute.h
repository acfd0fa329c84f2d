#pragma once

/// Where the motion button lies in its block, in pixels.
struct QTLMotionDrawAttribute
{
    static constexpr int kCentred = -1;

    int horizontalOffset = 5;       // from the left edge
    int verticalOffset = kCentred;  // from the top edge
    bool fromBottom = false;        // the vertical offset counts from the bottom edge instead
};
