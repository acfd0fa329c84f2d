// What mouse and keys do with the markers.
#include "QTimeSignView.h"

#include "QAuxiliaryLineDelegate.h"
#include "QTLMediaSignEventFilter.h"
#include "QTLMenuManager.h"
#include "QTLPlayControl.h"
#include "QTimelinePrivate.h"
#include "QTrackView.h"
#include "QVXMenu.h"
#include "QVXTimeLineWgt.h"
#include "RecordCommand.h"
#include "UndoBracket.h"
#include "VXTLSignChangeCommand.h"

#include <QKeyEvent>
#include <QToolTip>

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace {

// Where a marker is hit, from its time.
constexpr int kHitLeftPx = 5;
constexpr int kHitRightPx = 6;
constexpr int kSnapPx = 5;
constexpr int kPressedLineWidth = 1;
constexpr int kTipDelayMs = 200;
constexpr int kTipTimeMs = 4000;

}  // namespace

/// The one that is drawn on top; null when there is none.
QTimeSignInfo *QTimeSignView::findSignForPosx(int x) const
{
    for (auto sign = m_signs.rbegin(); sign != m_signs.rend(); ++sign) {
        const int place = signX(**sign);
        if (place >= 0 && place <= width() && x >= place - kHitLeftPx && x <= place + kHitRightPx)
            return sign->get();
    }
    return nullptr;
}

void QTimeSignView::clearOperateSign()
{
    for (const auto &sign : m_signs)
        sign->selected = false;
    update();
}

bool QTimeSignView::event(QEvent *event)
{
    if (event->type() == QEvent::WindowDeactivate || event->type() == QEvent::WindowBlocked)
        m_gesture.loseMouse();
    return QWidget::event(event);
}

void QTimeSignView::mousePressEvent(QMouseEvent *event)
{
    finishGesture();
    QAuxiliaryLineDelegate *overlay = m_timeline->auxiliaryLineDelegate();
    if (!m_savedLineWidth)  // else the menu took the last release
        m_savedLineWidth = overlay->getDrawLineWidth();
    overlay->setDrawLineWidth(kPressedLineWidth);
    clearOperateSign();
    m_moved = false;
    m_dragStart = DragStart(*event);
    m_leftPressed = event->button() == Qt::LeftButton;
    m_operated = findSignForPosx(event->x());
    event->setAccepted(m_operated != nullptr);
    if (m_operated) {
        m_operated->selected = true;
        initSignPressOperate(event->pos());
        if (m_leftPressed)
            m_gesture.begin(m_undoManager);
        else if (event->button() == Qt::RightButton)
            m_menu->popup(event->globalPos());
    }
    saveNearPressPos();
}

void QTimeSignView::initSignPressOperate(const QPoint &point)
{
    m_pressPoint = PressPoint(TimelineInfo(), point + QPoint(scrollValue(), 0));
    if (m_operated)
        m_operated->pressTime = m_operated->time;
}

/// Blocks, play head and markers are positions to snap to.
void QTimeSignView::saveNearPressPos()
{
    const QTrackView *view = m_timeline->trackViewView();
    m_nearTimes.clear();
    view->getAllMediaTimeList(m_nearTimes);
    if (m_playControl && m_playControl->playEnable())
        m_nearTimes.push_back(m_playControl->playTime());
    for (const auto &sign : m_signs)
        m_nearTimes.push_back(sign->time);
    view->mediaSignFilter()->getAllMediaNearSignPos(m_nearTimes, nullptr);
}

void QTimeSignView::mouseMoveEvent(QMouseEvent *event)
{
    if (event->buttons() == Qt::NoButton)
        m_gesture.finish();  // something else has taken the release
    if (m_operated && m_leftPressed) {
        const HeldGesture::Turn turn(m_gesture);
        if (event->modifiers() == Qt::ControlModifier)
            m_snappingOff = true;
        if (m_dragStart.isReached(*event, Qt::Horizontal))
            dragSign(event->x());
        return;
    }
    QTimeSignInfo *sign = m_leftPressed ? nullptr : findSignForPosx(event->x());
    event->setAccepted(sign != nullptr);
    if (!sign)
        QToolTip::hideText();
    else if (sign != m_hovered)
        m_tipTimer.start(kTipDelayMs, this);
    m_hovered = sign;
    if (sign && m_playControl)
        m_playControl->unsetCursor();
}

