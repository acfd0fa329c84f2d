#include "Orientation.h"

#include "FfmpegVersion.h"

#include <cmath>
#include <cstring>

namespace {

/// Copies one plane of `width` x `height` pixels of type T. Blocks keep both sides in the cache
/// when the picture is turned sideways.
template <class T>
void turnPlane(const uint8_t *source, int sourceLine, uint8_t *target, int targetLine, int width,
               int height, const Orientation &orientation)
{
    constexpr int kBlock = 32;
    for (int top = 0; top < height; top += kBlock) {
        for (int left = 0; left < width; left += kBlock) {
            for (int y = top; y < std::min(top + kBlock, height); ++y) {
                const T *line = reinterpret_cast<const T *>(source + ptrdiff_t(y) * sourceLine);
                for (int x = left; x < std::min(left + kBlock, width); ++x) {
                    const int column = orientation.mirrored ? width - 1 - x : x;
                    int toX = column;
                    int toY = y;
                    if (orientation.turn == 90) {
                        toX = height - 1 - y;
                        toY = column;
                    } else if (orientation.turn == 180) {
                        toX = width - 1 - column;
                        toY = height - 1 - y;
                    } else if (orientation.turn == 270) {
                        toX = y;
                        toY = width - 1 - column;
                    }
                    reinterpret_cast<T *>(target + ptrdiff_t(toY) * targetLine)[toX] = line[x];
                }
            }
        }
    }
}

}  // namespace

Orientation Orientation::of(const AVStream &stream)
{
    const uint8_t *data = displayMatrixOf(stream);
    if (!data)
        return {};
    int32_t matrix[9];
    std::memcpy(matrix, data, sizeof matrix);
    const double a = matrix[0];
    const double b = matrix[1];
    const double c = matrix[3];
    const double d = matrix[4];
    if (a * d == b * c)
        return {};  // the picture would vanish

    // x' = a x + c y, y' = b x + d y, with y downwards.
    const double angle = std::atan2(-c, d) * 180 / M_PI;
    const int turn = int(std::lround(angle / 90)) * 90;
    if (std::fabs(angle - turn) > 1)
        return {};
    Orientation orientation;
    orientation.turn = (turn + 360) % 360;
    orientation.mirrored = a * d < b * c;
    return orientation;
}

FramePointer Orientation::apply(const AVFrame &frame) const
{
    FramePointer turned(av_frame_alloc());
    if (!turned)
        return nullptr;
    turned->format = frame.format;
    turned->width = sideways() ? frame.height : frame.width;
    turned->height = sideways() ? frame.width : frame.height;
    if (av_frame_get_buffer(turned.get(), 0) < 0)
        return nullptr;
    if (frame.format == AV_PIX_FMT_BGRA) {
        turnPlane<uint32_t>(frame.data[0], frame.linesize[0], turned->data[0], turned->linesize[0],
                            frame.width, frame.height, *this);
        return turned;
    }
    for (int plane = 0; plane < 3; ++plane) {
        const int shift = plane ? 1 : 0;
        turnPlane<uint8_t>(frame.data[plane], frame.linesize[plane], turned->data[plane],
                           turned->linesize[plane], (frame.width + shift) >> shift,
                           (frame.height + shift) >> shift, *this);
    }
    return turned;
}
