#pragma once

#include "FramePool.h"

/// Brings planar 4:2:0 pictures to BT.601 or BT.709. FFmpeg's scaler does that slowly, by way of
/// RGB, and its filter for the purpose writes past pictures of an odd height.
class MatrixChange
{
public:
    /// SWS_CS numbers. Until then nothing is changed.
    void set(int from, int to);

    /// The picture itself when the two are the same; null for null and without memory.
    FramePointer apply(FramePointer picture);

private:
    /// What the two colour differences give to one new value, in 1/16384.
    struct Row
    {
        int blue;
        int red;

        int of(int u, int v) const { return (blue * (u - 128) + red * (v - 128) + 8192) >> 14; }
    };

    struct Matrix
    {
        Row luma;  // added to the old one
        Row blue;
        Row red;
    };

    void changeColors(const AVFrame &from, AVFrame &to, int y, int16_t *more) const;

    const Matrix *m_matrix = nullptr;
    FramePool m_pool;
};
