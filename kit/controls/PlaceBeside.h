#pragma once

#include <QWidget>

/// Moves a control beside its neighbour, to `x`, both on one middle line.
inline void placeBeside(const QWidget *neighbour, QWidget *control, int x)
{
    control->move(x, neighbour->y() + neighbour->height() / 2 - control->height() / 2);
}
