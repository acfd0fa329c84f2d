#include "RegisterTest.h"
#include "TestMedia.h"

#include <QApplication>
#include <QDir>
#include <QGuiApplication>
#include <QPixmap>
#include <QRegularExpression>
#include <QScreen>
#include <QSet>
#include <QTest>

namespace {

// Places in the window, which begins with the same size each time.
constexpr QPoint s_openButton(520, 336);
constexpr QPoint s_picture(331, 265);
constexpr QPoint s_textField(841, 153);
constexpr QPoint s_exportButton(965, 708);
constexpr int s_ruler = 552;
constexpr int s_lowestTrack = 656;

/// Where a time stands while 30 seconds fill the timeline.
QPoint timeAt(double seconds, int y)
{
    return {31 + int(seconds * 998 / 30), y};
}

}  // namespace

/// The finished program in the hands of a user: only keys, mouse, screen and files.
class EditorProgramTest : public QObject
{
    Q_OBJECT

private slots:
    void fromVideoToSubtitleFile()
    {
        const QByteArray film =
            m_media.make("film.mp4", "-f lavfi -i color=blue:s=320x180:r=5:d=30 -pix_fmt yuv420p");
        m_media.write("film.srt", "1\n00:00:02,000 --> 00:00:05,000\nKept\n\n"
                                  "2\n00:00:12,000 --> 00:00:16,000\nTaken apart\n\n"
                                  "3\n00:00:20,000 --> 00:00:22,000\nDeleted\n");
        QProcess program;
        program.setProcessChannelMode(QProcess::ForwardedChannels);
        program.start(QCoreApplication::applicationDirPath() + "/quorvale-subtitle-editor",
                      QStringList());
        QVERIFY(program.waitForStarted());
        QVERIFY(isNewWindowShown());
        m_origin = originOfActiveWindow();

        click(s_openButton);
        QVERIFY(isNewWindowShown());
        use("type " + film);
        use("key Return");
        QTRY_VERIFY_WITH_TIMEOUT(colorAt(s_picture).blue() > 200, 20000);
        QTRY_VERIFY(colorAt(timeAt(3.5, s_lowestTrack)) != QColor(Qt::white));

        click(timeAt(3.5, s_lowestTrack));
        use("key Return");  // a new line behind this one
        click(s_textField);
        use("type Typed");
        click(timeAt(14, s_lowestTrack));
        click(timeAt(14, s_ruler));
        use("key ctrl+b");
        click(timeAt(21, s_lowestTrack));
        use("key Delete");
        use("key ctrl+z");
        use("key ctrl+y");

        click(s_exportButton);
        QVERIFY(isNewWindowShown());
        use("key Return");
        QVERIFY(isNewWindowShown());  // the progress
        QVERIFY(isNewWindowShown());  // the good news
        use("key Escape");
        use("key alt+F4");
        QVERIFY(program.waitForFinished(10000));
        QCOMPARE(program.exitStatus(), QProcess::NormalExit);
        QCOMPARE(program.exitCode(), 0);

        const QString file =
            QDir::homePath() + "/Documents/Quorvale Subtitle Editor/Export/film/film.srt";
        const QString lines = m_media.run({"-i", file, "-f", "srt", "-"});
        const QRegularExpression expected("^1\n00:00:02,000 --> 00:00:05,000\nKept\n\n"
                                          "2\n00:00:05,000 --> 00:00:08,000\nTyped\n\n"
                                          "3\n00:00:12,000 --> (00:00:1[34],\\d+)\nTaken apart\n\n"
                                          "4\n\\1 --> 00:00:16,000\nTaken apart\n\n$");
        QVERIFY2(expected.match(lines).hasMatch(), qPrintable(lines));
    }

private:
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
                const QByteArray window = use("getactivewindow");
                if (window.isEmpty() || m_windows.contains(window))
                    return false;
                m_windows.insert(window);
                return true;
            },
            20000);
    }

    static QPoint originOfActiveWindow()
    {
        const auto place = QRegularExpression("X=(\\d+)\\s+Y=(\\d+)")
                               .match(use("getactivewindow getwindowgeometry --shell"));
        return {place.captured(1).toInt(), place.captured(2).toInt()};
    }

    void click(const QPoint &place) const
    {
        const QPoint point = m_origin + place;
        use(QString("mousemove %1 %2 click 1").arg(point.x()).arg(point.y()));
        // Two quick clicks would be a double click.
        QTest::qWait(QApplication::doubleClickInterval());
    }

    QColor colorAt(const QPoint &place) const
    {
        const QPoint point = m_origin + place;
        QScreen *screen = QGuiApplication::primaryScreen();
        return screen->grabWindow(0, point.x(), point.y(), 1, 1).toImage().pixelColor(0, 0);
    }

    TestMedia m_media;
    QSet<QByteArray> m_windows;
    QPoint m_origin;
};

static const RegisterTest<EditorProgramTest> s_registered("slow");

#include "EditorProgramTest.moc"
