#pragma once

#include "MaskRow.h"
#include "WMMotionRecords.h"

#include <initializer_list>
#include <optional>
#include <vector>

/// Writes levels into an area of a watermark's mask, and never outside it. Without a mask the area
/// is empty, so that a writer need not ask.
class MaskPainter
{
public:
    /// Rows of one level, from the end of those before up to row `end`.
    struct Rows
    {
        int end;
        int level;
    };

    /// Whether `state` has a mask whose sizes make sense.
    static bool hasMask(const WM_MN::WMMotionChangeParam &state);

    /// Takes the whole mask and marks it as written. Unless `mode` says otherwise, the first writer
    /// of a frame paints and later ones blend.
    explicit MaskPainter(WM_MN::WMMotionChangeParam &state, std::optional<MaskMode> mode = {});

    const MaskBox &area() const { return m_area; }

    /// A painter for the part of the area that lies in `box`.
    MaskPainter within(const MaskBox &box) const;

    /// Ramps give 255 inside `overlap`.
    void keepOpaque(const Overlap &overlap) { m_opaque = overlap; }

    /// Calls `draw(MaskRow &, int y)` for every row.
    template <class Draw>
    void eachRow(Draw draw) const
    {
        for (int y = m_area.top; y < m_area.bottom; ++y) {
            MaskRow row = rowAt(y);
            draw(row, y);
        }
    }

    /// For rows of many pieces, and for pieces that cover each other: `draw(MaskRow &, int y)`
    /// paints a row aside, which then serves as long as `kindOf(y)` stays the same.
    template <class KindOf, class Draw>
    void eachKindOfRow(KindOf kindOf, Draw draw) const
    {
        std::vector<std::uint8_t> levels(std::size_t(m_area.right));
        for (int y = m_area.top; y < m_area.bottom; ++y) {
            if (y == m_area.top || kindOf(y) != kindOf(y - 1)) {
                MaskRow aside(levels.data(), y, m_area, MaskMode::Paint, m_opaque);
                draw(aside, y);
            }
            rowAt(y).copy(levels.data());
        }
    }

    /// All rows as `draw(MaskRow &)` paints one.
    template <class Draw>
    void equalRows(Draw draw) const
    {
        eachKindOfRow([](int) { return 0; }, [&](MaskRow &row, int) { draw(row); });
    }

    void fill(int level) const;

    /// `box` at the level `inside`, the rest of the area at `outside`.
    void box(const MaskBox &box, int inside, int outside) const;

    /// From the top down; the rows below the last entry's end get `rest`.
    void stack(std::initializer_list<Rows> stack, int rest) const;

private:
    MaskRow rowAt(int y) const { return {m_bytes + y * m_stride, y, m_area, m_mode, m_opaque}; }
    void setArea(const MaskBox &area) { m_area = area.isEmpty() ? MaskBox() : area; }

    std::uint8_t *m_bytes = nullptr;
    std::ptrdiff_t m_stride = 0;
    MaskBox m_area;  // all 0 when it is empty
    MaskMode m_mode = MaskMode::Paint;
    Overlap m_opaque;
};
