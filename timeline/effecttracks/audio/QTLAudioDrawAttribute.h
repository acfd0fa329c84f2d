#pragma once

/// Geometry of the sound that is drawn on blocks.
struct QTLAudioDrawAttribute
{
    /// Share of a block's height, at its bottom, when the block also has video.
    double heightRatio = 0.4;
    /// Share of the audio area that stays free above the volume line, and its limit in pixels.
    double volumeMarginRatio = 0.4;
    int volumeMarginLimit = 15;
    int volumeLineWidth = 2;
    int fadeHandleHeight = 10;
    /// Shades the sound that is heard, under the fade lines; otherwise the corners above them.
    bool fadeFill = true;
};
