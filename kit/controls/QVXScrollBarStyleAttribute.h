#pragma once

#include <QColor>

/// Everything that a `QVXScrollBar` is drawn from.
struct QVXScrollBarStyleAttribute
{
    QColor grooveColor{240, 240, 240};          // the whole bar
    QColor expandedGrooveColor{149, 149, 153};  // rounded, above the former
    int barWidth = 11;
    bool alwaysExpanded = false;  // else only while the mouse is over the bar
    QColor lineButtonColor{240, 240, 240};
    QColor handleColor{96, 96, 96};
    QColor handlePressedColor{96, 96, 96};
    QColor handleHoverColor{96, 96, 96};
    int handleInset = 0;  // taken off both long sides of the handle
    int radius = -1;      // below 0: half the bar's thickness
};
