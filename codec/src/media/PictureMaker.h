#pragma once

#include "FramePool.h"
#include "MatrixChange.h"
#include "Orientation.h"

/// Turns decoded frames into pictures as the interface promises them: upright, all of one size,
/// planar 4:2:0 with limited range (BT.601 up to 576 rows, BT.709 above) or BGRA for sources with
/// RGB or alpha.
class PictureMaker
{
public:
    /// The size that every picture gets, before it is turned.
    void setSize(int width, int height);
    void setOrientation(const Orientation &orientation) { m_orientation = orientation; }

    /// Shares the decoder's memory when nothing has to change; never write into the result. Null
    /// when the frame cannot be converted.
    FramePointer make(const AVFrame &frame);

    /// The same, but planar whatever the source is and the frame callback takes.
    FramePointer makePlanar(const AVFrame &frame) { return make(frame, false); }

    /// Any frame in another format and size, with its own matrix where the format has one.
    FramePointer convert(const AVFrame &frame, AVPixelFormat format, int width, int height);

private:
    /// What a scaler was made for.
    struct Conversion
    {
        AVPixelFormat from = AV_PIX_FMT_NONE;
        int fromWidth = 0;
        int fromHeight = 0;
        bool fullRange = false;
        AVPixelFormat to = AV_PIX_FMT_NONE;
        int width = 0;
        int height = 0;
        int matrix = 0;  // on both sides: changing it here would take a slow way through RGB

        Conversion() = default;
        Conversion(const AVFrame &frame, AVPixelFormat to, int width, int height);
        bool operator==(const Conversion &other) const;
    };

    FramePointer make(const AVFrame &frame, bool packed);
    FramePointer convert(const AVFrame &frame, const Conversion &conversion);
    bool prepare(const Conversion &conversion);

    int m_width = 0;
    int m_height = 0;
    Orientation m_orientation;
    Conversion m_conversion;  // of m_scaler
    ScalerPointer m_scaler;
    FramePool m_pool;
    MatrixChange m_colors;
    FramePool m_turned;
};

/// The matrix of planar pictures with this many rows, an SWS_CS number.
int matrixOfHeight(int height);

/// The one that players expect of a film that tells none. Wide films have few rows.
AVColorSpace usualColorSpace(int width, int height);
