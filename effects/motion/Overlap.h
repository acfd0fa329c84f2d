#pragma once

#include "MaskBox.h"
#include "QRotatedRectF.h"

#include <array>
#include <type_traits>

/// Where a leaving watermark covers the next one, in pixels of the mask. It stays opaque there, or
/// the picture would shine through both.
class Overlap
{
public:
    /// Whether the outermost rows and columns of the polygon's box belong to it.
    enum class Border { Included, Excluded };

    /// No pixel.
    Overlap() = default;

    /// `box` holds all corners. Whole corners give crossings that are cut to whole columns.
    template <class Coordinate>
    Overlap(int count, const Coordinate *xs, const Coordinate *ys, const MaskBox &box,
            Border border)
        : m_count(std::min(count, kMostCorners))
        , m_whole(std::is_integral_v<Coordinate>)
    {
        for (int i = 0; i < m_count; ++i)
            m_corners[i] = QPointF(xs[i], ys[i]);
        const int inset = border == Border::Excluded ? 1 : 0;
        m_box = {box.left + inset, box.top + inset, box.right - inset, box.bottom - inset};
    }

    /// Calls `visit(from, to)` for each run of row `y` that is inside by the even-odd rule and lies
    /// between the columns `left` and `right`.
    template <class Visit>
    void forEachRun(int y, int left, int right, Visit visit) const
    {
        if (!m_box.hasRow(y))
            return;
        Crossings columns;
        const int count = findCrossings(y, columns);
        for (int i = 0; i + 1 < count; i += 2) {
            const int from = std::max({columns[i], left, m_box.left});
            const int to = std::min({columns[i + 1], right, m_box.right});
            if (from < to)
                visit(from, to);
        }
    }

private:
    static constexpr int kMostCorners = QRotatedRectF::kMostPoints;
    using Crossings = std::array<int, kMostCorners>;

    /// For each edge through row `y` the first column that is not left of it, in rising order.
    int findCrossings(int y, Crossings &columns) const;

    std::array<QPointF, kMostCorners> m_corners;
    int m_count = 0;
    bool m_whole = false;
    MaskBox m_box;
};
