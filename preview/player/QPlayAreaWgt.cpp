#include "QPlayAreaWgt.h"

#include <QApplication>
#include <QCloseEvent>
#include <QShortcut>
#include <QWindow>

namespace {

constexpr int kControlHeight = 46;
constexpr Qt::WindowFlags kFullScreenFlags = Qt::Dialog | Qt::FramelessWindowHint;

}  // namespace

QPlayAreaWgt::QPlayAreaWgt(QWidget *parent)
    : QVXWidget(parent)
    , m_escape(new QShortcut(Qt::Key_Escape, this))
{
    setBackgrounColor(QColor(24, 24, 24));
    m_escape->setEnabled(false);
    m_escape->setAutoRepeat(false);  // a held key may have closed a list before
    connect(m_escape, &QShortcut::activated, this, &QPlayAreaWgt::emitCloseFullScreen);
}

void QPlayAreaWgt::setPlayWidget(QWidget *play, QWidget *control)
{
    m_play = play;
    m_control = control;
    for (QWidget *widget : {play, control}) {
        if (!widget)
            continue;
        widget->setParent(this);
        widget->show();
    }
    resetControlLocation();
}

void QPlayAreaWgt::saveLocation()
{
    m_savedGeometry = geometry();
}

void QPlayAreaWgt::resetControlLocation()
{
    int controlHeight = 0;
    if (m_control && !m_control->isHidden()) {
        controlHeight = kControlHeight;
        m_control->setGeometry(0, height() - controlHeight, width(), controlHeight);
    }
    if (m_play)
        m_play->setGeometry(0, 0, width(), height() - controlHeight);
}

void QPlayAreaWgt::playFullScreen()
{
    // The full screen is that of the monitor where the window lies, and a window's place counts
    // from the corner of the desktop.
    const QPoint place = mapToGlobal(QPoint());
    setWindowFlags(kFullScreenFlags);
    move(place);
    showFullScreen();
    setFocus();  // else the first control has the keyboard
    m_escape->setEnabled(true);
}

void QPlayAreaWgt::playExitFullScreen()
{
    m_escape->setEnabled(false);
    showNormal();
    setWindowFlags(windowFlags() & ~kFullScreenFlags);
    showNormal();
    setGeometry(m_savedGeometry);
}

bool QPlayAreaWgt::event(QEvent *event)
{
    if (isWindow() && parentWidget() && event->type() == QEvent::WindowBlocked)
        adoptDialog();
    // Some window managers go by the dialog's parent all the same. If no window of the program has
    // the keyboard, the user is in another one.
    if (isWindow() && event->type() == QEvent::WindowUnblocked && m_opensDialogs &&
        QGuiApplication::focusWindow())
        activateWindow();
    return QVXWidget::event(event);
}

/// The window that a dialog belongs to gets the keyboard back from it. Its parent lies behind the
/// picture, where nobody would see what the keys do.
void QPlayAreaWgt::adoptDialog()
{
    // Where one dialog follows another, neither window has the keyboard in between.
    const QWidget *active = QApplication::activeWindow();
    if (active == this || active == parentWidget()->window())
        m_opensDialogs = active == this;
    if (m_opensDialogs)
        QGuiApplication::modalWindow()->setTransientParent(windowHandle());
}

void QPlayAreaWgt::closeEvent(QCloseEvent *event)
{
    // Hidden, it would also be missing in the window that it came from.
    event->ignore();
    emit emitCloseFullScreen();
}
