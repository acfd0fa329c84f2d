#pragma once

#include <QPointF>

/// Rotations, angles and distances in the plane, with y pointing down and positive angles turning
/// clockwise. "Degree" in a name stands for radians, "Angle" for degrees.
class QVXGOArithmeticClass
{
public:
    // `point` turned about `center`
    static void RotateFromDegreeF(QPointF *result, QPointF point, QPointF center, double radians);
    static QPointF RotateFromDegreeF(QPointF point, QPointF center, double radians);
    static void RotateFromAngleF(QPointF &result, QPointF point, QPointF center, double degrees);
    /// Rounded; the next one truncates.
    static void RotateFromDegree(QPoint *result, QPoint point, QPoint center, double radians);
    static void RotateFromAngle(QPoint &result, QPoint point, QPoint center, int degrees);

    /// Degrees between -180 and 180 from `p2` to `p1` as seen from `center`, counter-clockwise.
    static double RotateAngleF(QPointF p1, QPointF p2, QPointF center);
    static double RotateAngle(QPoint p1, QPoint p2, QPoint center);
    /// The same in radians, not brought into one turn.
    static void RotateDegree(double *result, QPoint p1, QPoint p2, QPoint center);
    static void RotateDegree(double *result, int x1, int y1, int x2, int y2, int centerX,
                             int centerY);

    static double TwoPtDistance(const QPointF &a, const QPointF &b);
    static double TwoPtDistance(const QPoint &a, const QPoint &b);

    /// Whether the point lies in the quadrilateral of four points. Of an upright rectangle all
    /// sides but the right one belong to it.
    static bool pointIsIntoRect(QPointF point, const QPointF *quad);
    /// Whole points are never tested: always false.
    static bool pointIsIntoRect(QPoint point, const QPoint *quad);
};
