#include "MaskRow.h"

MaskRow &MaskRow::runTo(int end, int level)
{
    const int from = m_next;
    const int to = advanceTo(end);
    std::uint8_t *const bytes = m_bytes;
    if (m_mode == MaskMode::Paint || level == kMaskHidden) {
        std::memset(bytes + from, level, std::size_t(to - from));
    } else if (level == kMaskShown) {
        // What blending with 255 comes to.
        for (int x = from; x < to; ++x)
            bytes[x] = std::uint8_t(std::max<std::uint8_t>(bytes[x], 1) - 1);
    } else {
        for (int x = from; x < to; ++x)
            bytes[x] = scaledDown(std::uint16_t(bytes[x] * std::uint8_t(level)));
    }
    return *this;
}

void MaskRow::copy(const std::uint8_t *levels)
{
    const int from = m_next;
    const int to = advanceTo(m_right);
    std::uint8_t *const bytes = m_bytes;
    if (m_mode == MaskMode::Paint) {
        std::memcpy(bytes + from, levels + from, std::size_t(to - from));
    } else {
        for (int x = from; x < to; ++x)
            bytes[x] = scaledDown(std::uint16_t(bytes[x] * levels[x]));
    }
}
