#pragma once

#include <QColor>
#include <QPoint>

/// Look of the rows in the popup of a `QVXComboBox`. Every row holds a copy.
struct QComboBoxItemAttribute
{
    QColor backgroundColor{255, 255, 255};
    /// Until a hover colour is set, the row under the mouse has the selected colour; from then on
    /// that one marks the current row.
    QColor hoverColor{229, 243, 255};
    bool hoverColorSet = false;
    QColor selectedColor{205, 232, 255};
    int spacing = 0;  // height of the bands between the rows
    QColor spacingColor{0, 0, 0};
    QColor separatorColor{0, 0, 0};
    Qt::Alignment alignment = Qt::AlignLeft | Qt::AlignVCenter;
    QPoint widgetPosition{-1, -1};  // of a widget embedded in a row; -1: automatic
};
