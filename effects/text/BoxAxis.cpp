#include "BoxAxis.h"

#include "Saturation.h"

double BoxAxis::byColumn(double left, double centre, double right) const
{
    return column == Column::Left ? left : column == Column::Centre ? centre : right;
}

double BoxAxis::lowEdge() const
{
    if (column == Column::Centre)
        return anchor - fullSize() / 2;
    return anchor - outline - (followsAnchor() ? shortReach() : longReach());
}

double BoxAxis::highEdge() const
{
    if (column == Column::Centre)
        return anchor + fullSize() / 2;
    return anchor + outline + (followsAnchor() ? longReach() : shortReach());
}

double BoxAxis::beforePicture() const
{
    if (column == Column::Centre)
        return -truncInt(fullSize() / 2);
    return followsAnchor() ? outline - fullSize() + shortReach() : -outline - shortReach();
}

double BoxAxis::afterPicture() const
{
    if (column == Column::Centre)
        return resolution + truncInt(fullSize() / 2);
    return followsAnchor() ? resolution + outline + shortReach()
                           : resolution + fullSize() - outline - shortReach();
}

double BoxAxis::shortReach() const
{
    return 0.5 * thicknessPx * scriptPerPixel;
}

double BoxAxis::longReach() const
{
    return (0.5 * thicknessPx + (reversed ? -lengthPx : lengthPx)) * scriptPerPixel;
}
