#pragma once

#include "QVXInstanceLockFile.h"

#include <QList>
#include <QObject>

class QLocalServer;
class QLocalSocket;

/// Keeps a program to one running instance for each user and executable, and carries messages from
/// later starts to it. The first instance holds a lock file and listens on a local socket; both are
/// named after the executable and the user.
///
/// A message is its length (32 bits, big-endian) and its text in UTF-8; the receiver answers with
/// "ack" and closes the connection.
class QVXInstancePeer : public QObject
{
    Q_OBJECT

public:
    /// An empty id stands for this executable.
    QVXInstancePeer(QObject *parent, const QString &id);

    /// Name of the socket for an id. An empty id becomes the executable's path; `isPath` says that
    /// the id is such a path.
    static QString checkSocketName(QString &id, bool isPath);

    QString id() const { return m_id; }
    QString socketName() const { return m_socketName; }

    /// Whether another instance runs. When none does, this one takes its place.
    bool isClient();

    /// Sends to the running instance and waits for its answer, each step at most `timeout` ms.
    bool sendMessage(const QString &message, int timeout);
    bool sendMessageToSocket(const QString &socketName, const QString &message, int timeout);

signals:
    void messageReceived(const QString &message);

private slots:
    void receiveConnection();

private:
    /// Called whenever bytes arrive. Any local program may connect, so nothing here waits, and
    /// what is no message ends the connection.
    void readMessage(QLocalSocket *connection);

    static const QByteArray ack;

    QString m_id;
    QString m_socketName;
    QLocalServer *m_server;
    QVXInstanceLockFile m_lockFile;
    bool m_isFirst = false;
    QList<QLocalSocket *> m_connections;  // those being read, oldest first
};