void QTimeSignView::dragSign(int x)
{
    m_moved = true;
    const qint64 offset = m_pressPoint.timeTo(x + scrollValue());
    m_operated->time = std::max<qint64>(m_operated->pressTime + offset, 0);

    QTrackView *view = m_timeline->trackViewView();
    m_snapped = false;
    if (view->blockMagnetEable() && !m_snappingOff) {
        std::vector<qint64> dragged{m_operated->time};
        const qint64 distance = view->fineBlockNearOffest(m_nearTimes, dragged);
        if (distance != 0 &&
            TimelineInfo()->timeConvertVisiblePos(std::llabs(distance)) < kSnapPx) {
            m_operated->time -= distance;
            m_snapped = true;
        }
    }
    announceChange();
}

/// The play head goes to the marker, dragged or not.
void QTimeSignView::mouseReleaseEvent(QMouseEvent *event)
{
    const QTimeSignInfo *sign = m_operated;
    const qint64 time = sign ? sign->time : 0;
    event->setAccepted(sign != nullptr);
    letGo();
    if (sign && m_playControl) {
        m_playControl->setCurrentTime(time, false);
        emit m_playControl->emitPlayTimeEdit(time);
    }
}

/// Leaves the marker where it is now and records its way.
void QTimeSignView::letGo()
{
    m_gesture.end();
    if (const auto width = std::exchange(m_savedLineWidth, std::nullopt))
        m_timeline->auxiliaryLineDelegate()->setDrawLineWidth(*width);
    m_snapped = false;
    m_snappingOff = false;
    m_leftPressed = false;
    const bool moved = std::exchange(m_moved, false);
    QTimeSignInfo *sign = std::exchange(m_operated, nullptr);
    if (!sign)
        return;
    QTimeSignInfo old = *sign;
    old.time = sign->pressTime;
    if (moved && old != *sign) {
        const UndoBracket bracket(m_undoManager,
                                  QStringLiteral("QTimeSignView::mouseReleaseEvent"));
        pushCommand<VXTLSignChangeCommand>(m_undoManager, this, sign, old, *sign);
    }
    sign->selected = false;
    announceChange();
}

void QTimeSignView::mouseDoubleClickEvent(QMouseEvent *event)
{
    QTimeSignInfo *sign = event->button() == Qt::LeftButton ? findSignForPosx(event->x()) : nullptr;
    event->setAccepted(sign != nullptr);
    if (sign)
        emit emitEditSign(sign);
}

void QTimeSignView::timerEvent(QTimerEvent *event)
{
    if (event->timerId() != m_tipTimer.timerId()) {
        QWidget::timerEvent(event);
        return;
    }
    m_tipTimer.stop();
    if (m_hovered)
        showSignTip(*m_hovered);
}

void QTimeSignView::showSignTip(const QTimeSignInfo &sign) const
{
    QToolTip::showText(QCursor::pos(), sign.tipText(font()), nullptr, QRect(), kTipTimeMs);
}

void QTimeSignView::leaveEvent(QEvent *event)
{
    QWidget::leaveEvent(event);
    m_hovered = nullptr;
}

void QTimeSignView::keyPressEvent(QKeyEvent *event)
{
    QWidget::keyPressEvent(event);
    if (event->modifiers() == Qt::ControlModifier)
        m_snappingOff = true;
}

void QTimeSignView::keyReleaseEvent(QKeyEvent *event)
{
    QWidget::keyReleaseEvent(event);
    if (!event->modifiers().testFlag(Qt::ControlModifier))
        m_snappingOff = false;
}

void QTimeSignView::focusOutEvent(QFocusEvent *event)
{
    QWidget::focusOutEvent(event);
    if (event->reason() != Qt::PopupFocusReason)  // the menu is that of the selected marker
        clearOperateSign();
}

void QTimeSignView::getAllNearSignPos(std::vector<qint64> &times) const
{
    if (!isVisible())
        return;
    for (const auto &sign : m_signs)
        times.push_back(sign->time);
}

void QTimeSignView::updateNearLine(QAuxiliaryLineDelegate *overlay) const
{
    if (overlay && m_moved && m_operated && m_snapped && !m_snappingOff)
        overlay->addNearLine(TimelineInfo()->timeConvertVisiblePos(m_operated->time));
}

void QTimeSignView::actEditMarker()
{
    if (m_operated)
        emit emitEditSign(m_operated);
}

void QTimeSignView::actDelete()
{
    removeSign(m_operated);
}

void QTimeSignView::actDeleteAll()
{
    m_timeline->menuManager()->actClearAllSign();
}
