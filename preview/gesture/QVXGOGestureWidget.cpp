#include "QVXGOGestureWidget.h"

#include <QDropEvent>
#include <QKeyEvent>
#include <QPainter>

QVXGOGestureWidget::QVXGOGestureWidget(QWidget *parent)
    : QWidget(parent)
{
    setMouseTracking(true);
    setAttribute(Qt::WA_TranslucentBackground);
    setAcceptDrops(true);
}

/// Here Delete is for the boxes, not for a shortcut of the application.
bool QVXGOGestureWidget::event(QEvent *event)
{
    if (event->type() == QEvent::ShortcutOverride &&
        static_cast<QKeyEvent *>(event)->matches(QKeySequence::Delete))
        event->accept();
    return QWidget::event(event);
}

void QVXGOGestureWidget::mousePressEvent(QMouseEvent *event)
{
    setFocus(Qt::OtherFocusReason);
    emit emitGestureMousePressPoint(event->pos(), size());
}

void QVXGOGestureWidget::mouseReleaseEvent(QMouseEvent *)
{
    emit emitGestureMouseRelease(size());
}

void QVXGOGestureWidget::mouseMoveEvent(QMouseEvent *event)
{
    emit emitGestureMouseMovePoint(event, size());
}

void QVXGOGestureWidget::keyPressEvent(QKeyEvent *event)
{
    QWidget::keyPressEvent(event);
    if (event->matches(QKeySequence::Delete))
        emit emitDeleteSeletedGestureData();
    emit emitKeyPressEvent(event);
}

void QVXGOGestureWidget::keyReleaseEvent(QKeyEvent *event)
{
    QWidget::keyReleaseEvent(event);
    emit emitKeyReleaseEvent(event);
}

void QVXGOGestureWidget::focusOutEvent(QFocusEvent *event)
{
    QWidget::focusOutEvent(event);
    emit emitFocusOutEvent(event);
}

void QVXGOGestureWidget::paintEvent(QPaintEvent *)
{
    QPainter painter(this);
    emit emitGesturePaintEvent(&painter, size());
}

void QVXGOGestureWidget::dragEnterEvent(QDragEnterEvent *event)
{
    emit emitDragEnterEvent(event, fraction(event->pos()));
}

void QVXGOGestureWidget::dragMoveEvent(QDragMoveEvent *event)
{
    emit emitDragMoveEvent(event, fraction(event->pos()));
}

void QVXGOGestureWidget::dragLeaveEvent(QDragLeaveEvent *event)
{
    emit emitDragLeaveEvent(event);
}

void QVXGOGestureWidget::dropEvent(QDropEvent *event)
{
    emit emitDropEvent(event, fraction(event->pos()));
}

QPointF QVXGOGestureWidget::fraction(const QPoint &position) const
{
    return {double(position.x()) / width(), double(position.y()) / height()};
}
