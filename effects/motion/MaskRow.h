#pragma once

#include "Overlap.h"

#include <cstdint>
#include <cstring>

/// The levels of a mask.
constexpr int kMaskHidden = 0;
constexpr int kMaskShown = 255;

/// How levels get into a mask. Blending multiplies a byte by level / 255, nearly: 255 with 255
/// gives 254.
enum class MaskMode { Paint, Blend, BlendRunsPaintRamps };

/// Writes one row of a mask from left to right. Each piece reaches from the end of the one before
/// up to the column it names, cut to the row. So whatever the columns are, no byte outside is
/// written, and none twice but after `moveTo`.
class MaskRow
{
public:
    /// `bytes` is column 0 of row `y`, of which only `area` is written.
    MaskRow(std::uint8_t *bytes, int y, const MaskBox &area, MaskMode mode, const Overlap &opaque)
        : m_bytes(bytes)
        , m_y(y)
        , m_left(area.left)
        , m_right(area.right)
        , m_next(area.left)
        , m_mode(mode)
        , m_opaque(opaque)
    {
    }

    int left() const { return m_left; }
    int right() const { return m_right; }

    /// One level.
    MaskRow &runTo(int end, int level);
    void finish(int level) { runTo(m_right, level); }

    /// The levels `levelAt(column)`, which lie in 0 to 255; inside the opaque overlap 255. A level
    /// with a fraction keeps it when it is blended.
    template <class LevelAt>
    MaskRow &rampTo(int end, LevelAt levelAt)
    {
        const int from = m_next;
        const int to = advanceTo(end);
        // The loops are vectorised only while they read no member: a byte may alias one.
        std::uint8_t *const bytes = m_bytes;
        if (m_mode == MaskMode::Blend) {
            for (int x = from; x < to; ++x)
                bytes[x] = scaledDown(std::uint16_t(bytes[x] * levelAt(x)));
        } else {
            for (int x = from; x < to; ++x)
                bytes[x] = std::uint8_t(levelAt(x));
        }
        m_opaque.forEachRun(m_y, from, to, [bytes](int first, int last) {
            std::memset(bytes + first, kMaskShown, std::size_t(last - first));
        });
        return *this;
    }

    /// A ramp of one level, which may have a fraction.
    void fade(double level)
    {
        rampTo(m_right, [level](int) { return level; });
    }

    /// Lets the next piece begin at `column`, to draw over what is there. For rows that are
    /// painted.
    MaskRow &moveTo(int column)
    {
        m_next = std::clamp(column, m_left, m_right);
        return *this;
    }

    /// The whole row from `levels`, which begin at column 0.
    void copy(const std::uint8_t *levels);

private:
    /// (product + (product >> 8)) >> 8, in the form for which there is one vector instruction.
    static std::uint8_t scaledDown(std::uint16_t product)
    {
        return std::uint8_t(std::uint32_t(product) * 257 >> 16);
    }

    int advanceTo(int end) { return m_next = std::clamp(end, m_next, m_right); }

    std::uint8_t *m_bytes;
    int m_y;
    int m_left;
    int m_right;
    int m_next;
    MaskMode m_mode;
    const Overlap &m_opaque;
};
