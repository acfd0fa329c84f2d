// Pulling a moved box to the lines of the picture and to other boxes.
#include "QVXGOArithmeticClass.h"
#include "QVXGOGestureManager.h"

#include <QMouseEvent>

#include <array>
#include <cmath>
#include <iterator>
#include <limits>

namespace {

constexpr double kReachPx = 10;

/// Clockwise, so that the opposite handle lies four further on. These are also the places of the
/// points in `getPointListForAngle`.
constexpr QVXGOMoveState kClockwise[] = {MoveLeftTop,     MoveTop,    MoveRightTop,   MoveRight,
                                         MoveRightBottom, MoveBottom, MoveLeftBottom, MoveLeft};

int placeOf(QVXGOMoveState handle)
{
    return int(std::find(std::begin(kClockwise), std::end(kClockwise), handle) -
               std::begin(kClockwise));
}

/// After it was dragged through the opposite side, a handle does the work of the opposite one.
QVXGOMoveState effectiveHandle(QVXGOMoveState handle, bool crossed)
{
    return crossed && handle >= MoveLeftTop && handle <= MoveBottom
               ? kClockwise[(placeOf(handle) + 4) % 8]
               : handle;
}

bool isCorner(QVXGOMoveState handle)
{
    return handle == MoveLeftTop || handle == MoveLeftBottom || handle == MoveRightTop ||
           handle == MoveRightBottom;
}

bool cross(const QLineF &a, const QLineF &b, QPointF &point)
{
    return a.intersects(b, &point) != QLineF::NoIntersection;
}

/// Moves the dragged corner by an offset on one axis, the other side follows in proportion, the
/// opposite corner stays.
void snapCorner(QRectF &rect, QVXGOMoveState corner, QPointF offset)
{
    const bool isLeft = corner == MoveLeftTop || corner == MoveLeftBottom;
    const bool isTop = corner == MoveLeftTop || corner == MoveRightTop;
    double width = rect.width() + (isLeft ? offset.x() : -offset.x());
    double height = rect.height() + (isTop ? offset.y() : -offset.y());
    if (offset.x() != 0)
        height = rect.height() * width / rect.width();
    else
        width = rect.width() * height / rect.height();
    rect = {isLeft ? rect.right() - width : rect.left(),
            isTop ? rect.bottom() - height : rect.top(), width, height};
}

}  // namespace

void QVXGOGestureManager::saveAllNearPos(QSize size)
{
    if (!m_bMagnetEnable)
        return;
    if (m_bMagnetOtherGestureDatas)
        emit emitPressSaveAllGestureDatas();
    m_nearPosX.clear();
    m_nearPosY.clear();
    m_nearPoints.clear();
    const auto add = [this, size](const QPointF &point) {
        m_nearPosX << point.x();
        m_nearPosY << point.y();
        m_nearPoints << QPointF(point.x() * size.width(), point.y() * size.height());
    };
    if (m_bMagnetOtherGestureDatas) {
        for (const QVXGOGestureData &data : qAsConst(m_allGestureDatas)) {
            const QVXGOGestureSetting setting = data.gestureSetting();
            if (setting.m_id == m_currentData.gestureSetting().m_id)
                continue;
            for (const QPointF &point :
                 QVXGOGestureData::getNearPointList(&setting, m_resolution, MoveBody))
                add(point);
        }
    }
    for (const double place : {0.0, 0.5, 1.0})
        add({place, place});
}

/// Once the Control key was seen, snapping stays off until it is released.
bool QVXGOGestureManager::isSnapping(const QMouseEvent *event)
{
    if (m_currentData.isNull())
        return false;
    if (event->modifiers() == Qt::ControlModifier)
        m_bMagnetPaused = true;
    return m_bMagnetEnable && !m_bMagnetPaused;
}

double QVXGOGestureManager::findGestureNearOffest(const QList<double> &nearPos,
                                                  const QList<double> &ownPos)
{
    // In whole steps, so that equal distances are equal.
    constexpr double kSteps = 1e7;
    qint64 nearest = std::numeric_limits<qint64>::max();
    for (const double target : nearPos) {
        for (const double own : ownPos) {
            const qint64 offset = qint64(own * kSteps) - qint64(target * kSteps);
            if (std::abs(offset) < std::abs(nearest))
                nearest = offset;
        }
    }
    return nearPos.isEmpty() || ownPos.isEmpty() ? 0 : double(nearest) / kSteps;
}

void QVXGOGestureManager::gestureNearOperate(QVXGOGestureSetting *setting, QMouseEvent *event,
                                             QSize size, QVXGOMoveState state, bool crossed)
{
    if (!isSnapping(event))
        return;
    const QVXGOMoveState handle = effectiveHandle(state, crossed);
    const QList<QPointF> own = QVXGOGestureData::getNearPointList(setting, size, handle);
    const double x =
        findGestureNearOffest(m_nearPosX, QVXGOGestureData::getNearPointAxis(own, true));
    const double y =
        findGestureNearOffest(m_nearPosY, QVXGOGestureData::getNearPointAxis(own, false));
    const bool isXNear = x != 0 && std::abs(size.width() * x) < kReachPx;
    const bool isYNear = y != 0 && std::abs(size.height() * y) < kReachPx;
    QRectF &rect = setting->m_rect;
    if (isCorner(handle)) {
        // On the nearer axis only, or the box would lose its proportions.
        const bool byX = std::abs(x) < std::abs(y);
        if (byX ? isXNear : isYNear)
            snapCorner(rect, handle, byX ? QPointF(x, 0) : QPointF(0, y));
        return;
    }
    if (handle == MoveBody)
        rect.translate(isXNear ? -x : 0, isYNear ? -y : 0);
    if (handle == MoveLeft && isXNear)
        rect.setLeft(rect.left() - x);
    if (handle == MoveRight && isXNear)
        rect.setRight(rect.right() - x);
    if (handle == MoveTop && isYNear)
        rect.setTop(rect.top() - y);
    if (handle == MoveBottom && isYNear)
        rect.setBottom(rect.bottom() - y);
}

