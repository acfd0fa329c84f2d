#include "EditorOnScreen.h"
#include "RegisterTest.h"
#include "TestMedia.h"

#include <QDir>

/// From a video to its subtitle file, as a user goes.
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
        using Editor = EditorOnScreen;
        Editor editor;
        QVERIFY(editor.start(film));
        QTRY_VERIFY(editor.colorAt(Editor::kPicture).saturation() > 200);
        const QPoint firstLine = Editor::timeAt(3.5, Editor::kLowestTrack);
        QTRY_VERIFY(editor.colorAt(firstLine) != QColor(Qt::white));

        editor.click(firstLine);
        editor.click(Editor::kSpeeds);
        Editor::use("key Return");  // only closes the list
        Editor::use("key Return");  // a new line behind this one
        editor.click(Editor::kTextField);
        Editor::use("type Typed");
        editor.click(Editor::timeAt(14, Editor::kLowestTrack));
        editor.click(Editor::timeAt(14, Editor::kRuler));
        Editor::use("key ctrl+b");
        editor.click(Editor::timeAt(21, Editor::kLowestTrack));
        Editor::use("key Delete");
        Editor::use("key ctrl+z");
        Editor::use("key ctrl+y");

        QVERIFY(editor.exportSubtitles("Return"));
        QCOMPARE(editor.close(), 0);

        const QString file =
            QDir::homePath() + "/Documents/Quorvale Subtitle Editor/Export/film/film.srt";
        const QString lines = m_media.run({"-i", file, "-f", "srt", "-"});
        const QRegularExpression expected("^1\n00:00:02,000 --> 00:00:05,000\nKept\n\n"
                                          "2\n00:00:05,000 --> 00:00:08,000\nTyped\n\n"
                                          "3\n00:00:12,000 --> (00:00:1[34],\\d+)\nTaken apart\n\n"
                                          "4\n\\1 --> 00:00:16,000\nTaken apart\n\n$");
        QVERIFY2(expected.match(lines).hasMatch(), qPrintable(lines));
    }

    void noUnexportedLineIsLostWithoutAQuestion()
    {
        using Editor = EditorOnScreen;
        Editor editor;
        QVERIFY(editor.start(
            m_media.make("new.mp4", "-f lavfi -i color=blue:s=320x180:r=5:d=30 -pix_fmt yuv420p")));
        // The picture shows before the film has quite been opened.
        QTRY_VERIFY(editor.colorAt(Editor::kNewLineButton).lightness() < 100);
        editor.click(Editor::kNewLineButton);
        const QPoint newLine = Editor::timeAt(1, Editor::kLowestTrack);
        QTRY_VERIFY(editor.colorAt(newLine) != QColor(Qt::white));

        QVERIFY(editor.chooseExit());
        QVERIFY(editor.isNewWindowShown());
        QVERIFY(editor.closeDialog());
        QVERIFY(editor.chooseExitHurriedly());
        QVERIFY(editor.isNewWindowShown());
        editor.giveUpEdits();
        QCOMPARE(editor.exitCode(), 0);
    }

    /// The font that comes with the program stands in then, whatever family a line asks for.
    void linesShowWithoutAnyFontOfTheSystem()
    {
        const QByteArray film =
            m_media.make("bare.mp4", "-f lavfi -i color=blue:s=320x180:r=5:d=30 -pix_fmt yuv420p");
        m_media.write("bare.ass",
                      "[Script Info]\nScriptType: v4.00+\nPlayResX: 320\nPlayResY: 180\n"
                      "[V4+ Styles]\nFormat: Name, Fontname, Fontsize, PrimaryColour, "
                      "Alignment\nStyle: Middle,Arial,90,&H0000FF,5\n[Events]\n"
                      "Format: Start, End, Style, Text\n"
                      "Dialogue: 0:00:00.00,0:00:30.00,Middle,███\n");
        qputenv("FONTCONFIG_FILE",
                m_media.write("fonts.conf", "<fontconfig><dir>/none</dir></fontconfig>"));
        EditorOnScreen editor;
        const bool isStarted = editor.start(film);
        qunsetenv("FONTCONFIG_FILE");
        QVERIFY(isStarted);
        const auto isRed = [&editor] {
            const QColor color = editor.colorAt(EditorOnScreen::kPicture);
            return color.red() > 200 && color.blue() < 50;
        };
        QTRY_VERIFY(isRed());
    }

private:
    TestMedia m_media;
};

static const RegisterTest<EditorProgramTest> s_registered("slow");

#include "EditorProgramTest.moc"
