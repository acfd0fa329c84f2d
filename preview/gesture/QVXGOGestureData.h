#pragma once

#include "QVXGOGesturePaintData.h"
#include "QVXGOGestureSetting.h"

#include <QPainterPath>
#include <QSize>

/// A box as it shows on the screen, and everything that follows from it: its handles, what lies
/// under the mouse, what may snap. A plain value. Most answers need the size of the shown picture
/// in pixels; their points are in pixels, y pointing down, unless they are called fractions.
class QVXGOGestureData
{
public:
    /// Where the rotate handle lies.
    enum RotatePtType : qint32 {
        RotatePtCenter = 0,  // right of the centre handle
        RotatePtLeft = 1,
        RotatePtTop = 2,
        RotatePtRight = 3,
        RotatePtBottom = 4,
    };

    QVXGOGestureData() = default;
    QVXGOGestureData(const QVXGOGestureSetting &setting, const QSize &resolution);

    void reset() { *this = QVXGOGestureData(); }
    bool isNull() const { return m_setting.m_id == 0; }

    QVXGOGestureSetting gestureSetting() const { return m_setting; }
    void setGestureSetting(const QVXGOGestureSetting &setting) { m_setting = setting; }
    QSize getResolution() const { return m_resolution; }
    void setResolution(const QSize &resolution) { m_resolution = resolution; }
    /// The handle that is highlighted.
    QVXGOMoveState getMoveState() const { return m_moveState; }
    void setMoveState(const QVXGOMoveState &state) { m_moveState = state; }
    RotatePtType getRotatePtType() const { return m_rotatePtType; }
    void setRotatePtType(const RotatePtType &type) { m_rotatePtType = type; }

    /// Clockwise from the top left corner, corners and middles of the sides in turn; then the
    /// centre. Turned; in pixels or as fractions.
    static QList<QPointF> getPointListForAngle(const QVXGOGestureSetting *setting, QSize size,
                                               bool inPixels);
    /// The points of a dragged handle that may snap, turned, as fractions.
    static QList<QPointF> getNearPointList(const QVXGOGestureSetting *setting, QSize size,
                                           QVXGOMoveState state);
    static QList<double> getNearPointAxis(const QList<QPointF> &points, bool xAxis);

    /// The zone under the mouse. With `centreMoveOnly` the box is taken at its centre handle alone.
    QVXGOMoveState getMoveStateFromMouseMovePoint(QPoint point, QSize size,
                                                  bool centreMoveOnly) const;
    QVXGOGesturePaintData getGesturePaintData(QSize size) const;
    /// Turns the box as the mouse went round its centre.
    void RotateGestureSettingAngle(QPoint first, QPoint second, QSize size);

    QPointF getCenterPointF() const;            // fractions
    QPointF getCenterPointF(QSize size) const;  // truncated to whole pixels
    QPoint getCenterPoint(QSize size) const;
    // Not turned
    QRectF getOrignalRectF() const { return m_setting.m_rect; }  // fractions
    QRectF getOrignalRectF(QSize size) const;
    QRect getOrignalRect(QSize size) const;
    /// The turned box with some room around it.
    QPainterPath getResponseArea(QSize size) const;

private:
    struct RotateHandle
    {
        QPointF base;
        QPointF direction;
    };

    int halfMargin() const { return m_handleMargin / 2; }
    RotateHandle rotateHandle(const QRectF &box) const;
    QPointF rotatePoint(const QRectF &box) const;

    QVXGOGestureSetting m_setting;
    QSize m_resolution = {0, 0};  // for the owner
    QVXGOMoveState m_moveState = MoveNone;
    qint32 m_handleMargin = 10;  // side of a handle
    RotatePtType m_rotatePtType = RotatePtCenter;
};
