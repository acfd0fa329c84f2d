#include "QTLPlayControl.h"

#include "QBaseImageDraw.h"
#include "QTimeTickView.h"
#include "QTimelinePrivate.h"
#include "QTrackView.h"
#include "QVXBaseButton.h"
#include "QVXTimeLineWgt.h"

#include <QBitmap>
#include <QMouseEvent>
#include <QPainter>
#include <QScrollBar>

#include <algorithm>
#include <cstdlib>

namespace {

constexpr int kEdgeZonePx = 20;    // at the right edge; at the left one it lies outside
constexpr int kEdgeScroll = 4;     // pixels scrolled for each that the mouse moves there
constexpr int kDragDelayMs = 100;  // a shorter press of the ruler is a click

/// A pentagon that points down, alike in all four states.
QImage defaultHandle()
{
    constexpr int kCell = 22;
    QImage image(4 * kCell, 32, QImage::Format_ARGB32);
    image.fill(Qt::transparent);
    QPainter painter(&image);
    painter.setRenderHint(QPainter::Antialiasing);
    const QColor color(238, 238, 238);
    painter.setPen(QPen(color, 2, Qt::SolidLine, Qt::SquareCap, Qt::BevelJoin));
    painter.setBrush(color);
    const QPolygon shape({{0, 0}, {22, 0}, {22, 10}, {11, 32}, {0, 10}});
    for (int i = 0; i < 4; ++i)
        painter.drawPolygon(shape.translated(i * kCell, 0));
    return image;
}

}  // namespace

QTLPlayControl::QTLPlayControl(QWidget *parent)
    : QWidget(parent)
{
    setMouseTracking(true);
    makeHandle(defaultHandle(), true);
}

QTLPlayControl::~QTLPlayControl() = default;

void QTLPlayControl::makeHandle(const QImage &strip, bool mask)
{
    delete m_handle;
    m_handle = new QVXBaseButton(this);
    if (m_handle->setButtonImage(strip, false)) {
        const QImage cell = QBaseImageDraw::cellImage(strip, 0).scaled(m_handle->size());
        if (mask)
            m_handle->setMask(QBitmap::fromImage(cell.createAlphaMask()));
    } else {
        m_handle->resize(10, 20);
    }
    m_handle->setFocusPolicy(Qt::NoFocus);  // the keys stay with the timeline
    m_handle->setEnterIsChangeMouse(false);
    m_handle->setCursor(Qt::PointingHandCursor);
    m_handle->setVisible(m_playEnabled);
    connect(m_handle, &QVXBaseButton::mouseMove, this, &QTLPlayControl::btnMouseMove);
    connect(m_handle, &QVXBaseButton::mouseDown, this, &QTLPlayControl::btnMouseDown);
    connect(m_handle, &QVXBaseButton::mouseRelease, this, &QTLPlayControl::btnMouseRelease);
}

bool QTLPlayControl::setPlayBtnImage(const QString &file, bool mask)
{
    makeHandle(QImage(file), mask);
    calcBtnPostion();
    return true;
}

void QTLPlayControl::setPlaySliderEnable(bool enable)
{
    m_playEnabled = enable;
    m_handle->setVisible(enable);
    emit emitUpdatePlayTime();
    calcBtnPostion();
}

void QTLPlayControl::setSliderBtnTop(int top)
{
    m_handleTop = top;
    calcBtnPostion();
}

int QTLPlayControl::validGestureTop() const
{
    return m_gestureTop == -1 ? height() / 2 : m_gestureTop;
}

QTimelinePrivate *QTLPlayControl::TimelineInfo() const
{
    return m_timeline->TimelineInfo();
}

QScrollBar *QTLPlayControl::scrollBar() const
{
    return TimelineInfo()->getViewHScorllBar();
}

qint64 QTLPlayControl::playValidDuration() const
{
    return m_timeline->trackViewView()->playValidDuration();
}

int QTLPlayControl::playValueMaxPosX() const
{
    return scrollBar()->value() + scrollBar()->pageStep();
}

int QTLPlayControl::playScreenX() const
{
    return TimelineInfo()->timeConvertVisiblePos(m_playTime) - scrollBar()->value();
}

bool QTLPlayControl::isInSight() const
{
    const int x = playScreenX();
    return x >= 0 && x <= scrollBar()->pageStep();
}

qint64 QTLPlayControl::timeInSight() const
{
    return isInSight()
               ? m_playTime
               : TimelineInfo()->PosConvertTime(scrollBar()->value() + scrollBar()->pageStep() / 2);
}

void QTLPlayControl::calcBtnPostion()
{
    if (m_timeline && m_playEnabled)
        m_handle->move(playScreenX() - m_handle->width() / 2, m_handleTop);
}

void QTLPlayControl::changePlayTime(qint64 time)
{
    m_playTime = std::max<qint64>(time, 0);
    emit emitPlayTimeChange(m_playTime);
    if (m_playEnabled)
        emit emitUpdatePlayTime();
    calcBtnPostion();
}

