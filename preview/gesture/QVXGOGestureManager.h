#pragma once

#include "QVXGOGestureData.h"

#include <QColor>
#include <QLineF>
#include <QObject>

class QCursor;
class QFocusEvent;
class QKeyEvent;
class QMouseEvent;
class QPainter;

/// Lets the user select, move, resize and turn boxes on the picture. It works on values only: the
/// boxes come from the owner, who also applies every edit.
///
/// The slots are called through the signals of the widget over the picture, on which they set the
/// cursor and ask for repaints; their `size` is that of the widget in pixels. The signals are
/// answered at once, and the answer may replace any list of boxes. GUI thread only.
class QVXGOGestureManager : public QObject
{
    Q_OBJECT

public:
    explicit QVXGOGestureManager(QObject *parent = nullptr);

    /// Boxes that show now and can be pressed.
    void setGestureDatas(const QList<QVXGOGestureData> &list);
    /// The selected boxes. They are painted, and a press reaches them first.
    void setPaintDatas(const QList<QVXGOGestureData> &list);
    /// Boxes to snap to.
    void setAllGestureDatas(const QList<QVXGOGestureData> &list);
    /// A selected box was changed elsewhere.
    void setGestureSettingToPaints(const QVXGOGestureSetting &setting);

    void setLineColor(const QColor &color);
    void setPointColor(const QColor &point, const QColor &border);
    void setNearLineColor(const QColor &line, const QColor &centreLine);
    void setRotatePtType(QVXGOGestureData::RotatePtType type);

    void setMagnetEable(bool on) { m_bMagnetEnable = on; }
    bool getMagnetEable() const { return m_bMagnetEnable; }
    void setMagnetOtherGestureDatas(bool on) { m_bMagnetOtherGestureDatas = on; }

    /// Size of the video in pixels: the step of an arrow key and the smallest box.
    void setResolution(const QSize &size);
    /// Nothing is painted, while mouse and keys go on working.
    void setBProhibitOperation(bool prohibit);

    // Calculations of the steps
    /// How far the pointer went from `p2` to `p1` along the sides of a turned box.
    static void getMoveDistances(double &dx, double &dy, QPoint p1, QPoint p2, QPointF centre,
                                 int angle);
    /// From the nearest target to the own position; 0 without any.
    static double findGestureNearOffest(const QList<double> &nearPos, const QList<double> &ownPos);
    /// Pixels where an own position lies on a target.
    static QList<int> findGestureNearPosList(const QList<double> &nearPos,
                                             const QList<double> &ownPos, int length);
    /// Of the upright and level lines through the near points, the one that crosses `line` nearest
    /// to its begin. False when that is too far away.
    static bool findIntersectClosestNearPoint(const QList<QPointF> &nearPoints, QLineF line,
                                              QPointF &nearPoint, QLineF &guide);
    /// The point of `first` that is nearest on one axis to a point of `second`.
    static bool findClosestNearPoint(const QList<QPointF> &first, const QList<QPointF> &second,
                                     QPointF &closest);

public slots:
    void GesturePaintEvent(QPainter *painter, QSize size);
    void GestureMouseMovePoint(QMouseEvent *event, QSize size);
    void GestureMousePressPoint(QPoint pressPoint, QSize size);
    void GestureMouseRelease(QSize size);
    void GestureKeyPressEvent(QKeyEvent *event);
    void GestureKeyReleaseEvent(QKeyEvent *event);
    void GestureFocusOutEvent(QFocusEvent *event);
    /// As at the release of the mouse, whose further moves change nothing.
    void endGesture();

signals:
    void emitUpdatePaint();
    /// Asks for `setGestureDatas`.
    void emitMousePressGetGestureDatas();
    /// The pressed box, or one with id 0.
    void emitCurrentGestureDataChange(QVXGOGestureSetting setting);
    /// A box was changed. With id 0 there was none.
    void emitUpdateGestureData(QVXGOGestureSetting setting);
    /// Asks for `setAllGestureDatas`.
    void emitPressSaveAllGestureDatas();
    void emitGestureOperateStart();
    /// What was changed since the start is one edit. Does not follow when nothing was.
    void emitGestureOperateEnd();
    /// The mouse holds nothing any more, whether it changed something or not.
    void emitGestureReleased();

private:
    struct Hit
    {
        QVXGOGestureData data;
        QVXGOMoveState state = MoveNone;
    };

    static Hit hitOf(const QList<QVXGOGestureData> &boxes, QPoint point, QSize size);
    Hit pressedBox(QPoint point, QSize size) const;
    void hover(QPoint point, QSize size);
    bool isDragBegun(const QVXGOGestureSetting &setting, const QMouseEvent *event, QSize size);
    void highlight(quint64 id, QVXGOMoveState state);
    void nudge(QPoint step);
    void applyToSelected(const QVXGOGestureSetting &setting);
    void publish(const QVXGOGestureSetting &setting);
    void repaintSender() const;
    void setSenderCursor(const QCursor &cursor) const;
    static QCursor getCursorFromMouseMoveState(QVXGOMoveState state, int angle);

    // Moving a handle
    void resizeBox(QVXGOGestureSetting &setting, QPoint mouse, QSize size, bool &crossed) const;
    void setGestureRectF(const QPointF *points, QVXGOGestureSetting &setting, QPointF oldCentre,
                         QPointF newCentre, QSize size, int angle) const;
    void setSizeInPixels(QVXGOGestureSetting &setting, double width, double height,
                         QSize size) const;

    // Snapping
    void saveAllNearPos(QSize size);
    bool isSnapping(const QMouseEvent *event);
    void gestureNearOperate(QVXGOGestureSetting *setting, QMouseEvent *event, QSize size,
                            QVXGOMoveState state, bool crossed);
    void gestureNearPointOperate(QVXGOGestureSetting *setting, QMouseEvent *event, QSize size,
                                 QVXGOMoveState state, bool crossed);
    void refreshSettingRectF(const QPointF *points, QVXGOGestureSetting &setting, QSize size) const;

    void drawNearLine(QPainter *painter, QSize size);

    QColor m_lineColor = QColor(255, 255, 255);
    QColor m_pointColor = QColor(255, 203, 45);
    QColor m_pointBorderColor = QColor(0, 0, 0);
    QColor m_nearLineColor = QColor(255, 255, 0);
    QColor m_nearCenterLineColor = QColor(255, 0, 0);

    QList<QVXGOGestureData> m_gestureDatas;     // under the play head
    QList<QVXGOGestureData> m_paintDatas;       // selected
    QList<QVXGOGestureData> m_allGestureDatas;  // to snap to
    QVXGOGestureData m_currentData;             // last pressed, also after the release
    QVXGOGestureData m_pressData;               // as it was then: every step starts from it
    QVXGOMoveState m_operateState = MoveNone;   // of the press in progress
    QSize m_resolution = {800, 600};
    bool m_bProhibitOperation = false;
    QPoint m_pressPoint;
    bool m_bPressed = false;
    bool m_bOperated = false;  // the mouse was dragged since the press

    bool m_bMagnetPaused = false;  // by the Control key
    QList<double> m_nearPosX;      // targets of this press, as fractions
    QList<double> m_nearPosY;
    QList<QPointF> m_nearPoints;  // in pixels
    bool m_bMagnetEnable = false;
    bool m_bMagnetOtherGestureDatas = true;
    QVXGOGestureData::RotatePtType m_rotatePtType = QVXGOGestureData::RotatePtCenter;
};
