#include "CWatermarkMotioner.h"

#include "MotionMath.h"
#include "Saturation.h"
#include "SeededRandom.h"

#include <numeric>

namespace {

/// Square cells, eight along the mask's longer side; those at the right and the bottom are cut.
struct BlockGrid
{
    static constexpr int kLongSide = 8;

    int cell = 0;  // 0: the mask is too small, and is one block
    int columns = 1;
    int rows = 1;

    BlockGrid(int width, int height)
    {
        const auto covering = [](int size, int part) {
            return (size + part - 1) / part;
        };
        if (std::max(width, height) < kLongSide)
            return;
        cell = covering(std::max(width, height), kLongSide);
        columns = width > height ? kLongSide : covering(width, cell);
        rows = width > height ? covering(height, cell) : kLongSide;
    }

    int count() const { return columns * rows; }
    int diagonals() const { return columns + rows - 1; }

    MaskBox block(int index) const
    {
        const int size = cell > 0 ? cell : kLongSide;
        const int left = index % columns * size;
        const int top = index / columns * size;
        return {left, top, left + size, top + size};
    }
};

/// A time slot for each block, the same in every frame.
std::vector<int> shuffledSlots(const BlockGrid &grid)
{
    std::vector<int> order(std::size_t(grid.count()));
    std::iota(order.begin(), order.end(), 0);
    SeededRandom random(214);
    for (auto next = order.begin(); next != order.end(); ++next) {
        const auto drawn = next + random.next() % (order.end() - next);
        std::rotate(next, drawn, drawn + 1);
    }
    return order;
}

std::vector<int> diagonalSlots(const BlockGrid &grid, bool fromLeft)
{
    std::vector<int> order;
    for (int row = 0; row < grid.rows; ++row) {
        for (int column = 0; column < grid.columns; ++column)
            order.push_back(row + (fromLeft ? column : grid.columns - 1 - column));
    }
    return order;
}

/// A square of `share` of the cell's side is done, centred in the cell even where that is cut.
void paintSquare(const MaskTransition &t, const MaskBox &block, int cell, double share)
{
    const int side = truncInt(share * cell);
    const int left = block.left + (cell - side) / 2;
    const int top = block.top + (cell - side) / 2;
    t.mask.within(block).box({left, top, left + side, top + side}, t.done, t.pending);
}

}  // namespace

void CWatermarkMotioner::blocks(BlockOrder order, BlockLook look, std::uint64_t time)
{
    constexpr double kStagger = 0.3;  // of a slot's length, from its start to the next one's
    if (!hasMask())
        return;
    const BlockGrid grid(state().maskWidth, state().maskHeight);
    const bool isRandom = order == BlockOrder::Random;
    const int slotCount = isRandom ? grid.count() : grid.diagonals();
    const std::uint64_t length =
        truncTime(lengthOf(Span::Plain) / ((slotCount - 1) * kStagger + 1));
    if (length == 0)
        return;
    const std::vector<int> slotOf =
        isRandom ? shuffledSlots(grid) : diagonalSlots(grid, order == BlockOrder::FromTopLeft);

    const MaskTransition t = beginMask();
    for (int index = 0; index < grid.count(); ++index) {
        const MaskBox block = grid.block(index);
        const std::uint64_t start = slotOf[index] * truncTime(kStagger * double(length));
        const double share = double(time - start) / double(length);
        if (time < start || time - start >= length)
            t.mask.within(block).fill(t.level(time >= start));
        else if (look == BlockLook::Fade)
            t.mask.within(block).fill(truncInt(share * (t.done - t.pending) + t.pending));
        else if (look == BlockLook::ZoomIn)
            paintSquare(t, block, grid.cell, share);
        else
            paintSquare(t.inverted(), block, grid.cell, 1 - share);
    }
}

void CWatermarkMotioner::easedBlocks(BlockOrder order, BlockLook look)
{
    blocks(order, look, truncTime(clamped(eased(Span::Plain)) * lengthOf(Span::Plain)));
}

void CWatermarkMotioner::BlockRandomAppearTrans()
{
    blocks(BlockOrder::Random, BlockLook::Fade, m_work.elapsed);
}

void CWatermarkMotioner::BlockRandomZoomInTrans()
{
    easedBlocks(BlockOrder::Random, BlockLook::ZoomIn);
}

void CWatermarkMotioner::BlockRandomZoomOutTrans()
{
    easedBlocks(BlockOrder::Random, BlockLook::ZoomOut);
}

void CWatermarkMotioner::BlockSlopeAppearTrans()
{
    easedBlocks(BlockOrder::FromTopLeft, BlockLook::Fade);
}

void CWatermarkMotioner::BlockSlopeZoomInTrans()
{
    easedBlocks(BlockOrder::FromTopLeft, BlockLook::ZoomIn);
}

void CWatermarkMotioner::BlockSlopeZoomOutTrans()
{
    easedBlocks(BlockOrder::FromTopLeft, BlockLook::ZoomOut);
}

void CWatermarkMotioner::BlockSlopeAppear1Trans()
{
    easedBlocks(BlockOrder::FromTopRight, BlockLook::Fade);
}

void CWatermarkMotioner::BlockSlopeZoomIn1Trans()
{
    easedBlocks(BlockOrder::FromTopRight, BlockLook::ZoomIn);
}

void CWatermarkMotioner::BlockSlopeZoomOut1Trans()
{
    easedBlocks(BlockOrder::FromTopRight, BlockLook::ZoomOut);
}
