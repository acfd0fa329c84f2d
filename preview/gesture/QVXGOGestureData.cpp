#include "QVXGOGestureData.h"

#include "QVXGOArithmeticClass.h"

#include <cmath>

namespace {

int rounded(double value)
{
    return int(value + 0.5);
}

QRectF boxInPixels(const QRectF &rect, QSize size)
{
    return {rect.x() * size.width(), rect.y() * size.height(), rect.width() * size.width(),
            rect.height() * size.height()};
}

QPointF turned(const QPointF &point, const QRectF &box, double angle)
{
    QPointF result;
    QVXGOArithmeticClass::RotateFromAngleF(result, point, box.center(), angle);
    return result;
}

/// The point of a box where the handle lies.
QPointF handlePoint(const QRectF &box, QVXGOMoveState state)
{
    switch (state) {
    case MoveLeftTop:
        return box.topLeft();
    case MoveLeftBottom:
        return box.bottomLeft();
    case MoveLeft:
        return {box.left(), box.center().y()};
    case MoveRightTop:
        return box.topRight();
    case MoveRightBottom:
        return box.bottomRight();
    case MoveRight:
        return {box.right(), box.center().y()};
    case MoveTop:
        return {box.center().x(), box.top()};
    case MoveBottom:
        return {box.center().x(), box.bottom()};
    default:
        return box.center();
    }
}

bool isSideHandle(QVXGOMoveState state)
{
    return state == MoveLeft || state == MoveRight || state == MoveTop || state == MoveBottom;
}

bool isInRect(const QPointF &point, const QRectF &rect)
{
    const QPointF corners[] = {rect.topLeft(), rect.topRight(), rect.bottomRight(),
                               rect.bottomLeft()};
    return QVXGOArithmeticClass::pointIsIntoRect(point, corners);
}

/// The handles around the frame, clockwise.
constexpr QVXGOMoveState kFrame[] = {MoveLeftTop,     MoveTop,    MoveRightTop,   MoveRight,
                                     MoveRightBottom, MoveBottom, MoveLeftBottom, MoveLeft};

/// From a handle of the frame to the next one.
QPointF directionFrom(QVXGOMoveState state)
{
    switch (state) {
    case MoveLeftTop:
    case MoveTop:
        return {1, 0};
    case MoveRightTop:
    case MoveRight:
        return {0, 1};
    case MoveRightBottom:
    case MoveBottom:
        return {-1, 0};
    default:
        return {0, -1};
    }
}

}  // namespace

QVXGOGestureData::QVXGOGestureData(const QVXGOGestureSetting &setting, const QSize &resolution)
    : m_setting(setting)
    , m_resolution(resolution)
{
}

QList<QPointF> QVXGOGestureData::getPointListForAngle(const QVXGOGestureSetting *setting,
                                                      QSize size, bool inPixels)
{
    QList<QPointF> points;
    if (!setting)
        return points;
    const QRectF box = boxInPixels(setting->m_rect, size);
    for (const QVXGOMoveState state : kFrame)
        points << turned(handlePoint(box, state), box, setting->m_nAngle);
    points << box.center();
    if (!inPixels) {
        for (QPointF &point : points)
            point = {point.x() / size.width(), point.y() / size.height()};
    }
    return points;
}

QList<QPointF> QVXGOGestureData::getNearPointList(const QVXGOGestureSetting *setting, QSize size,
                                                  QVXGOMoveState state)
{
    QList<QPointF> points;
    if (!setting || state < MoveLeftTop || state > MoveBody)
        return points;
    const QRectF box = boxInPixels(setting->m_rect, size);
    if (state == MoveBody)
        points << box.topLeft() << box.topRight() << box.bottomLeft() << box.bottomRight();
    points << handlePoint(box, state);
    for (QPointF &point : points) {
        const QPointF place = turned(point, box, setting->m_nAngle);
        point = {place.x() / size.width(), place.y() / size.height()};
    }
    return points;
}

QList<double> QVXGOGestureData::getNearPointAxis(const QList<QPointF> &points, bool xAxis)
{
    QList<double> values;
    for (const QPointF &point : points)
        values << (xAxis ? point.x() : point.y());
    return values;
}

/// The rotate handle stands off from the box, or from its centre, in one direction.
QVXGOGestureData::RotateHandle QVXGOGestureData::rotateHandle(const QRectF &box) const
{
    switch (m_rotatePtType) {
    case RotatePtLeft:
        return {handlePoint(box, MoveLeft), {-1, 0}};
    case RotatePtTop:
        return {handlePoint(box, MoveTop), {0, -1}};
    case RotatePtRight:
        return {handlePoint(box, MoveRight), {1, 0}};
    case RotatePtBottom:
        return {handlePoint(box, MoveBottom), {0, 1}};
    default:
        return {box.center(), {1, 0}};
    }
}

