#pragma once

#include <QPointF>
#include <QRectF>

#include <array>
#include <vector>

/// A rectangle turned clockwise about its centre by whole degrees, y pointing down.
class QRotatedRectF
{
public:
    /// Of an `Intersection`.
    static constexpr std::size_t kMostPoints = 11;

    QRotatedRectF(const QRectF &rect, int angle);
    QRotatedRectF(double x, double y, double w, double h, int angle);

    void SetAngle(int angle);

    /// Negative angles and multiples of 180 give the corners as they are. Turned corners lie half
    /// a unit further right and down, so that cutting them to pixels rounds them.
    void CalcRotatedVertex();

    /// Four corners, clockwise from the one that was at the top left.
    const QPointF *GetVertex() const { return m_vertex.data(); }

    /// The corners of the overlap, some of them possibly twice, in their order
    /// around it; empty when there is none.
    std::vector<QPointF> Intersection(const QRotatedRectF &other) const;

private:
    double m_x;
    double m_y;
    double m_width;
    double m_height;
    int m_angle = 0;
    double m_radian = 0;
    std::array<QPointF, 4> m_vertex;
};
