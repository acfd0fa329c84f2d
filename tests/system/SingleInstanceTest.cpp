#include "RegisterTest.h"

#include <QDir>
#include <QElapsedTimer>
#include <QFile>
#include <QLocalSocket>
#include <QProcess>
#include <QScopeGuard>
#include <QTemporaryDir>
#include <QTest>
#include <QWidget>

#include <memory>
#include <vector>

#include <fcntl.h>

namespace {

QString program()
{
    return QCoreApplication::applicationDirPath() + "/quorvale-subtitle-editor";
}

/// Exit code of a start that opens no window.
int startAgain()
{
    return QProcess::execute(program(), {});
}

QString run(const QStringList &arguments)
{
    QProcess process;
    process.start("xdotool", arguments);
    process.waitForFinished();
    return QString::fromUtf8(process.readAllStandardOutput()).trimmed();
}

/// Process of the window that has the keyboard.
qint64 activeProcess()
{
    return run({"getactivewindow", "getwindowpid"}).toLongLong();
}

}  // namespace

/// The finished program, started more than once.
class SingleInstanceTest : public QObject
{
    Q_OBJECT

private slots:
    void init() { startEditor(); }
    void cleanup()
    {
        m_editor.kill();
        m_editor.waitForFinished();
    }

    void laterStartBringsTheWindowToTheFront()
    {
        QWidget other;
        other.resize(1500, 1200);
        other.show();
        QTRY_COMPARE(activeProcess(), QCoreApplication::applicationPid());
        run({"mousemove", "1200", "800", "click", "1"});
        run({"key", "a"});
        QElapsedTimer time;
        time.start();
        QCOMPARE(startAgain(), 0);
        QTRY_COMPARE(activeProcess(), m_editor.processId());
        qInfo() << "in front after" << time.elapsed() << "ms";

        run({"getactivewindow", "windowminimize"});
        QTRY_VERIFY(activeProcess() != m_editor.processId());
        QCOMPARE(startAgain(), 0);
        QTRY_COMPARE(activeProcess(), m_editor.processId());
    }

    void startWhileTheWindowFadesOut()
    {
        closeEditor();
        QLocalSocket laterStart;
        laterStart.connectToServer(socketName());
        laterStart.write(QByteArray(4, 0));
        QTRY_COMPARE(laterStart.state(), QLocalSocket::UnconnectedState);
        // Without an answer, as on a slow machine, the later start becomes the editor itself.
        if (laterStart.readAll() == "ack") {
            QVERIFY(!m_editor.waitForFinished(1000));
            QCOMPARE(activeProcess(), m_editor.processId());
        }
    }

    void startAfterClosing()
    {
        closeEditor();
        QVERIFY(m_editor.waitForFinished());
        QCOMPARE(m_editor.exitStatus(), QProcess::NormalExit);
        QCOMPARE(m_editor.exitCode(), 0);
        startEditor();
    }

    void startAfterACrash()
    {
        m_editor.kill();
        m_editor.waitForFinished();
        startEditor();
        QCOMPARE(startAgain(), 0);
    }

    void startWhileTheOtherEnds()
    {
        m_editor.kill();
        m_editor.waitForFinished();
        // The lock is still held, but nobody answers any more.
        QFile lockFile(QDir::temp().filePath(lockName()));
        QVERIFY(lockFile.open(QIODevice::ReadWrite));
        QVERIFY(lock(lockFile, F_WRLCK));
        m_editor.start(program(), QStringList());
        QTest::qWait(150);
        lockFile.close();
        QTRY_COMPARE(activeProcess(), m_editor.processId());
    }

    void whateverLiesInTheWay_data()
    {
        QTest::addColumn<QString>("commands");  // for the temporary folder
        QTest::addColumn<short>("held");        // held by somebody else
        const auto row = [](const char *name, const char *commands, short lock = F_UNLCK) {
            QTest::newRow(name) << commands << lock;
        };
        row("links", "ln -s elsewhere $lock; ln -s elsewhere $socket");
        row("folders", "mkdir -p $lock/a $socket/a");
        row("no temporary folder", "rmdir $PWD");
        row("another user's file", "touch $lock; chown nobody $lock", F_WRLCK);
        // Others could open it to read.
        row("earlier version's file", "touch $lock; chmod 644 $lock", F_RDLCK);
    }