void QTLPlayControl::setCurrentTime(qint64 time, bool page)
{
    time = std::max<qint64>(time, 0);
    if (time == m_playTime)
        return;
    changePlayTime(time);
    const int pageStep = scrollBar()->pageStep();
    if (!page || !m_pagingEnabled || pageStep < 1 || isInSight())
        return;
    const int x = TimelineInfo()->timeConvertVisiblePos(m_playTime);
    scrollBar()->setValue(x - x % pageStep);
}

void QTLPlayControl::followPlayer(qint64 time)
{
    m_userScrolled = m_userScrolled && !isInSight();
    // What the mouse holds would jump to the next page with it.
    setCurrentTime(time, !m_userScrolled && !m_timeline->trackViewView()->isHeldByMouse());
}

void QTLPlayControl::resetPlayTime()
{
    if (m_playTime != 0)
        changePlayTime(0);
    emit emitPlayTimeEdit(0);
}

/// The user puts the play head at `x` of this widget. Close to an edge the view scrolls along.
void QTLPlayControl::movePlayHeadTo(int x, bool scrollAtEdges)
{
    QScrollBar *bar = scrollBar();
    const int step = kEdgeScroll * std::abs(x - m_lastMouseX);
    m_lastMouseX = x;
    const int before = bar->value();
    int after = before;
    int playX = std::clamp(before + x, before, playValueMaxPosX());
    if (scrollAtEdges && x < 1) {
        after = std::max(before - step, 0);
        playX = after;
    } else if (scrollAtEdges && x >= width() - kEdgeZonePx && before < bar->maximum()) {
        after = std::min(before + step, bar->maximum());
        playX = after + width() - kEdgeZonePx;
    }

    const qint64 time = TimelineInfo()->PosConvertTime(playX);
    if (time != m_playTime) {
        changePlayTime(time);
        emit emitPlayTimeEdit(m_playTime);
    }
    if (after != before)
        bar->setValue(after);
}

void QTLPlayControl::mousePressEvent(QMouseEvent *event)
{
    m_pressInPlayPart = event->y() < validGestureTop();
    m_lastMouseX = event->x();
    if (m_rulerGestures && !m_pressInPlayPart) {
        m_pressed = true;
        m_rulerDragStarted = false;
        m_rulerPressTime.start();
        m_dragStart = DragStart(*event);
        return;
    }
    emit sendPressEvent(event);
    if (event->button() == Qt::LeftButton && m_playEnabled) {
        m_pressed = true;
        movePlayHeadTo(event->x(), false);
    }
}

void QTLPlayControl::mouseMoveEvent(QMouseEvent *event)
{
    if (!m_rulerGestures || m_pressInPlayPart) {
        if (m_pressed && m_playEnabled)
            PointToValue(event->pos());
        return;
    }
    if (event->y() > validGestureTop())
        setCursor(Qt::SizeHorCursor);
    else
        unsetCursor();
    if (!m_pressed)
        return;
    QTimeTickView *ruler = m_timeline->timeTickView();
    const bool isFar = m_dragStart.isReached(*event, Qt::Horizontal);
    if (!m_rulerDragStarted && isFar && m_rulerPressTime.hasExpired(kDragDelayMs)) {
        m_rulerDragStarted = true;
        m_rulerDragStartX = event->x();
        m_rulerDragPlayX = playScreenX();
        emit ruler->emitBeginMoveChange();
    }
    if (m_rulerDragStarted)
        emit ruler->emitMoveChange(m_rulerDragStartX, event->x(), m_rulerDragPlayX);
}

void QTLPlayControl::mouseReleaseEvent(QMouseEvent *event)
{
    if (!m_rulerGestures || m_pressInPlayPart)
        emit sendReleseEvent(event);
    else if (m_pressed && m_playEnabled && !m_rulerDragStarted)
        movePlayHeadTo(event->x(), false);
    m_pressed = false;
    m_rulerDragStarted = false;
    m_pressInPlayPart = false;
}

void QTLPlayControl::wheelEvent(QWheelEvent *event)
{
    QTimeTickView *ruler = m_timeline->timeTickView();
    if (qRound(event->position().y()) < validGestureTop() || !ruler->isZoomedByWheel() ||
        WheelSteps::isSideways(*event)) {
        event->ignore();  // the timeline scrolls
        return;
    }
    event->accept();  // a marker or the handle may have left it
    const int step = m_wheel.add(*event);
    if (step > 0)
        emit ruler->emitZoomIn();
    else if (step < 0)
        emit ruler->emitZoomOut();
}

void QTLPlayControl::enterEvent(QEvent *event)
{
    event->accept();
    if (m_rulerGestures && mapFromGlobal(QCursor::pos()).y() > validGestureTop())
        setCursor(Qt::SizeHorCursor);
}

void QTLPlayControl::leaveEvent(QEvent *event)
{
    event->accept();
    if (m_rulerGestures)
        unsetCursor();
}

void QTLPlayControl::btnMouseMove(QMouseEvent *e, int x)
{
    // The handle keeps the place at which it was taken.
    movePlayHeadTo(mapFromGlobal(e->globalPos()).x() - x + m_handle->width() / 2, true);
}

void QTLPlayControl::btnMouseDown(QMouseEvent *e, int)
{
    m_lastMouseX = playScreenX();
    emit sendPressEvent(e);
}

void QTLPlayControl::btnMouseRelease(QMouseEvent *e, int)
{
    emit sendReleseEvent(e);
}
