#pragma once

#include <QApplication>
#include <QGuiApplication>
#include <QPixmap>
#include <QProcess>
#include <QRegularExpression>
#include <QScreen>
#include <QSet>
#include <QTest>

/// The finished program in the hands of a user: only keys, mouse, screen and files. Places are
/// those in its window, which begins with the same size each time.
class EditorOnScreen
{
public:
    static constexpr QPoint kOpenButton{520, 336};
    static constexpr QPoint kPicture{331, 265};
    static constexpr QPoint kSpeeds{570, 485};
    static constexpr QPoint kNewLineButton{168, 524};  // dark while it can be used
    static constexpr QPoint kTextField{841, 153};
    static constexpr QPoint kExportButton{965, 708};
    static constexpr int kRuler = 552;
    static constexpr int kLowestTrack = 656;

    /// Where a time stands while 30 seconds fill the timeline.
    static QPoint timeAt(double seconds, int y) { return {31 + int(seconds * 998 / 30), y}; }

    ~EditorOnScreen()
    {
        m_program.kill();
        m_program.waitForFinished();
    }

    /// Starts the program that lies in `folder` and opens a film in it.
    bool start(const QString &film, const QString &folder = QCoreApplication::applicationDirPath())
    {
        // Without OpenGL the window is not drawn, and with it the drivers would be reported as
        // leaks.
        QProcessEnvironment environment = QProcessEnvironment::systemEnvironment();
        environment.remove("QT_XCB_GL_INTEGRATION");
        environment.insert("ASAN_OPTIONS", "detect_leaks=0");
        m_program.setProcessEnvironment(environment);
        m_program.setProcessChannelMode(QProcess::ForwardedChannels);
        m_program.start(folder + "/quorvale-subtitle-editor", QStringList());
        // The window manager goes on naming the last window of an editor that has ended, and this
        // one's may have the same number long before it shows.
        const auto isVisible = [] {
            return !use("search --onlyvisible --name Quorvale").isEmpty();
        };
        if (!QTest::qWaitFor(isVisible, kPatienceMs) || !isNewWindowShown())
            return false;
        m_origin = m_geometry.topLeft();
        click(kOpenButton);
        if (!isNewWindowShown())
            return false;
        use("type " + film);
        use("key Return");
        return true;
    }

    qint64 processId() const { return m_program.processId(); }

    /// Has the window manager ask the window to close, and chooses that the program ends.
    bool chooseExit()
    {
        use("key alt+F4");
        const bool isAsked = isNewWindowShown();
        use("key Return");
        return isAsked;
    }

    /// The same with more clicks than needed, which come faster than the next question can be read.
    bool chooseExitHurriedly()
    {
        use("key alt+F4");
        const bool isAsked = isNewWindowShown();
        const QPoint ok = m_geometry.bottomRight() - QPoint(60, 25);
        use(QString("mousemove %1 %2 click --repeat 3 --delay 150 1").arg(ok.x()).arg(ok.y()));
        return isAsked;
    }

    /// Answers Yes to the question whether edits may be lost.
    void giveUpEdits()
    {
        // The button is grey at first, and white while the mouse is elsewhere.
        const QPoint yes = m_geometry.bottomRight() - QPoint(175, 25);
        use("mousemove 0 0");
        QTRY_COMPARE_WITH_TIMEOUT(screenColorAt(yes), QColor(Qt::white), kPatienceMs);
        use("key Left Return");
    }

    /// Exit code of a program that is about to end, or -1.
    int exitCode()
    {
        const bool ended = m_program.waitForFinished(kPatienceMs);
        return ended && m_program.exitStatus() == QProcess::NormalExit ? m_program.exitCode() : -1;
    }

    /// Ends the program while it has nothing to lose.
    int close() { return chooseExit() ? exitCode() : -1; }

    static QByteArray use(const QString &action)
    {
        QProcess xdotool;
        xdotool.start("xdotool", action.split(' '));
        xdotool.waitForFinished();
        return xdotool.readAllStandardOutput().trimmed();
    }

    /// Waits until the keyboard belongs to a window that had it never before.
    bool isNewWindowShown()
    {
        return QTest::qWaitFor(
            [this] {
                const QRect window = activeWindow();
                if (m_active.isEmpty() || m_windows.contains(m_active))
                    return false;
                m_windows.insert(m_active);
                m_geometry = window;
                return true;
            },
            kPatienceMs);
    }

    /// Exports with these keys in the dialog and waits until the program says that it is done.
    bool exportSubtitles(const QString &keys)
    {
        constexpr int kProgressWidth = 477;  // it may come and go unseen
        click(kExportButton);
        if (!isNewWindowShown())
            return false;
        use("key " + keys);
        do {
            if (!isNewWindowShown())
                return false;
        } while (m_geometry.width() == kProgressWidth);
        return closeDialog();
    }

    /// With Escape; then the keyboard is back with the main window.
    bool closeDialog()
    {
        use("key Escape");
        return QTest::qWaitFor([this] { return activeWindow().topLeft() == m_origin; },
                               kPatienceMs);
    }

    /// For the arguments of "mousemove".
    QString onScreen(const QPoint &place) const
    {
        const QPoint point = m_origin + place;
        return QString("%1 %2").arg(point.x()).arg(point.y());
    }

    void click(const QPoint &place) const
    {
        use("mousemove " + onScreen(place) + " click 1");
        // Two quick clicks would be a double click.
        QTest::qWait(QApplication::doubleClickInterval());
    }

    QColor colorAt(const QPoint &place) const { return screenColorAt(m_origin + place); }

private:
    /// Under a sanitizer and beside other work, what was typed ahead may take a minute.
    static constexpr int kPatienceMs = 180000;

    static QColor screenColorAt(const QPoint &point)
    {
        QScreen *screen = QGuiApplication::primaryScreen();
        return screen->grabWindow(0, point.x(), point.y(), 1, 1).toImage().pixelColor(0, 0);
    }

    /// Leaves its name in `m_active`, nothing when there is none.
    QRect activeWindow()
    {
        static const QRegularExpression kForm(
            "WINDOW=(\\d+)\\s+X=(\\d+)\\s+Y=(\\d+)\\s+WIDTH=(\\d+)\\s+HEIGHT=(\\d+)");
        const auto answer = kForm.match(use("getactivewindow getwindowgeometry --shell"));
        m_active = answer.captured(1);
        return {answer.captured(2).toInt(), answer.captured(3).toInt(), answer.captured(4).toInt(),
                answer.captured(5).toInt()};
    }

    QProcess m_program;
    QSet<QString> m_windows;
    QString m_active;
    QRect m_geometry;  // of the window that was shown last
    QPoint m_origin;
};
