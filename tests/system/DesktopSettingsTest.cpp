#include "EditorOnScreen.h"
#include "RegisterTest.h"
#include "TestMedia.h"

#include <QFile>
#include <QProcess>
#include <QX11Info>

#include <xcb/xcb.h>

using Editor = EditorOnScreen;

/// The finished program on desktops that tell all programs of Qt how to look.
class DesktopSettingsTest : public QObject
{
    Q_OBJECT

private slots:
    /// Its fields are drawn white whatever the desktop says, so the text must be dark. Programs
    /// that it starts look as the desktop says.
    void darkThemeIsForOtherPrograms()
    {
        const QByteArray film =
            m_media.make("film.mp4", "-f lavfi -i color=blue:s=320x180:r=5:d=30 -pix_fmt yuv420p");
        m_media.write("film.srt", "1\n00:00:02,000 --> 00:00:05,000\n██████████\n");
        m_media.write("kdeglobals", "[Colors:Button]\nBackgroundNormal=0,0,0\n"
                                    "[Colors:View]\nForegroundNormal=255,255,255\n");
        const QByteArray fileManager =
            m_media.write("xdg-open", "#!/bin/sh\nenv >\"$0.new\" && mv \"$0.new\" \"$0.env\"\n");
        QVERIFY(QFile::setPermissions(fileManager, QFile::ReadOwner | QFile::ExeOwner));

        const QByteArray folder = QFileInfo(fileManager).path().toUtf8();
        const QByteArray settings = qgetenv("XDG_CONFIG_HOME"), path = qgetenv("PATH");
        qputenv("XDG_CONFIG_HOME", folder);
        qputenv("PATH", folder + ':' + path);
        qputenv("KDE_SESSION_VERSION", "5");
        qputenv("QT_QPA_PLATFORMTHEME", "kde");
        Editor editor;
        const bool isStarted = editor.start(film);
        qputenv("XDG_CONFIG_HOME", settings);
        qputenv("PATH", path);
        qunsetenv("KDE_SESSION_VERSION");
        qunsetenv("QT_QPA_PLATFORMTHEME");
        QVERIFY(isStarted);

        const QPoint line = Editor::timeAt(3.5, Editor::kLowestTrack);
        QTRY_VERIFY(editor.colorAt(line) != QColor(Qt::white));
        editor.click(line);
        QTRY_VERIFY(editor.colorAt(kFirstLetter).lightness() < 100);

        editor.click(kOpenFolderButton);
        const QString seen = "xdg-open.env";
        QTRY_VERIFY(QFile::exists(m_media.path(seen)));
        const QByteArrayList variables = m_media.read(seen).split('\n');
        QVERIFY(variables.contains("QT_QPA_PLATFORMTHEME=kde"));
        QVERIFY(!m_media.read(seen).contains("QT_SCALE_FACTOR"));
    }

    /// A compositor without X, started from a console. There is none here, which Qt complains
    /// about.
    void withoutXWaylandIsUsed()
    {
        QProcess editor;
        start(editor, {"-u", "DISPLAY", "-u", "QT_QPA_PLATFORM", "XDG_SESSION_TYPE=tty",
                       "WAYLAND_DISPLAY=nowhere"});
        QVERIFY(editor.waitForFinished(-1));
        const QByteArray complaint = editor.readAllStandardError();
        QVERIFY2(complaint.contains("Qt platform plugin \"wayland\""), complaint);
    }

    void windowFitsTheScreen_data()
    {
        QTest::addColumn<int>("textDpi");
        QTest::addColumn<int>("freeHeight");
        QTest::addColumn<QString>("variables");
        QTest::addColumn<QSize>("size");

        // The display has 2560 x 1600 pixels, of which a panel may take some.
        const QSize usual(1041, 736), least(1000, 642);
        QTest::newRow("large text") << 144 << 1600 << "" << 2 * usual;
        QTest::newRow("largest text") << 288 << 1600 << "" << 2 * usual;
        QTest::newRow("large text and a panel") << 192 << 1352 << "" << QSize(2 * 1041, 1352);
        QTest::newRow("large text on a low screen") << 192 << 1280 << "" << usual;
        const QString plasma = "QT_AUTO_SCREEN_SCALE_FACTOR=0 QT_SCREEN_SCALE_FACTORS=";
        QTest::newRow("Plasma") << 144 << 1600 << plasma + "screen=1.25;" << QSize(1301, 920);
        QTest::newRow("Plasma, too large") << 288 << 1600 << plasma + "screen=3;" << 2 * usual;
        QTest::newRow("scales in order") << 288 << 1600 << plasma + "3;1" << 2 * usual;
        QTest::newRow("a list without Plasma")
            << 192 << 1280 << "QT_SCREEN_SCALE_FACTORS=1" << usual;
        QTest::newRow("LXQt") << 144 << 1600 << "QT_SCALE_FACTOR=1.25 GDK_SCALE=1.25"
                              << QSize(1301, 920);
        QTest::newRow("LXQt, too large")
            << 96 << 1600 << "QT_SCALE_FACTOR=3 GDK_SCALE=3" << 2 * usual;
        QTest::newRow("the user's scale") << 288 << 1600 << "QT_SCALE_FACTOR=1" << usual;
        QTest::newRow("the user's scale, too large")
            << 96 << 1600 << "QT_SCALE_FACTOR=3" << 3 * least;
        QTest::newRow("no scale") << 288 << 1600 << "QT_AUTO_SCREEN_SCALE_FACTOR=0" << usual;
    }

