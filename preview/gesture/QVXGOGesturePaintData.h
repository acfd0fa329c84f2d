#pragma once

#include "QVXGOMoveState.h"

#include <QList>
#include <QPointF>
#include <QVector>

/// A handle as it is drawn, in pixels.
struct QVXGOPaintPoint
{
    QPointF point;
    QVXGOMoveState state = MoveNone;
    bool bHighlight = false;
};

/// How a box is drawn.
struct QVXGOGesturePaintData
{
    QList<QVXGOPaintPoint> points;
    /// One entry for each side of the frame between two handles: its two ends, or nothing where the
    /// handles meet.
    QList<QVector<QPointF>> lines;
};
