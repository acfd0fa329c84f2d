#pragma once

#include "FilterChain.h"
#include "MatrixChange.h"
#include "PictureGeometry.h"
#include "PictureMaker.h"

/// Makes the pictures of the output from those of a source: upright, cut, turned, of the output's
/// size and with the effects; planar 4:2:0 in the library's colours.
class PictureShaper
{
public:
    [[nodiscard]] bool open(const PictureSource::Facts &input, const PictureCrop &crop,
                            const PictureEffects &effects, MediaInput::Size output);

    /// Shares the frame's memory when nothing has to change. Null on failure.
    FramePointer shape(const AVFrame &frame);

    /// A picture of one colour, 0xAARRGGBB. Null without memory.
    static FramePointer plain(FramePool &pool, MediaInput::Size size, uint32_t color);

private:
    bool openScaling(MediaInput::Size upright, int turn);
    bool openEffects(const PictureEffects &effects);
    FramePointer placed(FramePointer part);

    PictureGeometry m_geometry;
    MediaInput::Size m_output;
    uint32_t m_fillColor = 0;
    PictureMaker m_maker;
    FilterChain m_scaling;
    MatrixChange m_colors;
    FramePool m_pool;
    FilterChain m_effects;
};
