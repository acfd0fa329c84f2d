#include "Orientation.h"

#include "FfmpegVersion.h"

#include <cmath>
#include <cstring>

namespace {

/// Copies one plane of `width` x `height` pixels of type T. Rows of the target are written one
/// after the other, in blocks that keep both sides in the cache when the picture is turned
/// sideways.
template <class T>
void turnPlane(const uint8_t *source, int sourceLine, uint8_t *target, int targetLine, int width,
               int height, const Orientation &orientation)
{
    // Where the source has the pixel for this place of the target.
    const auto origin = [&](int toX, int toY) {
        int x = toX;
        int y = toY;
        if (orientation.turn == 90) {
            x = toY;
            y = height - 1 - toX;
        } else if (orientation.turn == 180) {
            x = width - 1 - toX;
            y = height - 1 - toY;
        } else if (orientation.turn == 270) {
            x = width - 1 - toY;
            y = toX;
        }
        if (orientation.mirrored)
            x = width - 1 - x;
        return y * (sourceLine / ptrdiff_t(sizeof(T))) + x;
    };
    const T *const first = reinterpret_cast<const T *>(source) + origin(0, 0);
    const ptrdiff_t right = origin(1, 0) - origin(0, 0);
    const ptrdiff_t down = origin(0, 1) - origin(0, 0);
    const int columns = orientation.sideways() ? height : width;
    const int rows = orientation.sideways() ? width : height;

    constexpr int kBlock = 32;
    for (int top = 0; top < rows; top += kBlock) {
        for (int left = 0; left < columns; left += kBlock) {
            for (int y = top; y < std::min(top + kBlock, rows); ++y) {
                const T *from = first + y * down;
                T *to = reinterpret_cast<T *>(target + ptrdiff_t(y) * targetLine);
                for (int x = left; x < std::min(left + kBlock, columns); ++x)
                    to[x] = from[x * right];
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

FramePointer Orientation::apply(const AVFrame &frame, FramePool &pool) const
{
    FramePointer turned =
        pool.frame(AVPixelFormat(frame.format), sideways() ? frame.height : frame.width,
                   sideways() ? frame.width : frame.height);
    if (!turned)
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
