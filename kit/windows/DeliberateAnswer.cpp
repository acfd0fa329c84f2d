#include "DeliberateAnswer.h"

#include <QAbstractButton>
#include <QDialog>
#include <QKeyEvent>
#include <QWindow>

namespace {

// Slow double clicks and triple clicks have pauses of up to half a second. They are counted in
// ticks, since a busy program hears of old clicks late, but not after its next tick.
constexpr int kTickMs = 100;
constexpr int kTicks = 7;

}  // namespace

DeliberateAnswer::DeliberateAnswer(QDialog &question, QAbstractButton &answer)
    : QObject(&question)
    , m_answer(answer)
{
    answer.setEnabled(false);
    question.winId();  // makes the window
    question.windowHandle()->installEventFilter(this);
    m_timer.start(kTickMs, this);
}

bool DeliberateAnswer::eventFilter(QObject *, QEvent *event)
{
    switch (event->type()) {
    case QEvent::Expose:
    case QEvent::FocusIn:
    case QEvent::MouseButtonPress:
    case QEvent::MouseButtonDblClick:
        m_calmTicks = 0;
        return false;
    case QEvent::KeyPress: {
        m_calmTicks = 0;
        const auto *key = static_cast<const QKeyEvent *>(event);
        return key->key() != Qt::Key_Escape && (m_timer.isActive() || key->isAutoRepeat());
    }
    default:
        return false;
    }
}

void DeliberateAnswer::timerEvent(QTimerEvent *)
{
    const QWindow *window = m_answer.window()->windowHandle();
    if (!window || !window->isExposed() || ++m_calmTicks < kTicks)
        return;
    m_timer.stop();
    m_answer.setEnabled(true);
}
