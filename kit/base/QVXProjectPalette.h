#pragma once

#include <QColor>

/// The colours that labels and links of the product share.
struct QVXProjectPalette
{
    QColor text;
    QColor disabledText;
    QColor title;
    QColor highlight;
};
