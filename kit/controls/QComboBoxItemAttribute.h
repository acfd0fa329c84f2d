#pragma once

#include <QColor>
#include <QPoint>

/// Look of the rows in the popup of a `QVXComboBox`. Every row holds a copy.
struct QComboBoxItemAttribute
{
    QColor backgroundColor{255, 255, 255};
    QColor selectedColor{205, 232, 255};  // of the current row
    /// Once it is set, the row under the mouse has it; until then that row becomes the current one.
    QColor hoverColor{229, 243, 255};
    bool hoverColorSet = false;
    int spacing = 0;  // height of the bands between the rows
    QColor spacingColor{0, 0, 0};
    QColor separatorColor{0, 0, 0};
    Qt::Alignment alignment = Qt::AlignLeft | Qt::AlignVCenter;
    QPoint widgetPosition{-1, -1};  // of a widget embedded in a row; -1: automatic
};
