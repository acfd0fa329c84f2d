#include "MaskWedge.h"

#include "ArcTangent.h"
#include "MotionMath.h"

MaskWedge::MaskWedge(const MaskPainter &mask, Side first, Side last)
    : m_mask(mask)
    , m_first(first)
    , m_last(last)
    , m_width(mask.area().right)
    , m_height(mask.area().bottom)
    , m_centreX(m_width / 2)
    , m_centreY(m_height / 2)
    , m_directions(std::size_t(m_width))
{
}

bool MaskWedge::isAbove(const Side &ray, int x, int y) const
{
    return y < truncInt(ray.tangent * (x - m_centreX) + m_centreY);
}

int MaskWedge::passage(const Side &ray, const MaskRow &row, int y) const
{
    const bool atFirst = isAbove(ray, row.left(), y);
    return firstColumn(row.left(), row.right(),
                       [&](int x) { return isAbove(ray, x, y) != atFirst; });
}

void MaskWedge::measure(int from, int to, int dy, double rightward, CentreColumn centre)
{
    // The centre itself is never in the band: both rays pass through it.
    const auto directionOf = [=](int dx) {
        return ArcTangent::of(dy, dx) * degreesOf(1) + (dx < 0 ? 180 : rightward);
    };
    for (int x = from; x < to; ++x)
        m_directions[x] = directionOf(x - m_centreX);
    if (centre == CentreColumn::Vertical)
        m_directions[m_centreX] = dy < 0 ? 270 : 90;
    else if (centre == CentreColumn::AsNextColumn)
        m_directions[m_centreX] = directionOf(1);
}
