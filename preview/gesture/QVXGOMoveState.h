#pragma once

#include <QtGlobal>

/// A zone of a box: one of its handles or the box itself.
enum QVXGOMoveState : qint32 {
    MoveNone = 0,
    MoveLeftTop = 1,
    MoveLeftBottom = 2,
    MoveLeft = 3,
    MoveRightTop = 4,
    MoveRightBottom = 5,
    MoveRight = 6,
    MoveTop = 7,
    MoveBottom = 8,
    MoveBody = 9,
    MoveRotate = 10,
};
