#pragma once

#include <QApplication>
#include <QPointer>
#include <QWidget>

class QVXInstancePeer;

/// Application object of a program that runs once for each user: a later start asks `isRunning`,
/// sends a message and ends, and the first instance brings its window to the front.
class QVXSingleApplication : public QApplication
{
    Q_OBJECT

public:
    /// Instances belong together when they are started from the same executable.
    QVXSingleApplication(int &argc, char **argv, bool gui);
    /// Instances belong together when they have the same id.
    QVXSingleApplication(const QString &id, int &argc, char **argv);

    /// Whether another instance runs. When none does, this one takes its place.
    bool isRunning();

    QString id() const;
    QString socketName() const;
    /// Socket of the instance that is started from the executable at `path`.
    static QString checkSocketNameForPath(QString &path);

    /// The window that a message brings to the front, when `activate` is set.
    void setActivationWindow(QWidget *window, bool activate);
    QWidget *activationWindow() const { return m_window; }
    /// Also a minimised window, and one whose program the user has not touched for long.
    static void bringToFront(QWidget &window);
    /// The next message leaves the window where it is.
    void setActivationWindowTempState() { m_skipActivation = true; }

    bool event(QEvent *event) override;

public slots:
    /// True when the running instance has answered. Waits up to `timeout` ms for each step.
    bool sendMessage(const QString &message, int timeout = 5000);
    bool sendMessageToSocket(QString socketName, const QString &message, int timeout = 5000);
    void activateWindow();

signals:
    /// From another instance, or the path of a file that the desktop asks the program to open.
    void messageReceived(const QString &message);

private:
    QVXInstancePeer *m_peer;
    QPointer<QWidget> m_window;
    bool m_skipActivation = false;
};
