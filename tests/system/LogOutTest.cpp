#include "EditorOnScreen.h"
#include "RegisterTest.h"
#include "SessionManager.h"
#include "TestMedia.h"

using Editor = EditorOnScreen;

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