    /// The program starts all the same, and later starts find it.
    void whateverLiesInTheWay()
    {
        QFETCH(QString, commands);
        QFETCH(short, held);
        const QTemporaryDir place;
        QProcess shell;
        shell.setWorkingDirectory(place.path());
        shell.start(
            "sh",
            {"-c", QString("lock=%1; socket=%2; %3").arg(lockName(), socketName(), commands)});
        QVERIFY(shell.waitForFinished());
        if (shell.exitCode() != 0)
            QSKIP("only root can give files away");
        QFile file(place.filePath(lockName()));
        if (held != F_UNLCK) {
            QVERIFY(file.open(held == F_RDLCK ? QIODevice::ReadOnly : QIODevice::ReadWrite));
            QVERIFY(lock(file, held));
        }
        m_editor.kill();
        m_editor.waitForFinished();

        const QByteArray usual = qgetenv("TMPDIR");
        const auto restore = qScopeGuard([&] { qputenv("TMPDIR", usual); });
        qputenv("TMPDIR", QFile::encodeName(place.path()));
        startEditor();
        QCOMPARE(startAgain(), 0);
        QVERIFY(!QFile::exists(place.filePath("elsewhere")));
        if (held == F_RDLCK)
            QVERIFY(!(file.permissions() & (QFile::ReadGroup | QFile::ReadOther)));
    }

    void hostileClientsHoldNothingUp()
    {
        QVERIFY(!socketName().isEmpty());
        QCOMPARE(QFile::permissions(QDir::temp().filePath(socketName())) &
                     (QFile::ReadGroup | QFile::WriteGroup | QFile::ReadOther | QFile::WriteOther),
                 QFile::Permissions());
        QElapsedTimer time;
        time.start();
        QCOMPARE(startAgain(), 0);
        const qint64 undisturbed = time.elapsed();
        std::vector<std::unique_ptr<QLocalSocket>> clients;
        for (int i = 0; i < 40; ++i) {
            clients.push_back(std::make_unique<QLocalSocket>());
            clients.back()->connectToServer(socketName());
            QVERIFY(clients.back()->waitForConnected());
            clients.back()->write(QByteArray(i, char(i % 2 ? 0xFF : 0)));
            clients.back()->flush();
        }
        time.restart();
        QCOMPARE(startAgain(), 0);
        QVERIFY2(time.elapsed() < 3000 + 3 * undisturbed, qPrintable(QString::number(undisturbed)));
        QCOMPARE(m_editor.state(), QProcess::Running);
    }

private:
    /// By its button; the window begins to fade out.
    static void closeEditor()
    {
        const QString window = run({"getactivewindow"});
        run({"mousemove", "--window", window, "12", "12", "click", "1"});
        QString question;  // minimise or exit
        const auto isAsked = [&] {
            question = run({"getactivewindow"});
            return !question.isEmpty() && question != window;
        };
        QTRY_VERIFY(isAsked());
        run({"key", "Return"});
        QTRY_VERIFY(run({"getactivewindow"}) != question);
    }

    static QString socketName()
    {
        return QDir::temp().entryList({"quorvale-*"}, QDir::System).value(0);
    }

    static QString lockName() { return QDir::temp().entryList({"quorvale-*-lockfile"}).value(0); }

    static bool lock(const QFile &file, short type)
    {
        struct flock area = {};
        area.l_type = type;
        return fcntl(file.handle(), F_SETLK, &area) == 0;
    }

    void startEditor()
    {
        m_editor.start(program(), QStringList());
        QTRY_COMPARE(activeProcess(), m_editor.processId());
    }

    QProcess m_editor;
};

static const RegisterTest<SingleInstanceTest> s_registered("slow");

#include "SingleInstanceTest.moc"
