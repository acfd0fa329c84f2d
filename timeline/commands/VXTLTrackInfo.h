#pragma once

#include <string>

/// What a removed track was like, without its blocks.
struct VXTLTrackInfo
{
    std::string name;
    int itemHeight = 80;  // pixels
    bool isVisible = true;
    bool isLocked = false;
    bool isEmptyTrack = false;
};
