#include "MaskPainter.h"

namespace {

/// Far beyond any picture; the writers can add and multiply coordinates by small numbers in an int.
constexpr int kLongestSide = 1 << 24;

}  // namespace

bool MaskPainter::hasMask(const WM_MN::WMMotionChangeParam &state)
{
    return state.maskBuffer && std::min(state.maskWidth, state.maskHeight) >= 0 &&
           std::max(state.maskWidth, state.maskHeight) <= kLongestSide &&
           state.maskStride >= state.maskWidth;
}

MaskPainter::MaskPainter(WM_MN::WMMotionChangeParam &state, std::optional<MaskMode> mode)
{
    if (!hasMask(state))
        return;
    m_bytes = state.maskBuffer;
    m_stride = state.maskStride;
    setArea({0, 0, state.maskWidth, state.maskHeight});
    m_mode = mode.value_or(state.maskWritten ? MaskMode::Blend : MaskMode::Paint);
    state.maskWritten = 1;
}

MaskPainter MaskPainter::within(const MaskBox &box) const
{
    MaskPainter part = *this;
    part.setArea(m_area.cutTo(box));
    return part;
}

void MaskPainter::fill(int level) const
{
    stack({}, level);
}

void MaskPainter::box(const MaskBox &box, int inside, int outside) const
{
    eachRow([&](MaskRow &row, int y) {
        if (box.hasRow(y))
            row.runTo(box.left, outside).runTo(box.right, inside);
        row.finish(outside);
    });
}

void MaskPainter::stack(std::initializer_list<Rows> stack, int rest) const
{
    const Rows *current = stack.begin();
    eachRow([&](MaskRow &row, int y) {
        while (current != stack.end() && y >= current->end)
            ++current;
        row.finish(current == stack.end() ? rest : current->level);
    });
}
