#include "MatrixChange.h"

#include <vector>

namespace {

uint8_t *lineOf(const AVFrame &frame, int plane, int y)
{
    return frame.data[plane] + ptrdiff_t(y) * frame.linesize[plane];
}

void addTo(const uint8_t *line, const int16_t *more, uint8_t *sum, int width)
{
    for (int x = 0; x < width; ++x)
        sum[x] = av_clip_uint8(line[x] + more[x]);
}

}  // namespace

void MatrixChange::set(int from, int to)
{
    struct Known
    {
        int from;
        int to;
        Matrix matrix;
    };
    static constexpr Known kKnown[] = {
        {SWS_CS_ITU709, SWS_CS_ITU601, {{1627, 3141}, {16218, -1813}, {-1187, 16112}}},
        {SWS_CS_SMPTE240M, SWS_CS_ITU601, {{1204, 3067}, {16189, -1770}, {-878, 16180}}},
        {SWS_CS_BT2020, SWS_CS_ITU601, {{1888, 1690}, {16306, -976}, {-1378, 15999}}},
        {SWS_CS_ITU601, SWS_CS_ITU709, {{-1893, -3407}, {16689, 1878}, {1230, 16799}}},
        {SWS_CS_SMPTE240M, SWS_CS_ITU709, {{-484, -93}, {16390, 51}, {315, 16457}}},
        {SWS_CS_BT2020, SWS_CS_ITU709, {{291, -1524}, {16452, 840}, {-189, 16331}}},
    };
    m_matrix = nullptr;
    for (const Known &known : kKnown) {
        if (known.from == from && known.to == to)
            m_matrix = &known.matrix;
    }
}

FramePointer MatrixChange::apply(FramePointer picture)
{
    if (!picture || !m_matrix)
        return picture;
    FramePointer changed = m_pool.frame(AV_PIX_FMT_YUV420P, picture->width, picture->height);
    // Luma for each pixel of two lines. The last colour may stand for only one.
    std::vector<int16_t> more(size_t(picture->width) + 1);
    for (int y = 0; changed && y < picture->height; ++y) {
        if (y % 2 == 0)
            changeColors(*picture, *changed, y / 2, more.data());
        addTo(lineOf(*picture, 0, y), more.data(), lineOf(*changed, 0, y), picture->width);
    }
    return changed;
}

/// One line of colour samples. `more` gets what they add to the luma of each pixel.
void MatrixChange::changeColors(const AVFrame &from, AVFrame &to, int y, int16_t *more) const
{
    const Matrix matrix = *m_matrix;
    const uint8_t *const u = lineOf(from, 1, y);
    const uint8_t *const v = lineOf(from, 2, y);
    uint8_t *const newU = lineOf(to, 1, y);
    uint8_t *const newV = lineOf(to, 2, y);
    const int width = (from.width + 1) / 2;
    for (int x = 0; x < width; ++x) {
        more[2 * x] = more[2 * x + 1] = int16_t(matrix.luma.of(u[x], v[x]));
        newU[x] = av_clip_uint8(128 + matrix.blue.of(u[x], v[x]));
        newV[x] = av_clip_uint8(128 + matrix.red.of(u[x], v[x]));
    }
}
