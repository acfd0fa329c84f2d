#pragma once

#include "MaskPainter.h"

/// What a transition on the mask draws with. Each is written as an enter; its exit is the same
/// picture with the two levels exchanged.
struct MaskTransition
{
    MaskPainter mask;
    int width;  // both 0 when there are no pixels
    int height;
    int done;     // the level where the transition has been: 255 for an enter, 0 for an exit
    int pending;  // the other one

    MaskTransition(const MaskPainter &painter, bool enters)
        : mask(painter)
        , width(painter.area().right)
        , height(painter.area().bottom)
        , done(enters ? kMaskShown : kMaskHidden)
        , pending(kMaskShown - done)
    {
    }

    /// With the levels exchanged: a figure that shrinks is the hole of one that grows.
    MaskTransition inverted() const
    {
        MaskTransition other = *this;
        std::swap(other.done, other.pending);
        return other;
    }

    int level(bool isDone) const { return isDone ? done : pending; }

    /// The whole mask: `box` is done, the rest pending.
    void box(const MaskBox &box) const { mask.box(box, done, pending); }

    /// The whole row, of which `length` pixels at one end are done.
    void bar(MaskRow &row, int length, bool fromLeft) const
    {
        row.runTo(fromLeft ? length : width - length, level(fromLeft)).finish(level(!fromLeft));
    }

    /// Whether row `y` is among the `length` at the top, or at the bottom.
    bool barHasRow(int y, int length, bool fromTop) const
    {
        return fromTop ? y < length : y >= height - length;
    }
};
