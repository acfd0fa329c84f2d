#include "EditorOnScreen.h"
#include "RegisterTest.h"
#include "SessionManager.h"
#include "TestMedia.h"

#include <QDBusConnection>
#include <QDBusObjectPath>
#include <QProcess>

using Editor = EditorOnScreen;

/// GNOME's session manager, as a program sees it on the bus.
class GnomeSession : public QObject
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.gnome.SessionManager")

public:
    Q_SCRIPTABLE QDBusObjectPath RegisterClient(const QString &, const QString &)
    {
        return QDBusObjectPath("/client");
    }
};

/// The part of it that belongs to one program.
class GnomeClient : public QObject
{
    Q_OBJECT
    Q_CLASSINFO("D-Bus Interface", "org.gnome.SessionManager.ClientPrivate")

public:
    Q_SCRIPTABLE void EndSessionResponse(bool agrees, const QString &) { answers += agrees; }

    int answers = 0;

signals:
    Q_SCRIPTABLE void QueryEndSession(uint flags);
};

/// The finished program when the user logs out.
class LogOutTest : public QObject
{
    Q_OBJECT

private slots:
    void init()
    {
        m_film =
            m_media.make("film.mp4", "-f lavfi -i color=blue:s=320x180:r=5:d=30 -pix_fmt yuv420p");
        qputenv("SESSION_MANAGER", m_session.address());
        qputenv("XDG_CURRENT_DESKTOP", "XFCE");
    }
    void cleanup()
    {
        for (const char *name : {"SESSION_MANAGER", "XDG_CURRENT_DESKTOP"})
            qunsetenv(name);
    }

    void editsStayUntilTheSessionEnds()
    {
        Editor editor;
        QVERIFY(editor.start(m_film));
        addLine(editor);

        m_session.logOut();
        QVERIFY(editor.isNewWindowShown());
        QCOMPARE(m_session.answer(), SessionManager::NoAnswer);
        QVERIFY(editor.closeDialog());
        QTRY_COMPARE(m_session.answer(), SessionManager::Refuses);

        for (const bool othersAgree : {false, true}) {
            m_session.logOut();
            QVERIFY(editor.isNewWindowShown());
            editor.giveUpEdits();
            QTRY_COMPARE(m_session.answer(), SessionManager::Agrees);
            if (!othersAgree)
                m_session.cancelLogOut();
        }
        m_session.endSession();
        QCOMPARE(editor.exitCode(), 0);
    }

    /// Not even the full screen, which refuses to close, holds the session up.
    void nothingIsAskedWhereThatIsForbidden()
    {
        Editor editor;
        QVERIFY(editor.start(m_film));
        addLine(editor);
        Editor::use("key alt+Return");
        QVERIFY(editor.isNewWindowShown());
        m_session.logOut(false);
        QTRY_COMPARE(m_session.answer(), SessionManager::Agrees);
        m_session.endSession();
        QCOMPARE(editor.exitCode(), 0);
    }

    void gnomeIsRefusedBeforeTheQuestion()
    {
        QProcess daemon;
        daemon.start("dbus-daemon", {"--session", "--nofork", "--print-address"});
        QTRY_VERIFY(daemon.canReadLine());
        const QByteArray address = daemon.readLine().trimmed();
        auto bus = QDBusConnection::connectToBus(QString::fromLatin1(address), "gnome");
        GnomeSession gnome;
        GnomeClient client;
        QVERIFY(bus.registerObject("/org/gnome/SessionManager", &gnome,
                                   QDBusConnection::ExportScriptableContents));
        QVERIFY(bus.registerObject("/client", &client, QDBusConnection::ExportScriptableContents));
        QVERIFY(bus.registerService("org.gnome.SessionManager"));

        const QByteArray usualBus = qgetenv("DBUS_SESSION_BUS_ADDRESS");
        qputenv("DBUS_SESSION_BUS_ADDRESS", address);
        qputenv("XDG_CURRENT_DESKTOP", "ubuntu:GNOME");
        Editor editor;
        const bool isStarted = editor.start(m_film);
        qputenv("DBUS_SESSION_BUS_ADDRESS", usualBus);
        QVERIFY(isStarted);
        emit client.QueryEndSession(0);
        QTRY_COMPARE(client.answers, 1);

        addLine(editor);
        // The second time the question is open already.
        for (int i = 0; i < 2; ++i) {
            emit client.QueryEndSession(0);
            m_session.logOut();
            QTRY_COMPARE(m_session.answer(), SessionManager::Refuses);
            QCOMPARE(client.answers, 1);  // any other would have ended the time to refuse
        }
        QVERIFY(editor.isNewWindowShown());
        QVERIFY(editor.closeDialog());
        m_session.logOut();
        QVERIFY(editor.isNewWindowShown());
        editor.giveUpEdits();
        QCOMPARE(editor.exitCode(), 0);

        QDBusConnection::disconnectFromBus("gnome");
        daemon.kill();
        daemon.waitForFinished();
    }

private:
    static void addLine(Editor &editor)
    {
        // The picture shows before the film has quite been opened.
        QTRY_VERIFY(editor.colorAt(Editor::kNewLineButton).lightness() < 100);
        editor.click(Editor::kNewLineButton);
        QTRY_VERIFY(editor.colorAt(Editor::timeAt(1, Editor::kLowestTrack)) != QColor(Qt::white));
    }

    SessionManager m_session;
    TestMedia m_media;
    QByteArray m_film;
};

static const RegisterTest<LogOutTest> s_registered("slow");

#include "LogOutTest.moc"
