#include "QVXSingleApplication.h"

#include "QDialogColseAnimation.h"
#include "QVXInstancePeer.h"

#include <QFileOpenEvent>
#include <QX11Info>

QVXSingleApplication::QVXSingleApplication(int &argc, char **argv, bool)
    : QVXSingleApplication(QString(), argc, argv)
{
}

QVXSingleApplication::QVXSingleApplication(const QString &id, int &argc, char **argv)
    : QApplication(argc, argv)
    , m_peer(new QVXInstancePeer(this, id))
{
    connect(m_peer, &QVXInstancePeer::messageReceived, this,
            &QVXSingleApplication::messageReceived);
}

bool QVXSingleApplication::isRunning()
{
    return m_peer->isClient();
}

QString QVXSingleApplication::id() const
{
    return m_peer->id();
}

QString QVXSingleApplication::socketName() const
{
    return m_peer->socketName();
}

QString QVXSingleApplication::checkSocketNameForPath(QString &path)
{
    return QVXInstancePeer::checkSocketName(path, true);
}

bool QVXSingleApplication::sendMessage(const QString &message, int timeout)
{
    return m_peer->sendMessage(message, timeout);
}

bool QVXSingleApplication::sendMessageToSocket(QString socketName, const QString &message,
                                               int timeout)
{
    return m_peer->sendMessageToSocket(socketName, message, timeout);
}

void QVXSingleApplication::setActivationWindow(QWidget *window, bool activate)
{
    m_window = window;
    disconnect(m_peer, &QVXInstancePeer::messageReceived, this,
               &QVXSingleApplication::activateWindow);
    if (activate) {
        connect(m_peer, &QVXInstancePeer::messageReceived, this,
                &QVXSingleApplication::activateWindow);
    }
}

void QVXSingleApplication::activateWindow()
{
    if (m_skipActivation) {
        m_skipActivation = false;
        return;
    }
    if (!m_window)
        return;
    QDialogColseAnimation::keepOpen(*m_window);
    bringToFront(*m_window);
}

void QVXSingleApplication::bringToFront(QWidget &window)
{
    // Window managers keep a window back whose last input is older than that of the active one. The
    // user has just started the program again or logged out, which this instance has not seen.
    if (QX11Info::isPlatformX11())
        QX11Info::setAppTime(QX11Info::getTimestamp());
    window.setWindowState(window.windowState() & ~Qt::WindowMinimized);
    window.raise();
    window.activateWindow();
}

bool QVXSingleApplication::event(QEvent *event)
{
    if (event->type() == QEvent::FileOpen)
        emit messageReceived(static_cast<QFileOpenEvent *>(event)->file());
    // The last window has closed, or the session ends, and its questions have been answered. Qt
    // would close all windows first, which some refuse.
    if (event->type() == QEvent::Quit)
        return QCoreApplication::event(event);
    return QApplication::event(event);
}
