#pragma once

#include <QMetaType>
#include <QRectF>

class QMediaBlockChunk;

/// The box of one block on the picture. A plain value; without a block it is empty.
struct GestureItem
{
    QRectF rect;          // fractions of the picture
    double scaleX = 100;  // font scale in percent
    double scaleY = 100;
    QMediaBlockChunk *block = nullptr;  // not owned
    qint32 angle = 0;                   // degrees, clockwise
    bool mirror = false;
    /// A text box: its font scale follows its size.
    bool sizeCheck = false;
    bool halfTurn = false;
    bool rotateEnable = true;
    /// Handles at the corners only.
    bool cornerOnly = false;
    bool keyframe = false;
};

Q_DECLARE_METATYPE(GestureItem)
