#include "ShapeGeometry.h"

#include "Saturation.h"

#include <algorithm>

QPainterPath getRoundPath(QRectF rect)
{
    QPainterPath path;
    path.addEllipse(rect);
    return path;
}

namespace shape {

double cut(double value)
{
    return truncInt(value);
}

double half(double whole)
{
    return cut(whole / 2);
}

QRectF padded(const QRectF &text)
{
    return {text.x() - kPadX, text.y() - kPadY, text.width() + 2 * kPadX,
            text.height() + 2 * kPadY};
}

QRectF squareAround(const QPointF &centre, double radius)
{
    return {centre.x() - radius, centre.y() - radius, 2 * radius, 2 * radius};
}

QPainterPath closedPolygon(const QVector<QPointF> &corners)
{
    QPainterPath path;
    path.addPolygon(corners);
    path.closeSubpath();
    return path;
}

QPainterPath bubble(const QRectF &text, double allowance, Side tail)
{
    constexpr double kRootOfTwo = 1.414213562373;  // the ellipse then passes through the corners
    const QRectF box = padded(text);
    const double innerWidth = cut(box.width());
    const double innerHeight = cut(box.height());
    const double width = cut(innerWidth * kRootOfTwo);
    const double height = cut(innerHeight * kRootOfTwo);
    const double x = cut(box.x() - (width - innerWidth) * 0.5);
    const double y = cut(box.y() - (height - innerHeight) * 0.5);
    const QRectF body(cut(x - allowance), cut(y - allowance), cut(width + 2 * allowance),
                      cut(height + 2 * allowance));

    const double shorter = std::min(innerWidth, innerHeight);
    const double bigRadius = std::clamp(cut(shorter / 8), 4.0, 20.0);
    const double smallRadius = std::clamp(cut(shorter / 16), 2.0, 12.0);
    QPointF big(cut(box.x()), cut(bigRadius / 4) + y + height);
    QPointF small(half(big.x() - x) + x, half(smallRadius) + bigRadius + big.y());
    if (tail == Side::Right) {
        const double middle = body.x() + half(body.width());
        big.setX(2 * middle - big.x());
        small.setX(2 * middle - small.x());
    }
    QPainterPath path = getRoundPath(body);
    path.addEllipse(squareAround(big, bigRadius + allowance));
    path.addEllipse(squareAround(small, smallRadius + allowance));
    return path;
}

QPainterPath tag(const QRectF &text, double allowance, Side tip)
{
    constexpr double kSlope = 0.57735;  // of 30 degrees
    const QRectF box = padded(text);
    const double left = cut(box.x() - allowance);
    const double right = cut(2 * allowance + text.width() + 2 * kPadX) + left;
    const double top = cut(box.y() - allowance);
    const double height = cut(box.height() + 2 * allowance);
    const double middle = top + half(height);
    const double bottom = top + height;
    const double depth = cut(half(height) * kSlope);
    const double inset = allowance * kSlope;
    if (tip == Side::Right) {
        const double neck = cut(right - inset);
        return closedPolygon({{left - depth, top},
                              {neck, top},
                              {cut(right + depth - inset), middle},
                              {neck, bottom},
                              {left - depth, bottom},
                              {left, middle}});
    }
    const double neck = cut(left + inset);
    return closedPolygon({{neck, top},
                          {right + depth, top},
                          {right, middle},
                          {right + depth, bottom},
                          {neck, bottom},
                          {cut(inset + left - depth), middle}});
}

QPainterPath broadArrow(const QRectF &text, double allowance, double headScale, Side tip)
{
    // A mitred corner of 45 degrees reaches out by the allowance over the tangent of its half.
    constexpr double kTangentOfHalf = 0.4142135545250516;
    constexpr double kTipReach = 2.414;
    const QRectF box = padded(text);
    const double left = cut(box.x() - allowance);
    const double top = cut(box.y() - allowance);
    const double middle = cut(box.height() * 0.5 + box.y());
    const double bottom = 2 * middle - top;
    const double head = cut(box.height() * headScale);
    const double barb = cut(allowance / -kTangentOfHalf + (middle - head));
    const double length = cut(kTipReach * allowance + head);

    const bool pointsRight = tip == Side::Right;
    const double tail = pointsRight ? left : cut(2 * allowance + text.width() + 2 * kPadX) + left;
    const double neck =
        cut(pointsRight ? box.x() + text.width() + 2 * kPadX - allowance : box.x() + allowance);
    const double point = pointsRight ? neck + length : neck - length;
    return closedPolygon({{tail, top},
                          {neck, top},
                          {neck, barb},
                          {point, middle},
                          {neck, 2 * middle - barb},
                          {neck, bottom},
                          {tail, bottom}});
}

}  // namespace shape