QPointF QVXGOGestureData::rotatePoint(const QRectF &box) const
{
    const RotateHandle handle = rotateHandle(box);
    return handle.base + handle.direction * (m_handleMargin + halfMargin());
}

QVXGOMoveState QVXGOGestureData::getMoveStateFromMouseMovePoint(QPoint point, QSize size,
                                                                bool centreMoveOnly) const
{
    const QRectF box = getOrignalRect(size);
    const QPointF mouse = turned(point, box, -m_setting.m_nAngle);
    const auto hits = [&](const QPointF &handle) {
        return isInRect(mouse, {handle - QPointF(halfMargin(), halfMargin()),
                                QSizeF(m_handleMargin, m_handleMargin)});
    };
    // On a small box the handles overlap; the first one has it.
    for (const QVXGOMoveState state : {MoveTop, MoveLeft, MoveRight, MoveBottom, MoveLeftBottom,
                                       MoveRightTop, MoveRightBottom, MoveLeftTop}) {
        if (!(m_setting.m_bCornerOnly && isSideHandle(state)) && hits(handlePoint(box, state)))
            return state;
    }
    if (m_setting.m_bRotateEnable && hits(rotatePoint(box)))
        return MoveRotate;
    return (centreMoveOnly ? hits(box.center()) : isInRect(mouse, box)) ? MoveBody : MoveNone;
}

QVXGOGesturePaintData QVXGOGestureData::getGesturePaintData(QSize size) const
{
    const QRectF box = getOrignalRectF(size);
    const auto onScreen = [&](const QPointF &point) {
        return turned(point, box, m_setting.m_nAngle);
    };
    QVXGOGesturePaintData data;
    for (const QVXGOMoveState state : kFrame) {
        if (!(m_setting.m_bCornerOnly && isSideHandle(state)))
            data.points.append({handlePoint(box, state), state, false});
    }

    const int frameHandles = data.points.size();
    for (int i = 0; i < frameHandles; ++i) {
        const QPointF from = data.points[i].point;
        const QPointF to = data.points[(i + 1) % frameHandles].point;
        const QPointF gap = directionFrom(data.points[i].state) * halfMargin();
        QVector<QPointF> line;
        if (QPointF::dotProduct(to - from - 2 * gap, gap) > 0)
            line << onScreen(from + gap) << onScreen(to - gap);
        data.lines << line;
    }

    data.points.append({box.center(), MoveBody, false});
    if (m_setting.m_bRotateEnable) {
        const RotateHandle handle = rotateHandle(box);
        const bool startsAtHandle = m_rotatePtType == RotatePtCenter || !m_setting.m_bCornerOnly;
        const QPointF from = handle.base + handle.direction * (startsAtHandle ? halfMargin() : 0);
        data.points.append({rotatePoint(box), MoveRotate, false});
        data.lines << QVector<QPointF>{
            onScreen(from), onScreen(rotatePoint(box) - handle.direction * halfMargin())};
    }
    for (QVXGOPaintPoint &handle : data.points) {
        handle.point = onScreen(handle.point);
        handle.bHighlight = handle.state == m_moveState;
    }
    return data;
}

void QVXGOGestureData::RotateGestureSettingAngle(QPoint first, QPoint second, QSize size)
{
    const auto fraction = [size](QPoint point) {
        return QPointF(double(point.x()) / size.width(), double(point.y()) / size.height());
    };
    m_setting.m_nAngle += int(
        QVXGOArithmeticClass::RotateAngleF(fraction(first), fraction(second), getCenterPointF()));
}

QPointF QVXGOGestureData::getCenterPointF() const
{
    return m_setting.m_rect.center();
}

QPointF QVXGOGestureData::getCenterPointF(QSize size) const
{
    const QPointF center = getOrignalRectF(size).center();
    return {std::trunc(center.x()), std::trunc(center.y())};
}

QPoint QVXGOGestureData::getCenterPoint(QSize size) const
{
    const QRect box = getOrignalRect(size);
    return {box.x() + box.width() / 2, box.y() + box.height() / 2};
}

QRectF QVXGOGestureData::getOrignalRectF(QSize size) const
{
    return boxInPixels(m_setting.m_rect, size);
}

QRect QVXGOGestureData::getOrignalRect(QSize size) const
{
    const QRectF box = getOrignalRectF(size);
    return {rounded(box.x()), rounded(box.y()), rounded(box.width()), rounded(box.height())};
}

QPainterPath QVXGOGestureData::getResponseArea(QSize size) const
{
    const int room = m_handleMargin + 2;
    const QRectF area = getOrignalRectF(size).adjusted(-room, -room, room, room);
    QPainterPath path(turned(area.topLeft(), area, m_setting.m_nAngle));
    for (const QPointF &corner : {area.topRight(), area.bottomRight(), area.bottomLeft()})
        path.lineTo(turned(corner, area, m_setting.m_nAngle));
    path.closeSubpath();
    return path;
}
