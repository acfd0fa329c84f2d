#include "DisabledUntilCalm.h"

#include <QEvent>
#include <QWidget>
#include <QWindow>

namespace {

// Slow double clicks and triple clicks have pauses of up to half a second. They are counted in
// ticks, since a busy program hears of old clicks late, but not after its next tick.
constexpr int kTickMs = 100;
constexpr int kTicks = 7;

}  // namespace

DisabledUntilCalm::DisabledUntilCalm(QWidget &widget)
    : QObject(widget.window())
    , m_widget(widget)
{
}

void DisabledUntilCalm::begin()
{
    setUsable(false);
    m_widget.window()->winId();  // makes the window
    m_widget.window()->windowHandle()->installEventFilter(this);
    m_calmTicks = 0;
    m_timer.start(kTickMs, this);
}

bool DisabledUntilCalm::eventFilter(QObject *, QEvent *event)
{
    switch (event->type()) {
    case QEvent::Expose:
    case QEvent::FocusIn:
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
    case QEvent::KeyPress:
        m_calmTicks = 0;
        break;
    default:
        break;
    }
    return false;
}

void DisabledUntilCalm::timerEvent(QTimerEvent *)
{
    const QWidget *window = m_widget.window();
    const bool isClosed = !window->isVisible();
    if (!isClosed && (!window->windowHandle()->isExposed() || ++m_calmTicks < kTicks))
        return;
    m_timer.stop();
    setUsable(true);
}

void DisabledUntilCalm::setUsable(bool isUsable)
{
    m_widget.setEnabled(isUsable);
    // After a click on a disabled widget Qt takes the mouse for known there: nothing would light up
    // under it when it moves.
    m_widget.setAttribute(Qt::WA_TransparentForMouseEvents, !isUsable);
}
