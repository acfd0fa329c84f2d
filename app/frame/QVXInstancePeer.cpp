#include "QVXInstancePeer.h"

#include <QCoreApplication>
#include <QDataStream>
#include <QDeadlineTimer>
#include <QDir>
#include <QLocalServer>
#include <QLocalSocket>
#include <QRegularExpression>
#include <QStandardPaths>
#include <QThread>
#include <QTimer>
#include <QtEndian>

#include <algorithm>

#include <sys/stat.h>
#include <unistd.h>

namespace {

constexpr int kLengthBytes = 4;
constexpr quint32 kMaxLength = 1024 * 1024;
constexpr int kReceiveTimeout = 5000;  // ms, for a whole message
constexpr int kMaxConnections = 16;

using Folder = QString (*)();

QString runtimeFolder()
{
    return QStandardPaths::writableLocation(QStandardPaths::RuntimeLocation);
}

/// Where lock file and socket may lie. The second is the user's own, for when nothing can be
/// written in the first, or somebody else has taken their names there.
constexpr Folder kFolders[] = {&QDir::tempPath, &runtimeFolder};

/// Empty without such a folder.
QString placeIn(Folder folder, const QString &name)
{
    const QString path = folder();
    return path.isEmpty() ? path : QDir(path).absoluteFilePath(name);
}

/// Tries one folder after the other.
template <class Attempt>
bool isDoneInAnyFolder(Attempt attempt)
{
    return std::any_of(std::begin(kFolders), std::end(kFolders), attempt);
}

bool isOwn(const QString &path)
{
    struct stat info = {};
    return lstat(QFile::encodeName(path).constData(), &info) == 0 && info.st_uid == geteuid();
}

}  // namespace

const QByteArray QVXInstancePeer::ack = QByteArrayLiteral("ack");

QVXInstancePeer::QVXInstancePeer(QObject *parent, const QString &id)
    : QObject(parent)
    , m_id(id)
    , m_socketName(checkSocketName(m_id, false))
    , m_server(new QLocalServer(this))
{
    m_server->setSocketOptions(QLocalServer::UserAccessOption);
    connect(m_server, &QLocalServer::newConnection, this, &QVXInstancePeer::receiveConnection);
}

QString QVXInstancePeer::checkSocketName(QString &id, bool isPath)
{
    QString prefix = id;
    if (id.isEmpty()) {
        id = QCoreApplication::applicationFilePath();
        isPath = true;
    }
    if (isPath) {
        id.replace(QLatin1Char('\\'), QLatin1Char('/'));
        prefix = id.section(QLatin1Char('/'), -1, -1);
    }
    prefix.remove(QRegularExpression(QStringLiteral("[^a-zA-Z]")));
    prefix.truncate(6);

    const QByteArray bytes = id.toUtf8();
    const quint16 checksum = qChecksum(bytes.constData(), bytes.size());
    return QStringLiteral("quorvale-%1-%2-%3")
        .arg(prefix, QString::number(checksum, 16), QString::number(::getuid(), 16));
}

bool QVXInstancePeer::isClient()
{
    if (m_isFirst)
        return false;
    for (const Folder folder : kFolders) {
        m_lockFile.close();
        m_lockFile.setFileName(placeIn(folder, m_socketName + QLatin1String("-lockfile")));
        if (!m_lockFile.open(QIODevice::ReadWrite))
            continue;
        if (m_lockFile.lock(QVXInstanceLockFile::WriteLock, false))
            break;
        if (m_lockFile.isHeldByInstance())
            return true;
    }
    // Also without a lock: better two windows than none.
    m_isFirst = true;

    // This replaces the socket of an instance that crashed.
    const bool isListening = isDoneInAnyFolder(
        [this](Folder folder) { return m_server->listen(placeIn(folder, m_socketName)); });
    if (!isListening) {
        qWarning("QVXSingleApplication: listen on local socket failed, %s",
                 qPrintable(m_server->errorString()));
    }
    return false;
}

bool QVXInstancePeer::sendMessage(const QString &message, int timeout)
{
    return isClient() && isDoneInAnyFolder([&](Folder folder) {
               return sendMessageToSocket(placeIn(folder, m_socketName), message, timeout);
           });
}

bool QVXInstancePeer::sendMessageToSocket(const QString &socketName, const QString &message,
                                          int timeout)
{
    if (socketName.isEmpty())
        return false;
    const QString path = QDir::temp().absoluteFilePath(socketName);
    QLocalSocket socket;
    for (int attempt = 0; attempt < 2; ++attempt) {
        // The other instance may have just begun and not listen yet.
        if (attempt > 0)
            QThread::msleep(250);
        // A socket of another user's would be told what is not for them.
        if (!isOwn(path))
            continue;
        socket.connectToServer(path, QIODevice::ReadWrite);
        if (socket.waitForConnected(timeout / 2))
            break;
    }
    if (socket.state() != QLocalSocket::ConnectedState)
        return false;

    const QByteArray text = message.toUtf8();
    QDataStream(&socket).writeBytes(text.constData(), text.size());
    while (socket.bytesToWrite() > 0) {
        if (!socket.waitForBytesWritten(timeout))
            return false;
    }
    const QDeadlineTimer deadline(timeout);
    while (socket.bytesAvailable() < ack.size()) {
        if (!socket.waitForReadyRead(static_cast<int>(deadline.remainingTime())))
            return false;
    }
    return socket.read(ack.size()) == ack;
}

void QVXInstancePeer::receiveConnection()
{
    while (QLocalSocket *connection = m_server->nextPendingConnection()) {
        m_connections.append(connection);
        connect(connection, &QObject::destroyed, this,
                [this, connection] { m_connections.removeOne(connection); });
        connect(connection, &QLocalSocket::disconnected, connection, &QObject::deleteLater);
        // Who has been silent longest makes room: a start of the program is always heard.
        if (m_connections.size() > kMaxConnections)
            m_connections.takeFirst()->abort();
        connect(connection, &QLocalSocket::readyRead, this,
                [this, connection] { readMessage(connection); });
        QTimer::singleShot(kReceiveTimeout, connection, [connection] {
            qWarning("QVXInstancePeer: Message reception failed, time-out");
            connection->abort();
            connection->deleteLater();
        });
        readMessage(connection);
    }
}

void QVXInstancePeer::readMessage(QLocalSocket *connection)
{
    if (connection->bytesAvailable() < kLengthBytes)
        return;
    const auto length = qFromBigEndian<quint32>(connection->peek(kLengthBytes).constData());
    if (length > kMaxLength) {
        qWarning("QVXInstancePeer: Message reception failed, %u bytes announced", length);
        connection->abort();
        return;
    }
    if (connection->bytesAvailable() < kLengthBytes + qint64(length))
        return;

    connection->skip(kLengthBytes);
    const QByteArray text = connection->read(length);
    // Whatever else arrives is not read.
    disconnect(connection, &QLocalSocket::readyRead, this, nullptr);
    connection->write(ack);
    connection->disconnectFromServer();  // as soon as the answer is sent
    emit messageReceived(QString::fromUtf8(text.constData()));
}
