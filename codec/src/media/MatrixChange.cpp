#include "MatrixChange.h"

#include <algorithm>

void MatrixChange::set(int from, int to)
{
    static constexpr Matrix kTo601 = {{1627, 3141}, {16218, -1813}, {-1187, 16112}};
    static constexpr Matrix kTo709 = {{-1893, -3407}, {16689, 1878}, {1230, 16799}};
    m_matrix = from == to ? nullptr : to == SWS_CS_ITU709 ? &kTo709 : &kTo601;
}

FramePointer MatrixChange::apply(FramePointer picture)
{
    if (!picture || !m_matrix)
        return picture;
    FramePointer changed = m_pool.frame(AV_PIX_FMT_YUV420P, picture->width, picture->height);
    for (int pair = 0; changed && 2 * pair < picture->height; ++pair)
        changeLines(*picture, *changed, pair);
    return changed;
}

/// One line of colour samples, and the one or two lines of pixels that share it.
void MatrixChange::changeLines(const AVFrame &from, AVFrame &to, int pair) const
{
    const auto line = [](const AVFrame &frame, int plane, int y) {
        return frame.data[plane] + ptrdiff_t(y) * frame.linesize[plane];
    };
    const Matrix matrix = *m_matrix;
    const int lastColumn = from.width - 1;
    const int lower = std::min(2 * pair + 1, from.height - 1);
    const uint8_t *const lumas[] = {line(from, 0, 2 * pair), line(from, 0, lower)};
    uint8_t *const newLumas[] = {line(to, 0, 2 * pair), line(to, 0, lower)};
    const uint8_t *const u = line(from, 1, pair);
    const uint8_t *const v = line(from, 2, pair);
    uint8_t *const newU = line(to, 1, pair);
    uint8_t *const newV = line(to, 2, pair);
    for (int x = 0; 2 * x <= lastColumn; ++x) {
        const int more = matrix.luma.of(u[x], v[x]);
        newU[x] = av_clip_uint8(128 + matrix.blue.of(u[x], v[x]));
        newV[x] = av_clip_uint8(128 + matrix.red.of(u[x], v[x]));
        for (const int column : {2 * x, std::min(2 * x + 1, lastColumn)}) {
            newLumas[0][column] = av_clip_uint8(lumas[0][column] + more);
            newLumas[1][column] = av_clip_uint8(lumas[1][column] + more);
        }
    }
}
