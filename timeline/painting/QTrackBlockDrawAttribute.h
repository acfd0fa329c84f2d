#pragma once

#include <QColor>
#include <QImage>
#include <QMargins>
#include <QRect>

/// Where and how pictures and title of a block are drawn. Places are pixels inside the block.
struct QTrackBlockDrawAttribute
{
    /// Place of the thumbnail. Each value of -1 is calculated: 8 pixels from the left, vertically
    /// centred, as high as the block allows, as wide as the ratio asks for.
    QRect iconRect{-1, -1, -1, -1};
    bool outlineText = false;  // the title as filled outlines with a black edge
    double iconRatioHeight = 1.0;
    double iconRatioWidth = 1.0;
    /// Added to left, top, right and bottom of the area that the thumbnail takes.
    QMargins iconAdjust;
    QColor iconColor{Qt::black};  // behind the thumbnail
    int reverseIconLeft = 5;
    int reverseIconTop = -1;  // -1: centred on the speed band
    QImage reverseIcon;       // marks reversed blocks; double density
    int smallIconLeft = 5;
    int smallIconTop = 5;
    bool reverseIconBottom = true;
    bool keepTextVisible = false;  // title and small icon never start left of the view
};
