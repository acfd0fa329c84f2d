#include "RegisterTest.h"

#include "QVXInstancePeer.h"

#include <QElapsedTimer>
#include <QFile>
#include <QLocalServer>
#include <QLocalSocket>
#include <QRegularExpression>
#include <QSignalSpy>
#include <QTest>
#include <QtEndian>

#include <memory>
#include <vector>

#include <unistd.h>

/// What a running instance does with whatever local programs send to its socket.
class InstanceMessageTest : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase() { QVERIFY(!m_peer.isClient()); }

    void names()
    {
        QString path = "C:\\Programs\\Sample Editor 2";
        const QString name = QVXInstancePeer::checkSocketName(path, true);
        QCOMPARE(path, QString("C:/Programs/Sample Editor 2"));
        const QByteArray bytes = path.toUtf8();
        QCOMPARE(name, QString("quorvale-Sample-%1-%2")
                           .arg(qChecksum(bytes.data(), bytes.size()), 0, 16)
                           .arg(getuid(), 0, 16));
        QString number = "42";
        QVERIFY(QVXInstancePeer::checkSocketName(number, false).startsWith("quorvale--"));
    }

    void messages_data()
    {
        QTest::addColumn<QByteArray>("bytes");
        QTest::addColumn<QStringList>("received");
        QTest::addColumn<QByteArray>("answer");
        QTest::newRow("empty") << QByteArray(4, 0) << QStringList{""} << QByteArray("ack");
        QTest::newRow("text") << QByteArray("\0\0\0\3\xC3\xA4h", 7) << QStringList{"\u00E4h"}
                              << QByteArray("ack");
        QTest::newRow("zero byte")
            << QByteArray("\0\0\0\3a\0b", 7) << QStringList{"a"} << QByteArray("ack");
        QTest::newRow("more than announced")
            << QByteArray("\0\0\0\1ab\0\0\0\1c", 11) << QStringList{"a"} << QByteArray("ack");
        QTest::newRow("4 GB") << QByteArray(8, char(0xFF)) << QStringList() << QByteArray();
        QTest::newRow("cut off") << QByteArray("\0\0\0\5ab", 6) << QStringList() << QByteArray();
    }
    void messages()
    {
        QFETCH(QByteArray, bytes);
        QFETCH(QStringList, received);
        QSignalSpy messages(&m_peer, &QVXInstancePeer::messageReceived);
        for (const bool inPieces : {false, true}) {
            messages.clear();
            QLocalSocket socket;
            socket.connectToServer(m_peer.socketName());
            QVERIFY(socket.waitForConnected());
            // What follows the announced text goes with its last byte: the answer ends the
            // connection, and a write after that would lose an answer that nobody has read yet.
            const qint64 lastPiece = 3 + qint64(qFromBigEndian<quint32>(bytes.constData()));
            for (int i = 0, size = 0; i < bytes.size(); i += size) {
                size = inPieces && i < lastPiece ? 1 : bytes.size() - i;
                socket.write(bytes.mid(i, size));
                socket.flush();
                QTest::qWait(5);
            }
            if (received.isEmpty())
                socket.disconnectFromServer();
            QTRY_COMPARE(socket.state(), QLocalSocket::UnconnectedState);
            QTEST(socket.readAll(), "answer");
            QStringList texts;
            for (const QVariantList &message : messages)
                texts << message.first().toString();
            QCOMPARE(texts, received);
        }
    }

    /// Somebody else may have taken the name of the socket.
    void anotherUserHearsNothing()
    {
        QLocalServer other;
        QVERIFY(other.listen("other"));
        const auto isHeard = [&] {
            m_peer.sendMessageToSocket("other", "secret", 100);
            other.waitForNewConnection(0);
            return std::unique_ptr<QLocalSocket>(other.nextPendingConnection()) != nullptr;
        };
        QVERIFY(isHeard());
        const QByteArray socket = QFile::encodeName(other.fullServerName());
        if (lchown(socket.constData(), 65534, -1) != 0)
            QSKIP("only root can give files away");
        QVERIFY(!isHeard());
    }

    void silentClients()
    {
        std::vector<std::unique_ptr<QLocalSocket>> clients;
        int slow = 0;  // a busy machine pauses now and then, one that waits for a client each time
        for (int i = 0; i < 200; ++i) {
            clients.push_back(std::make_unique<QLocalSocket>());
            clients.back()->connectToServer(m_peer.socketName());
            QElapsedTimer time;
            time.start();
            QCoreApplication::processEvents();
            slow += time.elapsed() >= 500;
            QVERIFY(slow < 10);
        }
        const auto connected = [&] {
            return std::count_if(clients.begin(), clients.end(), [](const auto &client) {
                return client->state() == QLocalSocket::ConnectedState;
            });
        };
        QTRY_VERIFY(connected() <= 16);
        QTRY_COMPARE(connected(), 0);
    }

private:
    QVXInstancePeer m_peer{nullptr, "test"};
};

static const RegisterTest<InstanceMessageTest> s_registered("asan");

#include "InstanceMessageTest.moc"
