#pragma once

#include "QTimelinePrivate.h"

#include <QPoint>

/// Where a gesture took hold of the content, from time 0 and the top of the first row on. Names the
/// same time when the zoom changes meanwhile.
class PressPoint
{
public:
    PressPoint() = default;
    /// `scale` outlives the gesture.
    PressPoint(const QTimelinePrivate *scale, const QPoint &point)
        : m_scale(scale)
        , m_pixelsPerSecond(scale->getSecondPixelLen())
        , m_point(point)
    {
    }

    /// In the pixels of now.
    QPoint point() const
    {
        const double zoom = m_scale ? m_scale->getSecondPixelLen() / m_pixelsPerSecond : 1;
        return {qRound(m_point.x() * zoom), m_point.y()};
    }
    /// The time from there to another pixel column of the content.
    qint64 timeTo(int x) const { return m_scale ? m_scale->PosConvertTime(x - point().x()) : 0; }

private:
    const QTimelinePrivate *m_scale = nullptr;
    double m_pixelsPerSecond = 1;
    QPoint m_point;
};
