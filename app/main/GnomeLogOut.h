#pragma once

#include <QObject>

#include <functional>

class QDBusObjectPath;

/// Leaves the editor time to refuse a log-out on GNOME.
///
/// GNOME asks all programs at once. As soon as the last one has answered, its own question covers
/// the screen, and a minute later that answers itself; who refuses then is no longer heard. The
/// refusal comes by Qt's session management, which others outrun. So this takes part as one more
/// program, and while there is work to lose it gives no answer, for which GNOME waits a second.
class GnomeLogOut : public QObject
{
    Q_OBJECT

public:
    /// Also desktops that are built on GNOME's session manager.
    static bool isGnome();

    GnomeLogOut(std::function<bool()> hasWorkToLose, QObject *parent);

private slots:
    void OnRegistered(const QDBusObjectPath &client);
    void OnQueryEndSession(uint flags);
    void agree();

private:
    std::function<bool()> m_hasWorkToLose;
    QString m_client;  // the program's path on the bus
};
