#pragma once

#include <algorithm>

/// The columns from `left` up to `right` of the rows from `top` up to `bottom`, both ends left out.
struct MaskBox
{
    int left = 0;
    int top = 0;
    int right = 0;
    int bottom = 0;

    bool isEmpty() const { return left >= right || top >= bottom; }
    bool hasRow(int y) const { return y >= top && y < bottom; }

    MaskBox cutTo(const MaskBox &other) const
    {
        return {std::max(left, other.left), std::max(top, other.top), std::min(right, other.right),
                std::min(bottom, other.bottom)};
    }
};

/// The first column from `left` on for which `holds` is true, or `right`. Once true, it must stay
/// true further right.
template <class Predicate>
int firstColumn(int left, int right, Predicate holds)
{
    while (left < right) {
        const int middle = left + (right - left) / 2;
        if (holds(middle))
            right = middle;
        else
            left = middle + 1;
    }
    return left;
}
