#include "QRotatedRectF.h"

#include <QLineF>

#include <algorithm>
#include <cmath>
#include <numeric>

namespace {

using Corners = std::array<QPointF, 4>;

/// Two rectangles cannot overlap in a figure with more corners.
constexpr std::size_t kMostCorners = 8;

/// Points this near are one: far below a pixel, and far above the error of a turn.
constexpr double kSamePlace = 1e-4;

bool contains(const Corners &corners, const QPointF &point)
{
    const auto [left, right] =
        std::minmax({corners[0].x(), corners[1].x(), corners[2].x(), corners[3].x()});
    if (point.x() < left || point.x() > right)
        return false;
    bool inside = false;
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const QPointF &a = corners[i];
        const QPointF &b = corners[(i + 3) % 4];
        if ((point.y() < a.y()) != (point.y() < b.y()) &&
            point.x() < (point.y() - a.y()) * (b.x() - a.x()) / (b.y() - a.y()) + a.x())
            inside = !inside;
    }
    return inside;
}

bool holds(const std::vector<QPointF> &points, const QPointF &point)
{
    return std::any_of(points.begin(), points.end(), [&point](const QPointF &held) {
        return (held - point).manhattanLength() < kSamePlace;
    });
}

QLineF edge(const Corners &corners, std::size_t index)
{
    return {corners[index], corners[(index + 1) % 4]};
}

double crossProduct(const QPointF &a, const QPointF &b)
{
    return b.y() * a.x() - b.x() * a.y();
}

/// Turned edges are never exactly parallel, and where they lie on one line rounding has them cross
/// anywhere. Edges that really cross differ by a degree at least.
bool cross(const QLineF &a, const QLineF &b, QPointF &crossing)
{
    const double sine = crossProduct(a.p2() - a.p1(), b.p2() - b.p1()) / (a.length() * b.length());
    return std::abs(sine) > 1e-3 && a.intersects(b, &crossing) == QLineF::BoundedIntersection;
}

bool touches(const Corners &corners, const QPointF &point)
{
    for (std::size_t i = 0; i < corners.size(); ++i) {
        const QLineF side = edge(corners, i);
        const QPointF direction = (side.p2() - side.p1()) / side.length();
        const double along = QPointF::dotProduct(direction, point - side.p1());
        if (std::abs(crossProduct(direction, point - side.p1())) < kSamePlace &&
            along > -kSamePlace && along < side.length() + kSamePlace)
            return true;
    }
    return false;
}

/// Rounding can hide a corner on an edge of `area` from `contains` and from `cross` alike.
void addCornersOnEdges(const Corners &corners, const Corners &area, std::vector<QPointF> &points)
{
    for (const QPointF &corner : corners) {
        if (points.size() < QRotatedRectF::kMostPoints && touches(area, corner) &&
            !holds(points, corner))
            points.push_back(corner);
    }
}

/// Whether `a` comes after `b` on the way round the origin: first the left half, then the right.
bool comesAfter(const QPointF &a, const QPointF &b)
{
    if ((a.x() >= 0) != (b.x() >= 0))
        return a.x() >= 0;
    if (a.x() == 0 && b.x() == 0)
        return a.y() >= 0 || b.y() >= 0 ? a.y() > b.y() : b.y() > a.y();
    const double turn = crossProduct(a, b);
    if (turn != 0)
        return turn < 0;
    return QPointF::dotProduct(a, a) > QPointF::dotProduct(b, b);
}

// Rounding keeps `comesAfter` from being the strict order that std::sort relies on.
void sortAroundCentroid(std::vector<QPointF> &points)
{
    const QPointF centre =
        std::accumulate(points.begin(), points.end(), QPointF()) / double(points.size());
    for (std::size_t unsorted = points.size(); unsorted > 1; --unsorted) {
        for (std::size_t i = 0; i + 1 < unsorted; ++i) {
            if (comesAfter(points[i] - centre, points[i + 1] - centre))
                std::swap(points[i], points[i + 1]);
        }
    }
}

}  // namespace

QRotatedRectF::QRotatedRectF(const QRectF &rect, int angle)
    : QRotatedRectF(rect.x(), rect.y(), rect.width(), rect.height(), angle)
{
}

QRotatedRectF::QRotatedRectF(double x, double y, double w, double h, int angle)
    : m_x(x)
    , m_y(y)
    , m_width(w)
    , m_height(h)
{
    SetAngle(angle);
}

void QRotatedRectF::SetAngle(int angle)
{
    m_angle = angle == 360 ? 0 : angle;
    // Corners are cut to whole pixels, so the pictures depend on exactly this decimal.
    m_radian = m_angle * 3.141592653 / 180.0;
    CalcRotatedVertex();
}

void QRotatedRectF::CalcRotatedVertex()
{
    m_vertex = {QPointF(m_x, m_y), QPointF(m_x + m_width, m_y),
                QPointF(m_x + m_width, m_y + m_height), QPointF(m_x, m_y + m_height)};
    if (m_angle % 180 <= 0)
        return;
    const QPointF centre(m_x + 0.5 * m_width, m_y + 0.5 * m_height);
    const double cosine = std::cos(m_radian);
    const double sine = std::sin(m_radian);
    for (QPointF &vertex : m_vertex) {
        const QPointF d = vertex - centre;
        vertex = {centre.x() + d.x() * cosine - d.y() * sine + 0.5,
                  centre.y() + d.x() * sine + d.y() * cosine + 0.5};
    }
}

std::vector<QPointF> QRotatedRectF::Intersection(const QRotatedRectF &other) const
{
    std::vector<QPointF> points;
    const auto addCornersInside = [&points](const Corners &corners, const Corners &area) {
        std::copy_if(corners.begin(), corners.end(), std::back_inserter(points),
                     [&area](const QPointF &corner) { return contains(area, corner); });
    };
    addCornersInside(other.m_vertex, m_vertex);
    addCornersInside(m_vertex, other.m_vertex);

    for (std::size_t theirs = 0; theirs < 4; ++theirs) {
        // Rectangles that coincide reach that count with repeats while a corner is still missing.
        const bool onlyNewOnes = points.size() >= kMostCorners;
        for (std::size_t ours = 0; ours < 4 && points.size() < kMostPoints; ++ours) {
            QPointF crossing;
            if (cross(edge(other.m_vertex, theirs), edge(m_vertex, ours), crossing) &&
                !(onlyNewOnes && holds(points, crossing)))
                points.push_back(crossing);
        }
    }
    addCornersOnEdges(other.m_vertex, m_vertex, points);
    addCornersOnEdges(m_vertex, other.m_vertex, points);
    if (points.size() > 1)
        sortAroundCentroid(points);
    return points;
}
