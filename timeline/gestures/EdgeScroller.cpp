#include "EdgeScroller.h"

#include "QTrackView.h"

#include <QMouseEvent>
#include <QScrollBar>

#include <algorithm>

namespace {

constexpr int kIntervalMs = 100;
constexpr int kSlowPx = 7;  // outside of the viewport
constexpr int kStepXPx = 20;
constexpr int kStepYPx = 4;
constexpr int kShrinkPx = 10;

}  // namespace

EdgeScroller::EdgeScroller(QTrackView *view, std::function<void(QMouseEvent *)> move)
    : m_view(view)
    , m_move(std::move(move))
{
}

void EdgeScroller::follow(const QPoint &position)
{
    m_mouse = position;
    if (m_view->viewport()->rect().contains(position))
        m_timer.stop();
    else if (!m_timer.isActive())
        m_timer.start(kIntervalMs, this);
}

void EdgeScroller::timerEvent(QTimerEvent *)
{
    const QWidget *viewport = m_view->viewport();
    const QPoint mouse = m_mouse;
    QMouseEvent move(QEvent::MouseMove, mouse, viewport->mapTo(viewport->window(), mouse),
                     viewport->mapToGlobal(mouse), Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
    m_move(&move);
    if (!m_timer.isActive())
        return;  // the mouse is back inside, or the gesture is over

    const int right = viewport->width() - 1;
    const int bottom = viewport->height() - 1;
    const int outsideX = std::max(mouse.x(), right - mouse.x()) - right - 1;
    const int outsideY = std::max(mouse.y(), bottom - mouse.y()) - bottom - 1;
    const int distance = std::max(std::max(outsideX, outsideY), kSlowPx);
    m_timer.start(kIntervalMs * kSlowPx * kSlowPx / (distance * distance), this);
    if (outsideY > 0) {
        QScrollBar *bar = m_view->verticalScrollBar();
        bar->setValue(bar->value() + (mouse.y() < bottom / 2 ? -kStepYPx : kStepYPx));
    }
    if (outsideX > 0)
        scrollSideways(mouse.x() < right / 2);
}

void EdgeScroller::scrollSideways(bool left)
{
    if (!left) {
        m_view->resizeMaxWidth();
    } else if (m_view->moveAutoResizeEnabled()) {
        // The room that dragging to the right made behind the last block goes first.
        const int width = m_view->horizontalSection() - kShrinkPx;
        if (width >= m_view->clacMaxBlackWidth()) {
            m_view->horizontalResizeSection(width);
            return;
        }
    }
    QScrollBar *bar = m_view->viewHScrollBar();
    bar->setValue(bar->value() + (left ? -kStepXPx : kStepXPx));
}
