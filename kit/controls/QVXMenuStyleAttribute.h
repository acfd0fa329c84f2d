#pragma once

#include <QColor>
#include <QImage>

/// Everything that a `QVXMenu` is drawn from. The marks are pictures at double density.
struct QVXMenuStyleAttribute
{
    QImage backgroundImage;  // nine-grid behind the frame; null: the frame colour
    int frameWidth = 3;
    QColor frameColor{225, 225, 225};
    QColor areaColor{225, 225, 225};  // where no item stands
    QColor itemColor{225, 225, 225};
    QColor itemTextColor{0, 0, 0};
    QColor itemSelectColor{144, 200, 246};
    QColor itemTextSelectColor{255, 255, 255};
    QColor itemDisabledColor{225, 225, 225};  // veil over the marks of a disabled item
    QColor itemTextDisabledColor{109, 109, 109};
    QColor separatorColor{0, 223, 223};
    QImage radioImage;      // checked item of an exclusive group; null: a dot
    QImage uncheckedImage;  // other checkable items; null: a check box
    QImage checkedImage;
    int iconSize = 15;
    int itemWidth = -1;   // of every item; below 1: as wide as its text needs
    int itemHeight = -1;  // of every item and separator
};