/// A handle of a turned box moves along the line to the opposite one, to where that meets a line
/// through a target.
void QVXGOGestureManager::gestureNearPointOperate(QVXGOGestureSetting *setting, QMouseEvent *event,
                                                  QSize size, QVXGOMoveState state, bool crossed)
{
    if (state == MoveBody || setting->m_nAngle % 360 == 0) {
        gestureNearOperate(setting, event, size, state, crossed);
        return;
    }
    if (!isSnapping(event))
        return;
    QList<QPointF> points = QVXGOGestureData::getPointListForAngle(setting, size, true);
    const int place = placeOf(effectiveHandle(state, crossed));
    const auto pointAt = [&points, place](int further) -> QPointF & {
        return points[(place + further) % 8];
    };
    const QPointF handle = pointAt(0);
    const QPointF anchor = pointAt(4);
    QPointF target;
    QLineF guide;
    QPointF snapped;
    if (!findIntersectClosestNearPoint(m_nearPoints, {handle, anchor}, target, guide) ||
        !cross({handle, anchor}, guide, snapped))
        return;

    const QPointF way = snapped - handle;
    if (isCorner(kClockwise[place])) {
        std::array<QPointF, 2> neighbours;
        for (int i = 0; i < 2; ++i) {
            const QPointF neighbour = pointAt(i == 0 ? 2 : 6);
            if (!cross({snapped, neighbour + way}, {neighbour, anchor}, neighbours[size_t(i)]))
                return;
        }
        pointAt(0) = snapped;
        pointAt(2) = neighbours[0];
        pointAt(6) = neighbours[1];
    } else {
        pointAt(1) += way;
        pointAt(7) += way;
    }
    const std::array<QPointF, 4> corners = {points[0], points[2], points[4], points[6]};
    refreshSettingRectF(corners.data(), *setting, size);
}

bool QVXGOGestureManager::findIntersectClosestNearPoint(const QList<QPointF> &nearPoints,
                                                        QLineF line, QPointF &nearPoint,
                                                        QLineF &guide)
{
    double nearest = std::numeric_limits<double>::max();
    for (const QPointF &point : nearPoints) {
        for (const QPointF &direction : {QPointF(10, 0), QPointF(0, 10)}) {
            const QLineF candidate(point, point + direction);
            QPointF crossing;
            if (!cross(line, candidate, crossing))
                continue;
            const double distance = QVXGOArithmeticClass::TwoPtDistance(crossing, line.p1());
            if (distance >= nearest)
                continue;
            nearest = distance;
            nearPoint = point;
            guide = candidate;
        }
    }
    return nearest <= kReachPx;
}

/// Takes the rectangle of a turned box from its corners, clockwise from the top left one.
void QVXGOGestureManager::refreshSettingRectF(const QPointF *points, QVXGOGestureSetting &setting,
                                              QSize size) const
{
    using Arithmetic = QVXGOArithmeticClass;
    const QPointF centre = (points[0] + points[2]) / 2;
    QPointF corner;
    Arithmetic::RotateFromAngleF(corner, points[0], centre, -setting.m_nAngle);
    setting.m_rect.moveTo(corner.x() / size.width(), corner.y() / size.height());
    setSizeInPixels(setting, Arithmetic::TwoPtDistance(points[0], points[1]),
                    Arithmetic::TwoPtDistance(points[0], points[3]), size);
}

QList<int> QVXGOGestureManager::findGestureNearPosList(const QList<double> &nearPos,
                                                       const QList<double> &ownPos, int length)
{
    const auto pixel = [length](double place) {
        return int((place + 1e-6) * length);
    };
    QList<int> pixels;
    for (const double target : nearPos) {
        const int line = pixel(target);
        const bool isMet = std::any_of(ownPos.begin(), ownPos.end(),
                                       [&](double own) { return pixel(own) == line; });
        if (isMet && line >= 0 && line <= length)
            pixels << line;
    }
    return pixels;
}

bool QVXGOGestureManager::findClosestNearPoint(const QList<QPointF> &first,
                                               const QList<QPointF> &second, QPointF &closest)
{
    double nearest = std::numeric_limits<double>::max();
    for (const QPointF &other : second) {
        for (const QPointF &point : first) {
            const double distance =
                std::min(std::abs(other.x() - point.x()), std::abs(other.y() - point.y()));
            if (distance < nearest) {
                nearest = distance;
                closest = point;
            }
        }
    }
    return !first.isEmpty() && !second.isEmpty();
}
