#pragma once

#include <QPainterPath>

/// What the paths of the shapes are made of. Their corners lie on whole pixels, which are held as
/// doubles so that no sum overflows.
namespace shape {

// The air between the text and its shape, on each side.
constexpr double kPadX = 6;
constexpr double kPadY = 4;

// The flanks of the barbed arrows' heads, in radians.
constexpr double kSixtyDegrees = 1.0471975333333334;
constexpr double kThirtyDegrees = 0.5235987666666667;
constexpr double kRightAngle = 1.5707963;

/// Toward zero.
double cut(double value);
double half(double whole);

QRectF padded(const QRectF &text);
QRectF squareAround(const QPointF &centre, double radius);
QPainterPath closedPolygon(const QVector<QPointF> &corners);

enum class Side { Left, Right };

/// An ellipse with a tail of two circles below it.
QPainterPath bubble(const QRectF &text, double allowance, Side tail);
/// A band with a tip at one end and a notch at the other.
QPainterPath tag(const QRectF &text, double allowance, Side tip);
/// An arrow whose head is a right-angled triangle, `headScale` heights of the padded text long.
QPainterPath broadArrow(const QRectF &text, double allowance, double headScale, Side tip);

}  // namespace shape

/// The ellipse that fills `rect`.
QPainterPath getRoundPath(QRectF rect);
