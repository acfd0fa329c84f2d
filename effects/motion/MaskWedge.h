#pragma once

#include "MaskPainter.h"
#include "Saturation.h"

/// A soft band between two rays from the centre of the mask. Directions are degrees, clockwise from
/// the right. Pixels are not tested one by one: the rays are cut with the rows, or where they are
/// nearly horizontal with the columns, and only the band needs directions.
class MaskWedge
{
public:
    /// A ray's tangent, and the level on its side of the band.
    struct Side
    {
        double tangent;
        int level;
    };

    /// The direction of the pixels straight above and below the centre.
    enum class CentreColumn {
        Computed,  // a hair off the vertical, as `kMotionPi` is off pi
        Vertical,
        AsNextColumn
    };

    /// Going clockwise, the band begins at `first` and ends at `last`. `mask` must outlive this.
    MaskWedge(const MaskPainter &mask, Side first, Side last);

    MaskBox upper() const { return {0, 0, m_width, m_centreY}; }
    MaskBox lower() const { return {0, m_centreY, m_width, m_height}; }
    MaskBox left() const { return {0, 0, m_centreX, m_height}; }
    MaskBox right() const { return {m_centreX, 0, m_width, m_height}; }

    void fill(const MaskBox &part, int level) const { m_mask.within(part).fill(level); }

    /// Paints `part` for rays that are cut with its rows. The band gets `levelAt(direction)`, with
    /// directions from 0 to 360.
    template <class LevelAt>
    void paintByRows(const MaskBox &part, CentreColumn centre, LevelAt levelAt)
    {
        m_mask.within(part).eachRow([&](MaskRow &row, int y) {
            const int dy = y - m_centreY;
            const Side &left = dy < 0 ? m_first : m_last;
            const Side &right = dy < 0 ? m_last : m_first;
            const int from = std::max(truncInt(dy / left.tangent + m_centreX), row.left());
            const int to = std::min(truncInt(dy / right.tangent + m_centreX), row.right());
            measure(from, to, dy, dy < 0 ? 360 : 0, centre);
            paintBand(row.runTo(from, left.level), to, levelAt).finish(right.level);
        });
    }

    /// The same for rays that are cut with the columns of `half`, which is `left()` or `right()`.
    /// Directions go from 90 to 450, so that they have no step in the band.
    template <class LevelAt>
    void paintByColumns(const MaskBox &half, LevelAt levelAt)
    {
        const Side &upper = half.left < m_centreX ? m_last : m_first;
        const Side &lower = half.left < m_centreX ? m_first : m_last;
        m_mask.within(half).eachRow([&](MaskRow &row, int y) {
            const auto [near, far] = std::minmax({passage(upper, row, y), passage(lower, row, y)});
            int from = row.left();
            for (const int to : {near, far, row.right()}) {
                if (isAbove(upper, from, y)) {
                    row.runTo(to, upper.level);
                } else if (isAbove(lower, from, y)) {
                    measure(from, to, y - m_centreY, 360, CentreColumn::Computed);
                    paintBand(row, to, levelAt);
                } else {
                    row.runTo(to, lower.level);
                }
                from = to;
            }
        });
    }

private:
    /// Whether a pixel lies above the row in which the ray cuts its column.
    bool isAbove(const Side &ray, int x, int y) const;

    /// The column at which `isAbove` changes in the row, which it does once at most. Knowing it,
    /// the columns can be written the way memory runs.
    int passage(const Side &ray, const MaskRow &row, int y) const;

    /// Fills these columns of `m_directions`. `rightward` is the direction of the right: 0 or 360.
    void measure(int from, int to, int dy, double rightward, CentreColumn centre);

    template <class LevelAt>
    MaskRow &paintBand(MaskRow &row, int end, LevelAt levelAt) const
    {
        return row.rampTo(end, [levelAt, directions = m_directions.data()](int x) {
            return levelAt(directions[x]);
        });
    }

    const MaskPainter &m_mask;
    Side m_first;
    Side m_last;
    int m_width;
    int m_height;
    int m_centreX;
    int m_centreY;
    std::vector<double> m_directions;  // by column, of the row being painted
};
