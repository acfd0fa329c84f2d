// Moving a handle of a box.
#include "QVXGOArithmeticClass.h"
#include "QVXGOGestureManager.h"

#include <array>
#include <cmath>
#include <utility>

namespace {

constexpr double kNothingPx = 1e-5;

struct Sides
{
    bool left;
    bool top;
    bool right;
    bool bottom;
};

/// The sides that a handle moves.
Sides movedSides(QVXGOMoveState handle)
{
    return {handle == MoveLeftTop || handle == MoveLeft || handle == MoveLeftBottom,
            handle == MoveLeftTop || handle == MoveTop || handle == MoveRightTop,
            handle == MoveRightTop || handle == MoveRight || handle == MoveRightBottom,
            handle == MoveLeftBottom || handle == MoveBottom || handle == MoveRightBottom};
}

}  // namespace

void QVXGOGestureManager::getMoveDistances(double &dx, double &dy, QPoint p1, QPoint p2,
                                           QPointF centre, int angle)
{
    QPointF to;
    QPointF from;
    QVXGOArithmeticClass::RotateFromAngleF(to, p1, centre, -angle);
    QVXGOArithmeticClass::RotateFromAngleF(from, p2, centre, -angle);
    dx = to.x() - from.x();
    dy = to.y() - from.y();
}

/// The handle follows the mouse, the side or corner opposite to it stays. A corner keeps the
/// proportions of the box. `crossed`: the handle was dragged through the opposite side.
void QVXGOGestureManager::resizeBox(QVXGOGestureSetting &setting, QPoint mouse, QSize size,
                                    bool &crossed) const
{
    const QVXGOGestureSetting before = m_pressData.gestureSetting();
    const QRectF box = m_pressData.getOrignalRectF(size);
    const QPointF centre = m_pressData.getCenterPointF(size);
    const Sides moved = movedSides(m_operateState);
    const bool changesWidth = moved.left || moved.right;
    const bool changesHeight = moved.top || moved.bottom;
    const bool isCorner = changesWidth && changesHeight;

    double dx = 0;
    double dy = 0;
    getMoveDistances(dx, dy, mouse, m_pressPoint, centre, before.m_nAngle);
    double width = box.width() + (moved.right ? dx : moved.left ? -dx : 0);
    double height = box.height() + (moved.bottom ? dy : moved.top ? -dy : 0);
    if (isCorner) {
        // The side that grows more decides.
        const bool byWidth = width * box.height() + 1e-6 > box.width() * height;
        const double factor = byWidth ? width / box.width() : height / box.height();
        width = factor * box.width();
        height = factor * box.height();
    }

    double left = moved.left ? box.right() - width : box.left();
    double right = moved.left ? box.right() : left + width;
    double top = moved.top ? box.bottom() - height : box.top();
    double bottom = moved.top ? box.bottom() : top + height;
    crossed = left > right || top > bottom;
    if (left > right)
        std::swap(left, right);
    if (top > bottom)
        std::swap(top, bottom);

    if (isCorner || !changesWidth)
        setting.m_bHalfTurn = before.m_bHalfTurn != crossed;
    if (!isCorner)
        setting.m_bMirror = before.m_bMirror != crossed;

    const QPointF newCentre =
        centre + QPointF((left + right) / 2, (top + bottom) / 2) - box.center();
    const std::array<QPointF, 4> corners = {QPointF(left, top), QPointF(right, top),
                                            QPointF(right, bottom), QPointF(left, bottom)};
    setGestureRectF(corners.data(), setting, centre, newCentre, size, before.m_nAngle);
}

/// Takes the rectangle from four corners, clockwise from the top left, that are to be seen turned
/// about the old centre.
void QVXGOGestureManager::setGestureRectF(const QPointF *points, QVXGOGestureSetting &setting,
                                          QPointF oldCentre, QPointF newCentre, QSize size,
                                          int angle) const
{
    using Arithmetic = QVXGOArithmeticClass;
    QPointF centre;
    Arithmetic::RotateFromAngleF(centre, newCentre, oldCentre, angle);
    std::array<QPointF, 4> corners;
    for (size_t i = 0; i < corners.size(); ++i) {
        Arithmetic::RotateFromAngleF(corners[i], points[i], oldCentre, angle);
        Arithmetic::RotateFromAngleF(corners[i], corners[i], centre, -angle);
    }
    setting.m_rect.moveTo(corners[0].x() / size.width(), corners[0].y() / size.height());
    setSizeInPixels(setting, Arithmetic::TwoPtDistance(corners[0], corners[1]),
                    Arithmetic::TwoPtDistance(corners[0], corners[3]), size);
}

/// A box never gets smaller than a pixel of the video.
void QVXGOGestureManager::setSizeInPixels(QVXGOGestureSetting &setting, double width, double height,
                                          QSize size) const
{
    const bool isNothing = width <= kNothingPx && height <= kNothingPx;
    setting.m_rect.setSize(
        {isNothing || width <= 0 ? 1.0 / m_resolution.width() : width / size.width(),
         isNothing || height <= 0 ? 1.0 / m_resolution.height() : height / size.height()});
}
