#include "EditorOnScreen.h"
#include "RegisterTest.h"
#include "TestMedia.h"

#include <QDir>
#include <QRandomGenerator>

using Editor = EditorOnScreen;

/// A user who does whatever comes to mind, takes all of it back and does it again.
class RandomSessionTest : public QObject
{
    Q_OBJECT

private slots:
    void everythingCanBeUndoneAndRedone()
    {
        const QByteArray film =
            m_media.make("film.mp4", "-f lavfi -i color=blue:s=320x180:r=5:d=30 -pix_fmt yuv420p");
        QByteArray lines;
        for (int line = 0; line < 7; ++line)
            lines += QString("%1\n00:00:%2,000 --> 00:00:%3,000\nLine %1\n\n")
                         .arg(line + 1)
                         .arg(4 * line, 2, 10, QChar('0'))
                         .arg(4 * line + 3, 2, 10, QChar('0'))
                         .toUtf8();
        m_media.write("film.srt", lines);
        QVERIFY(m_editor.start(film));
        QTRY_VERIFY_WITH_TIMEOUT(m_editor.colorAt(Editor::timeAt(2.5, Editor::kLowestTrack)) ==
                                     QColor(243, 250, 255),
                                 30000);

        const QByteArray atFirst = exported();
        QVERIFY(atFirst.contains("Line 7"));
        for (int action = 0; action < kActions; ++action)
            Editor::use(randomAction());
        const QByteArray edited = exported();
        QVERIFY(edited != atFirst);
        pressOften("ctrl+z");
        QCOMPARE(exported(), atFirst);
        pressOften("ctrl+y");
        QCOMPARE(exported(), edited);
        QCOMPARE(m_editor.close(), 0);
    }

private:
    static constexpr int kActions = 80;

    int random(int bound) { return m_random.bounded(bound); }
    QPoint onTimeline()
    {
        return Editor::timeAt(random(300) / 10.0, Editor::kLowestTrack - random(3) / 2 * 30);
    }

    /// In the language of xdotool.
    QString randomAction()
    {
        static const QStringList kKeys{"Return", "Return",    "ctrl+b",     "ctrl+c", "ctrl+v",
                                       "Delete", "ctrl+Left", "ctrl+Right", "ctrl+z", "ctrl+y",
                                       "ctrl+a", "Up",        "Right"};
        static const QList<QPoint> kStyles{{964, 202}, {989, 202}, {1013, 202}, {771, 407},
                                           {799, 421}, {785, 435}, {850, 276},  {991, 483}};
        const auto click = [this](const QPoint &place) {
            return "mousemove " + m_editor.onScreen(place) + " click 1 ";
        };
        switch (random(6)) {
        case 0:
            return click(onTimeline()) + "key " + kKeys[random(kKeys.size())];
        case 1:
            return click(Editor::timeAt(random(30), Editor::kRuler)) + "key ctrl+b";
        case 2:
            return click(kStyles[random(kStyles.size())]).trimmed();
        case 3:
            return click(Editor::kTextField) + "type " + QChar('a' + random(26));
        case 4:
            return "key " + kKeys[random(kKeys.size())];
        default:
            return "mousemove " + m_editor.onScreen(onTimeline()) + " mousedown 1 mousemove " +
                   m_editor.onScreen(onTimeline()) + " sleep 0.02 mousemove " +
                   m_editor.onScreen(onTimeline()) + " sleep 0.02 mouseup 1";
        }
    }

    /// More often than there are steps.
    void pressOften(const QString &key)
    {
        m_editor.click({1020, 590});  // out of the text field
        Editor::use(
            QString("key --delay 2 --repeat %1 --repeat-delay 2 %2").arg(2 * kActions).arg(key));
    }

    /// The subtitles as they are now, with their styles.
    QByteArray exported()
    {
        const bool done = m_editor.exportSubtitles("Tab Down Return");  // the second format is ASS
        const QString folder = QDir::homePath() + "/Documents/Quorvale Subtitle Editor/Export/film";
        const QString number = m_exports > 0 ? QString(" (%1)").arg(m_exports) : QString();
        ++m_exports;
        QFile file(folder + number + "/film.ass");
        return done && file.open(QIODevice::ReadOnly) ? file.readAll() : QByteArray();
    }

    TestMedia m_media;
    EditorOnScreen m_editor;
    QRandomGenerator m_random{20};
    int m_exports = 0;
};

static const RegisterTest<RandomSessionTest> s_registered("asan");

#include "RandomSessionTest.moc"