    /// A style that other programs have is not asked for, either: Qt would complain about this one.
    void windowFitsTheScreen()
    {
        QFETCH(int, textDpi);
        QFETCH(int, freeHeight);
        QFETCH(QString, variables);
        QFETCH(QSize, size);
        setTextDpi(textDpi);
        xcb_connection_t *display = QX11Info::connection();
        const auto root = xcb_window_t(QX11Info::appRootWindow());
        const QByteArray name = "_NET_WORKAREA";
        xcb_intern_atom_reply_t *atom = xcb_intern_atom_reply(
            display, xcb_intern_atom(display, true, name.size(), name.constData()), nullptr);
        const quint32 freeArea[] = {0, 0, 2560, quint32(freeHeight)};
        xcb_change_property(display, XCB_PROP_MODE_REPLACE, root, atom->atom, XCB_ATOM_CARDINAL, 32,
                            4, freeArea);
        free(atom);
        xcb_flush(display);

        QProcess editor;
        start(editor, variables.split(' ', Qt::SkipEmptyParts) << "QT_STYLE_OVERRIDE=unknown");
        QTRY_COMPARE(windowSize(), size);
        editor.kill();
        editor.waitForFinished();
        QVERIFY(!editor.readAllStandardError().contains("unknown"));
    }

    /// With the text, their buttons would grow until the values have no room.
    void dialogsOfQtKeepTheirSize()
    {
        const QByteArray film =
            m_media.make("film.mp4", "-f lavfi -i color=blue:s=320x180:r=5:d=30 -pix_fmt yuv420p");
        m_media.write("film.srt", "1\n00:00:02,000 --> 00:00:05,000\nText\n");
        QList<QSize> sizes;
        for (const int textDpi : {96, 192}) {
            setTextDpi(textDpi);
            Editor editor;
            qputenv("QT_AUTO_SCREEN_SCALE_FACTOR", "0");  // as Plasma does
            qputenv("QT_SCREEN_SCALE_FACTORS", "screen=1;");
            const bool isStarted = editor.start(film);
            qunsetenv("QT_AUTO_SCREEN_SCALE_FACTOR");
            qunsetenv("QT_SCREEN_SCALE_FACTORS");
            QVERIFY(isStarted);
            const QPoint line = Editor::timeAt(3.5, Editor::kLowestTrack);
            QTRY_VERIFY(editor.colorAt(line) != QColor(Qt::white));
            editor.click(line);
            editor.click(kTextColorButton);
            QVERIFY(editor.isNewWindowShown());
            sizes.append(windowSize());
            QVERIFY(editor.closeDialog());
            QCOMPARE(editor.close(), 0);
        }
        QCOMPARE(sizes.last(), sizes.first());
    }

private:
    static constexpr QPoint kFirstLetter{695, 141};
    static constexpr QPoint kOpenFolderButton{668, 708};
    static constexpr QPoint kTextColorButton{774, 202};

    /// With options and variables for `env`, which takes a path with an equals sign for another.
    static void start(QProcess &editor, const QStringList &environment)
    {
        editor.setWorkingDirectory(QCoreApplication::applicationDirPath());
        editor.start("env", environment + QStringList("./quorvale-subtitle-editor"));
    }

    static void setTextDpi(int dpi)
    {
        const QByteArray resources = "Xft.dpi:\t" + QByteArray::number(dpi) + '\n';
        xcb_change_property(QX11Info::connection(), XCB_PROP_MODE_REPLACE,
                            QX11Info::appRootWindow(), XCB_ATOM_RESOURCE_MANAGER, XCB_ATOM_STRING,
                            8, resources.size(), resources.constData());
        xcb_flush(QX11Info::connection());
    }

    static QSize windowSize()
    {
        const QByteArray geometry = Editor::use("getactivewindow getwindowgeometry --shell");
        const auto value = [&](const QByteArray &key) {
            return geometry.mid(geometry.indexOf(key) + key.size()).split('\n').first().toInt();
        };
        return {value("WIDTH="), value("HEIGHT=")};
    }

    TestMedia m_media;
};

static const RegisterTest<DesktopSettingsTest> s_registered("slow");

#include "DesktopSettingsTest.moc"
