#pragma once

#include "FramePool.h"

/// How a coded picture is turned for display.
struct Orientation
{
    int turn = 0;           // clockwise: 0, 90, 180 or 270
    bool mirrored = false;  // left to right, before the turn

    /// What the stream asks for. Other angles than quarter turns are ignored.
    static Orientation of(const AVStream &stream);

    bool upright() const { return turn == 0 && !mirrored; }
    bool sideways() const { return turn == 90 || turn == 270; }

    /// The frame turned, in a new one; null without memory. For OrvPixelYuv420 and OrvPixelBgra.
    /// Where many follow each other, a pool saves half of the time.
    FramePointer apply(const AVFrame &frame, FramePool &pool) const;
    FramePointer apply(const AVFrame &frame) const
    {
        FramePool pool;
        return apply(frame, pool);
    }
};
