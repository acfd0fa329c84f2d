#include "AnalySubtitleInfo.h"
#include "RegisterTest.h"
#include "SubtitleFileReader.h"
#include "SubtitleTestTools.h"

#include <QRandomGenerator>
#include <QSignalSpy>
#include <QTemporaryDir>
#include <QTest>

#include <sys/stat.h>

using SubtitleTestTools::described;
using SubtitleTestTools::line;

/// Subtitle files as they are found in the wild.
class SubtitleReadTest : public QObject
{
    Q_OBJECT

private slots:
    void srt_data();
    void srt();
    void srtStyles_data();
    void srtStyles();
    void rowStarts_data();
    void rowStarts();
    void assRowStarts_data();
    void assRowStarts();
    void lrc_data();
    void lrc();
    void assStyles();
    void assSections();
    void assTags_data();
    void assTags();
    void sideMargins_data();
    void sideMargins();
    void legacyStyles();
    void encodings_data();
    void encodings();
    void patchedFiles_data();
    void patchedFiles();
    void unreadableFiles();
    void limits();
    void readerThread();
    void rows();

private:
    QBaseSubtitleInfo assLine(const QString &text, const QString &header = QString());
    QTemporaryDir m_folder;
};

void SubtitleReadTest::srt_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<QStringList>("lines");
    const QString t1 = "00:00:01,000 --> 00:00:02,000\n";
    const QString t2 = "00:00:03,000 --> 00:00:04,000\n";
    const auto row = [](const char *name, const QString &text, const QStringList &lines) {
        QTest::newRow(name) << text << lines;
    };
    row("plain", "1\n" + t1 + "a\nb\n\n2\n" + t2 + "c\n", {"1000+1000|a/b", "3000+1000|c"});
    row("no numbers", t1 + "a\n\n" + t2 + "b", {"1000+1000|a", "3000+1000|b"});
    row("wrong numbers", "7\n" + t1 + "a\n\n7\n" + t2 + "b", {"1000+1000|a", "3000+1000|b"});
    row("no blank line", "1\n" + t1 + "a\n2\n" + t2 + "b", {"1000+1000|a", "3000+1000|b"});
    row("no blank line and a number left out",
        "1\n" + t1 + "a\n2\n" + t2 + "b\n4\n" + t1 + "c\n5\n" + t2 + "d",
        {"1000+1000|a", "3000+1000|b/4", "1000+1000|c", "3000+1000|d"});
    row("no blank line and no number before one cue",
        "1\n" + t1 + "a\n" + t2 + "b\n3\n" + t1 + "c\n4\n" + t2 + "d",
        {"1000+1000|a", "3000+1000|b", "1000+1000|c", "3000+1000|d"});
    row("numbers in texts without a count", t1 + "a\n7\n" + t2 + "b\n8\n" + t1 + "c",
        {"1000+1000|a/7", "3000+1000|b/8", "1000+1000|c"});
    row("a year as text", "1\n" + t1 + "1984\n\n2\n" + t2 + "1985\n",
        {"1000+1000|1984", "3000+1000|1985"});
    row("a year before a cue without gap", "1\n" + t1 + "in\n1984\n" + t2 + "b",
        {"1000+1000|in/1984", "3000+1000|b"});
    row("blank lines inside", "1\n" + t1 + "\na\n\nb\n\n\n2\n" + t2 + "c",
        {"1000+1000|a//b", "3000+1000|c"});
    row("empty text", "1\n" + t1 + "\n2\n" + t2 + "\n", {"1000+1000|", "3000+1000|"});
    row("other time formats", "0:0:1.5 -> 0:0:2,25 X1:10 X2:20\na\n\n00:03:500 --> 00:04\nb\n",
        {"1500+750|a", "3500+500|b"});
    const auto timed = [&](const char *times, const QStringList &read) {
        row(times, "1\n" + t1 + "a\n\n2\n" + times + "\nb\n\n3\n00:00:09,000 --> 00:00:10,000\nc",
            QStringList("1000+1000|a") + read + QStringList("9000+1000|c"));
    };
    for (const char *plain :
         {"00:00:003,000 --> 00:00:04,000", "00:00:03,000 --> 00:00:004,000",
          "00:00:03,000 - > 00:00:04,000", "00.00.03.000 – 00.00.04.000",
          "００：００：０３．０００　－－＞　００：００：０４．０００",
          "００：００：０３、０００　ーー＞　００：００：０４。０００",
          "00： 00： 03，000 --》 00： 00： 04，000", "۰۰:۰۰:۰۳٫۰۰۰ --> ۰۰:۰۰:۰۴٫۰۰۰",
          "۰۰:۰۰:۰۳٬۰۰۰ -> ۰۰:۰۰:۰۴٬۰۰۰", "\u200F٠٠:٠٠:٠٣،٠٠٠\u00A0--> ٠٠:٠٠:٠٤،٠٠٠"})
        timed(plain, {"3000+1000|b"});
    for (const char *endless : {"00:00:03,000 -->", "00:00:03,000", "00,00,03,000"})
        timed(endless, {"3000+3000|b"});
    for (const char *unclear : {"00:00:0x,000 --> 00:00:04,000", "-00:00:03,000 --> 00:00:04,000",
                                "00:00:03,000 --> 00:00:104,000", "NaN:NaN --> NaN:NaN"})
        timed(unclear, {});
    row("unclear times without a number", t1 + "a\n00:00:-3,000 --> 00:00:04,000\nb",
        {"1000+1000|a"});
    row("times that are text", t1 + "00:00:10,000\n12:00 - 13:00\n10:30:00 -> lunch\n\n5\na --> b",
        {"1000+1000|00:00:10,000/12:00 - 13:00/10:30:00 -> lunch//5/a --> b"});
    row("numbers that are text", t1 + "1,2,3,4 - 5,6,7,8\n10.0.0.1 -> 10.0.0.9\n1,2,3,4 ->",
        {"1000+1000|1,2,3,4 - 5,6,7,8/10.0.0.1 -> 10.0.0.9/1,2,3,4 ->"});
    row("times of day below a number", t1 + "1998\n10:30, 11:45", {"1000+1000|1998/10:30, 11:45"});
    row("counting below a number",
        "4\n" + t1 + "5\n4,3,2,1\n\n5\n" + t2 + "５\n４，３，２，１\n\n6\n" + t1 + "٥\n٤،٣،٢،١",
        {"1000+1000|5/4,3,2,1", "3000+1000|５/４，３，２，１", "1000+1000|٥/٤،٣،٢،١"});
    row("numbers as texts without gaps and a count", t1 + "2\n" + t2 + "２\n" + t1 + "۲",
        {"1000+1000|2", "3000+1000|２", "1000+1000|۲"});
    row("a count in other digits", "1\n" + t1 + "a\n２\n" + t2 + "b\n۳\n" + t1 + "c",
        {"1000+1000|a", "3000+1000|b", "1000+1000|c"});
    row("header before", "WEBVTT\n\nNOTE x\n\n" + t1 + "a", {"1000+1000|a"});
    row("end before start", "1\n00:00:05,000 --> 00:00:04,000\na", {"5000+3000|a"});
    row("beyond the timeline", t1 + "a\n\n600:00:00,000 --> 600:00:01,000\nb", {"1000+1000|a"});
    row("brackets that are text", t1 + "<laughs> a < b {c} <i think so> &amp;",
        {"1000+1000|<laughs> a < b {c} <i think so> &amp;"});
    row("no-break space for an empty line", t1 + QString("a\n\u00A0\nb\u00A0c"),
        {QString("1000+1000|a//b\u00A0c")});
    row("no-break space below a text", t1 + QString("a\n\u00A0\n\n") + t2 + QString("\u00A0"),
        {QString("1000+1000|a/\u00A0"), "3000+1000|"});
    row("only white space", "\n \n", {});
    row("no cue", "Dear reader,\nthis is a letter.", {"failed"});
}

void SubtitleReadTest::srt()
{
    QFETCH(QString, text);
    QFETCH(QStringList, lines);
    SubtitleFileData data;
    const auto result = SubtitleFileReader::readText(text, SUBTITLE_SRT, data);
    QCOMPARE(result == SubtitleFileReader::ReadOk ? described(data.lines) : QStringList("failed"),
             lines);
    QVERIFY(!data.hasScript);
}

void SubtitleReadTest::srtStyles_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<QBaseSubtitleInfo>("expected");
    const auto row = [](const char *text, const QString &plain,
                        const std::function<void(QBaseSubtitleInfo &)> &change) {
        QBaseSubtitleInfo expected = line(plain, 1000, 1000);
        change(expected);
        QTest::newRow(text) << text << expected;
    };
    row("<i>all of it</i>", "all of it", [](auto &l) { l.italic = 1; });
    row("one <i>word</i> of many", "one word of many", [](auto &) {});
    row("<i>one</ i> word", "one word", [](auto &) {});
    row("<I>a</i><b><u>unclosed</B> text", "aunclosed text",
        [](auto &l) { l.bold = l.underline = 1; });
    row("<b>x<font color=\"#F80\" face='DejaVu Sans' size=45>y</b>yyy</font></font></s><br/>",
        "xyyyy\n", [](auto &l) {
            l.fontColor = 0xFFFF8800;
            l.fontFamily = "DejaVu Sans";
            l.setFontSize(40);
        });
    row("<font color=lime size=4>a</font>", "a", [](auto &l) { l.fontColor = 0xFF00FF00; });
    row("<font color=00FF00><font color=nonsense>a", "a",
        [](auto &l) { l.fontColor = 0xFF00FF00; });
    row("{\\an8}<i>top</i>", "top", [](auto &l) {
        l.alignment = 8;
        l.italic = 1;
    });
    row("{\\pos(96,72)}there", "there", [](auto &l) {
        l.useAlignment = false;
        l.posX = l.posY = 0.25;
        l.posAnchor = 2;
    });
    row("{\\b1}open", "open", [](auto &l) { l.bold = 1; });
    row("a {\\b1 b", "a {\\b1 b", [](auto &) {});
}

void SubtitleReadTest::srtStyles()
{
    QFETCH(QString, text);
    QFETCH(QBaseSubtitleInfo, expected);
    SubtitleFileData data;
    QCOMPARE(SubtitleFileReader::readText("1\n00:00:01,000 --> 00:00:02,000\n" + text, SUBTITLE_SRT,
                                          data),
             SubtitleFileReader::ReadOk);
    SubtitleTestTools::compare(data.lines.at(0), expected);
}

void SubtitleReadTest::rowStarts_data()
{
    QTest::addColumn<QStringList>("texts");
    QTest::addColumn<bool>("beginsAtLeft");
    const auto row = [](const char *name, const QStringList &texts, bool beginsAtLeft) {
        QTest::newRow(name) << texts << beginsAtLeft;
    };
    row("English", {".Hello", "?"}, false);
    row("marks behind", {"שלום.", "שלום", ",שלום,"}, false);
    row("marks in front", {".שלום", "מה שלומך", "שלום.\n!שלום\n?מה"}, true);
    row("beside English", {"Hello.\n.שלום", "Hello.", "Hello."}, true);
    row("sentences that go on", {"...שלום", "...שלום", "שלום."}, false);
    row("a single one goes on", {"...שלום", "שלום"}, false);
    row("dots as one sign", {"…שלום", "…שלום", "שלום"}, true);
    row("sentences that break off, marks in front", {"...שלום", "...שלום", "שלום"}, true);
    row("dots do not outweigh a mark", {".שלום", "שלום...", "שלום..."}, true);
    row("sentences cut off", {"שלום-", "שלום", "שלום -"}, false);
    row("dialogues", {"- שלום\n- שלום-", "- שלום-\n– שלום"}, false);
    row("dialogues, marks in front", {"שלום\nשלום -", "שלום –\nשלום–"}, true);
    row("Arabic marks", {"،مرحبا", "مرحبا؟"}, true);
}

/// Files of lines alone do not say for which players they were written.
void SubtitleReadTest::rowStarts()
{
    QFETCH(QStringList, texts);
    QFETCH(bool, beginsAtLeft);
    QString file;
    for (const QString &text : texts)
        file += "00:00:01,000 --> 00:00:02,000\n" + text + "\n\n";
    SubtitleFileData data;
    QCOMPARE(SubtitleFileReader::readText(file, SUBTITLE_SRT, data), SubtitleFileReader::ReadOk);
    QCOMPARE(int(data.lines.size()), texts.size());
    for (const QBaseSubtitleInfo &line : data.lines)
        QCOMPARE(line.beginsAtLeft, beginsAtLeft);
}

void SubtitleReadTest::assRowStarts_data()
{
    QTest::addColumn<QStringList>("lines");  // style, text
    QTest::addColumn<bool>("otherBeginsAtLeft");
    QTest::newRow("no style") << QStringList{"None,שלום"} << false;
    QTest::newRow("no marks") << QStringList{"Left,שלום"} << false;
    QTest::newRow("marks behind") << QStringList{"Left,שלום."} << false;
    QTest::newRow("marks in front") << QStringList{"Left,.שלום", "Left,שלום"} << true;
    QTest::newRow("both kinds") << QStringList{"Left,.שלום", "First letter,שלום"} << false;
}

/// The style says it of Hebrew lines, and their marks of lines that may be translated later.
void SubtitleReadTest::assRowStarts()
{
    QFETCH(QStringList, lines);
    QString file = "[V4+ Styles]\nFormat: Name, Encoding\nStyle: Left,1\nStyle: First letter,-1\n"
                   "[Events]\nFormat: Start, End, Style, Text\n";
    for (const QString &line : lines + QStringList{"First letter,OK", "Left,OK"})
        file += "Dialogue: 0:00:01.00,0:00:02.00," + line + "\n";
    SubtitleFileData data;
    QCOMPARE(SubtitleFileReader::readText(file, SUBTITLE_ASS, data), SubtitleFileReader::ReadOk);
    QCOMPARE(int(data.lines.size()), lines.size() + 2);
    for (int i = 0; i < lines.size(); ++i)
        QCOMPARE(data.lines[i].beginsAtLeft, !lines.at(i).startsWith("First letter"));
    for (int i = lines.size(); i < lines.size() + 2; ++i)
        QTEST(data.lines[i].beginsAtLeft, "otherBeginsAtLeft");
}

void SubtitleReadTest::lrc_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<QStringList>("lines");
    const auto row = [](const char *name, const QString &text, const QStringList &lines) {
        QTest::newRow(name) << text << lines;
    };
    row("two times on a line", "[ti:x]\n[00:01.00][00:05.00]a\n[00:03.50] b\n",
        {"1000+2500|a", "3500+1500|b", "5000+3000|a"});
    row("offset at the end", "[00:01.00]a\n[00:02.00]b\n[00:00.20]c\n[offset:+500]",
        {"0+500|c", "500+1000|a", "1500+3000|b"});
    row("2 and 3 digits, other separators, long songs",
        "[00:01:5]a\n[00:02,25]b\n[75:00.125]c\n"
        "[01:16:00.00]d\n[00:03]e",
        {"1500+750|a", "2250+750|b", "3000+4497125|e", "4500125+59875|c", "4560000+3000|d"});
    row("empty text ends", "[00:01.00]a\n[00:02.00]\n[00:09.00]<00:09.00>b <00:09.50>c",
        {"1000+1000|a", "9000+3000|b c"});
    row("same time twice", "[00:01.00]a\n[00:01.00]b\n[00:02.00]", {"1000+1000|a", "1000+1000|b"});
    row("brackets that are text", "[00:01.00][Chorus] <3", {"1000+3000|[Chorus] <3"});
    row("metadata only", "[ti:x]\n[ar:y]", {"failed"});
}

void SubtitleReadTest::lrc()
{
    QFETCH(QString, text);
    QFETCH(QStringList, lines);
    SubtitleFileData data;
    const auto result = SubtitleFileReader::readText(text, SUBTITLE_LRC, data);
    QCOMPARE(result == SubtitleFileReader::ReadOk ? described(data.lines) : QStringList("failed"),
             lines);
}

void SubtitleReadTest::assStyles()
{
    const QString text = R"([Script Info]
; a comment
ScriptType: v4.00+
PlayResY: 1080
PlayResX: 1920
Timer: 99,5000
Collisions: Reverse

[V4+ Styles]
Format: Name, Fontname, Fontsize, PrimaryColour, SecondaryColour, OutlineColour, BackColour, Bold, Italic, Underline, StrikeOut, ScaleX, ScaleY, Spacing, Angle, BorderStyle, Outline, Shadow, Alignment, MarginL, MarginR, MarginV, Encoding
Style: *Default,Old,10,&H0,&H0,&H0,&H0,0,0,0,0,100,100,0,0,1,1,0,2,0,0,0,1
Style: Default,DejaVu Sans,84.375,&H80FF8040,&H0,&H000000FF,&HFF000000,-1,1,0,0,50,100,0,30,1,7.5,3,6,192,96,108,1
Style: **Box,Arial,45,&H0,&H0,&H00102030,&H40000000,0,0,0,0,100,100,0,0,3,2,0,2,0,0,0,1
Style: BackBox,Arial,45,&H0,&H0,&H00102030,&H40000000,0,0,0,0,100,100,0,0,4,2,0,2,0,0,0,1
Style: broken,1

[Events]
Format: Layer, Start, End, Style, Name, MarginL, MarginR, MarginV, Effect, Text
Dialogue: 1,0:00:01.00,0:00:02.50,Default,someone,0,0,0,,one, two
Comment: 0,0:00:01.00,0:00:02.50,Default,,0,0,0,,no
Dialogue: 0,0:00:01.00,0:00:02.00,Missing,,0,192,540,,margins
Dialogue: 0,0:00:03.00,0:00:04.00,Box,,0,0,0,,a
Dialogue: 0,0:00:03.00,0:00:04.00,BackBox,,0,0,0,,b
Dialogue: 0,nothing,0:00:04.00,BackBox,,0,0,0,,c
)";
    SubtitleFileData data;
    QCOMPARE(SubtitleFileReader::readText(text, SUBTITLE_ASS, data), SubtitleFileReader::ReadOk);
    QCOMPARE(described(data.lines), QStringList({"1000+1000|margins", "1000+1500|one, two",
                                                 "3000+1000|a", "3000+1000|b"}));
    QVERIFY(data.hasScript);
    QCOMPARE(data.script.scriptType, QString("v4.00+"));
    QCOMPARE(data.script.collisions, QString("Reverse"));
    QCOMPARE(data.script.playResX, 1920);
    QCOMPARE(data.script.playResY, 1080);
    QCOMPARE(data.script.timer, 99.5);

    QBaseSubtitleInfo expected = line("one, two", 1000, 1500);
    expected.layer = 1;
    expected.fontFamily = "DejaVu Sans";
    expected.scaleX = 31.25;
    expected.fontSize = 10;
    expected.scaleY = 62.5;
    expected.fontColor = 0x7F4080FF;
    expected.outlineColor = 0xFFFF0000;
    expected.backColor = 0;
    expected.bold = expected.italic = 1;
    expected.angle = 330;
    expected.outlineWidth = 4;
    expected.alignment = 6;
    expected.marginH = 0.05;
    expected.marginV = 0.1;
    SubtitleTestTools::compare(data.lines[1], expected);
    QCOMPARE(data.lines[0].marginH, 0.1);
    QCOMPARE(data.lines[0].marginV, 0.5);
    QCOMPARE(data.lines[2].boxColor, 0xFF302010u);
    QCOMPARE(data.lines[2].outlineColor, 0xFF302010u);
    QCOMPARE(data.lines[3].boxColor, 0xBF000000u);
    QCOMPARE(data.lines[3].outlineColor, 0xFF302010u);
}

void SubtitleReadTest::assSections()
{
    const auto read = [](const QString &text, SubtitleFileData &data) {
        return SubtitleFileReader::readText(text, SUBTITLE_ASS, data);
    };
    const QString events = "[events]\nDialogue: 0,0:00:01.00,0:00:02.00,,,0,0,0,,a\n";
    SubtitleFileData data;
    // The resolution may be missing, halved or nonsense, and stand behind everything else.
    const QVector<std::pair<QString, QSize>> resolutions = {
        {"", {384, 288}},
        {"PlayResX: 640", {640, 480}},
        {"PlayResX: 1280", {1280, 1024}},
        {"PlayResY: 1024", {1280, 1024}},
        {"PlayResX: -5\nPlayResY: 99999999999", {384, 288}},
    };
    for (const auto &resolution : resolutions) {
        QCOMPARE(read(events + "[Script Info]\n" + resolution.first, data),
                 SubtitleFileReader::ReadOk);
        QCOMPARE(QSize(data.script.playResX, data.script.playResY), resolution.second);
    }
    QCOMPARE(read("[Script Info]\n[V4+ Styles]\n[Events]\nFormat: Start, Text\n", data),
             SubtitleFileReader::ReadOk);
    QVERIFY(data.lines.empty());
    QCOMPARE(read("[Script Info]\n[V4+ Styles]\n", data), SubtitleFileReader::ReadFailed);
    QCOMPARE(read("[Events]\nDialogue: x\nDialogue: y,z,,,,,,,,", data),
             SubtitleFileReader::ReadFailed);
    QCOMPARE(read("[Events]\nFormat: End, Start, Text\nDialogue: 0:00:02.00,0:00:01.00,a,b", data),
             SubtitleFileReader::ReadOk);
    QCOMPARE(described(data.lines), QStringList("1000+1000|a,b"));
}

QBaseSubtitleInfo SubtitleReadTest::assLine(const QString &text, const QString &header)
{
    SubtitleFileData data;
    const auto result = SubtitleFileReader::readText(
        "[Script Info]\nPlayResX: 100\nPlayResY: 100\n" + header +
            "\n[V4+ Styles]\n"
            "Style: Default,Arial,20,&H00FFFFFF,&H0,&H0,&H0,0,0,0,0,100,100,0,0,1,1,0,2,0,0,0,1\n"
            "Style: Sign,Arial,20,&H000000FF,&H0,&H0,&H0,0,-1,0,0,100,100,0,0,1,1,0,2,0,0,0,1\n"
            "[Events]\nDialogue: 0,0:00:01.00,0:00:02.00,Default,,0,0,0,," +
            text,
        SUBTITLE_ASS, data);
    if (result != SubtitleFileReader::ReadOk)
        return line("failed", 0, 0);
    return data.lines.empty() ? line("dropped", 0, 0) : data.lines.front();
}

void SubtitleReadTest::assTags_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<QString>("plain");
    QTest::addColumn<QString>("member");  // what is looked at
    QTest::addColumn<double>("value");
    const auto row = [](const char *text, const char *plain, const char *member = "",
                        double value = 0) {
        QTest::newRow(text) << text << QString::fromUtf8(plain) << member << value;
    };
    row("a\\Nb\\nc\\hd", "a\nb c\u00A0d");
    row("{\\q2}a\\nb", "a\nb");
    row("\\{x\\} \\k {comment}y { z", "{x} \\k y { z");
    row("C:\\\u2060new", "C:\\new");
    row("{\\p1}m 0 0 l 9 9{\\p0}", "dropped");
    row("{\\p1}m 0 0 l 9 9{\\p0}text", "text");
    row("{\\b700}a", "a", "bold", 1);
    row("{\\b400}a", "a", "bold", 0);
    row("{\\be1\\blur2\\bord3}a", "a", "outlineWidth", 3 * 5.76);
    row("{\\blur2\\be1}a", "a", "bold", 0);
    row("a{\\i1}bcd{\\i0}e", "abcde", "italic", 1);
    row("ab{\\i1}cd", "abcd", "italic", 0);
    row("{\\t(0,500,\\i1\\fs99)\\clip(1,1,2,2)}a", "a", "italic", 0);
    row("{\\fs40}a", "a", "scaleY", 320);
    row("{\\fs+5}a", "a", "scaleY", 240);
    row("{\\fs40\\fs}a", "a", "scaleY", 160);
    row("{\\fscx50}a", "a", "scaleX", 80);
    row("{\\fscx50}a", "a", "scaleY", 160);
    row("{\\fsp5\\fs-999999999}a", "a", "scaleX", 3.125);
    row("{\\c&H0000FF&}a", "a", "fontColor", 0xFFFF0000);
    row("{\\1c00FF00}a", "a", "fontColor", 0xFF00FF00);
    row("{\\alpha&H80&}a", "a", "fontColor", 0x7FFFFFFF);
    row("{\\3a&HFF&\\3c&HFFFFFF&}a", "a", "outlineColor", 0x00FFFFFF);
    row("{\\rSign}a", "a", "fontColor", 0xFFFF0000);
    row("{\\r**Sign}a", "a", "fontColor", 0xFFFF0000);
    row("{\\rSign\\r}a", "a", "fontColor", 0xFFFFFFFF);
    row("{\\an9\\an1}a", "a", "alignment", 9);
    row("{\\a6}a", "a", "alignment", 8);
    row("{\\an0\\an5}a", "a", "alignment", 5);
    row("{\\frz30}a{\\fr10}b", "ab", "angle", 330);
    row("{\\frz-90}a", "a", "angle", 90);
    row("{\\an5\\pos(25,50)\\pos(1,1)}a", "a", "posX", 0.25);
    row("{\\pos(25,50)\\an5}a", "a", "posAnchor", 5);
    row("{\\move(25,50,90,90)}a", "a", "posY", 0.5);
    row("{\\pos(999999,0)}a", "a", "posX", 98);
    row("{\\pos(1)}a", "a", "posX", -100);
}

void SubtitleReadTest::assTags()
{
    QFETCH(QString, text);
    QFETCH(QString, plain);
    QFETCH(QString, member);
    QFETCH(double, value);
    const QBaseSubtitleInfo line = assLine(text);
    QCOMPARE(line.text, plain);
    if (member.isEmpty())
        return;
    const QHash<QString, double> members = {
        {"bold", line.bold},
        {"italic", line.italic},
        {"scaleX", line.scaleX},
        {"scaleY", line.scaleY},
        {"fontColor", line.fontColor},
        {"outlineColor", line.outlineColor},
        {"outlineWidth", line.outlineWidth},
        {"alignment", line.alignment},
        {"angle", line.angle},
        {"posX", line.posX},
        {"posY", line.posY},
        {"posAnchor", line.posAnchor},
    };
    QVERIFY(members.contains(member));
    QCOMPARE(members.value(member), value);
}

void SubtitleReadTest::sideMargins_data()
{
    QTest::addColumn<int>("wrapStyle");
    QTest::addColumn<QString>("ofStyle");  // left, right
    QTest::addColumn<QString>("ofEvent");
    QTest::addColumn<QString>("tag");
    QTest::addColumn<double>("margin");
    const auto row = [](const char *name, const char *ofStyle, const char *ofEvent, const char *tag,
                        double margin, int wrapStyle = 0) {
        QTest::newRow(name) << wrapStyle << QString(ofStyle) << QString(ofEvent) << QString(tag)
                            << margin;
    };
    row("centred", "10,50", "0,0", "", 0.3);
    row("centred, one of the event", "10,50", "0000,0020", "", 0.15);
    row("centred, beyond the left edge", "-20,60", "0,0", "", 0.2);
    row("centred, wider than the picture", "0,0", "150,90", "", 1.0);
    row("centred, rows are not broken", "50,10", "0,0", "", 0.1, 2);
    row("left", "10,50", "0,20", "{\\an1}", 0.1);
    row("right", "10,50", "20,0", "{\\an9}", 0.5);
}

void SubtitleReadTest::sideMargins()
{
    QFETCH(int, wrapStyle);
    QFETCH(QString, ofStyle);
    QFETCH(QString, ofEvent);
    QFETCH(QString, tag);
    SubtitleFileData data;
    QCOMPARE(SubtitleFileReader::readText(
                 "[Script Info]\nPlayResX: 100\nPlayResY: 100\nWrapStyle: " +
                     QString::number(wrapStyle) +
                     "\n[V4+ Styles]\nFormat: Name, MarginL, MarginR\nStyle: Default," + ofStyle +
                     "\n[Events]\nFormat: Start, End, MarginL, MarginR, Text\n" +
                     "Dialogue: 0:00:01.00,0:00:02.00," + ofEvent + "," + tag + "a",
                 SUBTITLE_ASS, data),
             SubtitleFileReader::ReadOk);
    QTEST(data.lines.at(0).marginH, "margin");
}

void SubtitleReadTest::legacyStyles()
{
    SubtitleFileData data;
    QCOMPARE(
        SubtitleFileReader::readText(
            "[Script Info]\nScriptType: v4.00\nPlayResY: 576\n[V4 Styles]\n"
            "Format: Name, Fontname, Fontsize, PrimaryColour, SecondaryColour, TertiaryColour, "
            "BackColour, Bold, Italic, BorderStyle, Outline, Shadow, Alignment, MarginL, "
            "MarginR, MarginV, AlphaLevel, Encoding\n"
            "Style: Top,Arial,45,&HFF00FFFF,0,65535,255,-1,0,1,2,0,6,0,0,0,51,1\n[Events]\n"
            "Format: Marked, Start, End, Style, Name, MarginL, MarginR, MarginV, Effect, Text\n"
            "Dialogue: Marked=0,0:00:01.00,0:00:02.00,Top,,0000,0000,0000,,a",
            SUBTITLE_ASS, data),
        SubtitleFileReader::ReadOk);
    QCOMPARE(data.script.scriptType, QString("v4.00+"));
    QBaseSubtitleInfo expected = line("a", 1000, 1000);
    expected.fontFamily = "Arial";
    expected.fontColor = 0xCCFFFF00;
    expected.outlineColor = 0xCCFF0000;
    expected.backColor = 0xCCFF0000;
    expected.bold = 1;
    expected.alignment = 8;
    expected.marginV = 0;
    SubtitleTestTools::compare(data.lines.at(0), expected);
}

void SubtitleReadTest::encodings_data()
{
    QTest::addColumn<QByteArray>("mark");
    QTest::addColumn<QString>("text");
    const QString german = "Die Tür fällt ins Schloss.\nÜber allen Gipfeln ist Ruh, hörst du?";
    const QString russian = "Здравствуйте, меня зовут Иван.\nКуда мы сегодня пойдём вечером?";
    const QString chinese = "你好，我们今天去哪里吃饭？\n他说这个地方的菜非常好吃。";
    const QString taiwanese = "你好，我們今天去哪裡吃飯？\n他說這個地方的菜非常好吃。";
    const QString japanese =
        "こんにちは、今日はどこへ行きますか。\nこの店の料理はとても美味しいです。";
    const QString korean = "안녕하세요, 오늘은 어디로 갈까요?\n이 식당의 음식은 정말 맛있습니다.";
    QTest::newRow("UTF-8") << QByteArray() << german + russian + korean;
    QTest::newRow("UTF-8 with mark") << QByteArray("\xEF\xBB\xBF") << chinese + russian;
    QTest::newRow("UTF-16LE") << QByteArray() << german;
    QTest::newRow("UTF-16BE") << QByteArray("\xFE\xFF") << chinese;
    QTest::newRow("UTF-32LE") << QByteArray("\xFF\xFE\0\0", 4) << chinese;
    QTest::newRow("GB18030") << QByteArray() << chinese;
    QTest::newRow("BIG5") << QByteArray() << taiwanese;
    QTest::newRow("SHIFT_JIS") << QByteArray() << japanese;
    QTest::newRow("EUC-KR") << QByteArray() << korean;
    QTest::newRow("WINDOWS-1251") << QByteArray() << russian;
    QTest::newRow("WINDOWS-1252") << QByteArray() << german;
    QTest::newRow("UTF-32BE") << QByteArray("\0\0\xFE\xFF", 4) << chinese;
    const auto unmarked = [](const char *name, const QString &text) {
        QTest::newRow(name) << QByteArray() << text;
    };
    unmarked("UTF-16LE Chinese", "一个人，一天，一次。");
    unmarked("UTF-16BE Chinese", chinese.repeated(4));
    unmarked("WINDOWS-1252 names", "We met in Tromsø.\nHerr König is here.");
    const QString english = QString("What is it that you want to do?\n").repeated(30);
    unmarked("WINDOWS-1252 one name", english + "Søren! Søren!");
    unmarked("WINDOWS-1251 one line", english + "Спасибо.");
    unmarked("WINDOWS-1252 Italian", "Non è così, può darsi.");
    unmarked("WINDOWS-1250 Romanian", "El a spus: „Mulţumesc, ştiu că aşa este în ţară”.");
    unmarked("WINDOWS-1250 Polish", "Są tam, mają pieniądze.");
    unmarked("WINDOWS-1251 short", "Я не знаю.");
    unmarked("WINDOWS-1253", "Άσε με, δεν ξέρω πού είναι.");
    unmarked("WINDOWS-1254", "Bu akşam dışarı çıkacağım.");
    unmarked("WINDOWS-1255", "אני לא יודע איפה הוא.");
    unmarked("WINDOWS-1256", "لا أعرف أين هو الآن.");
    unmarked("WINDOWS-1257", "Jis pasakė: „Ačiū, aš žinau“.\nEikime į lauką…");
    unmarked("GBK short", "谢谢你。");
    unmarked("IBM852",
             QString("Příliš mnoho lidí říká, že to není možné.\n").repeated(20) + "Ano.");
    unmarked("ISO-8859-2", "Są tam, mają pieniądze, ale nie chcą się śmiać.");
    unmarked("ISO-8859-7 told by its last line",
             QString("Δεν ξέρω πού είναι.\n").repeated(300) + "Άσε με.");
    unmarked("CP949", korean + " 똠방각하");
    unmarked("KOI8-R", russian);
    unmarked("KOI8-R frame", "╓──╖\n" + russian);
    unmarked("KOI8-U", "Де він? Я не знаю, її тут немає.\nХодімо звідси, вже пізно. Що ти робиш?");
    unmarked("WINDOWS-1251 capitals", "КОНЕЦ ПЕРВОЙ СЕРИИ");
    unmarked("WINDOWS-1255 vowels", "הִנֵּה מַה טּוֹב וּמַה נָּעִים\nשֶׁבֶת אַחִים גַּם יָחַד");
    unmarked("EUC-JP", japanese);
    unmarked("TIS-620", "สวัสดีครับ วันนี้เราจะไปกินข้าวที่ไหนกันดี");
    unmarked("TIS-620 like UTF-8", "ไปกันเถอะ เราไม่มีเวลาแล้ว");
    unmarked("BIG5-HKSCS", "佢喺邊度呀？\n我食咗飯啦，你食咗未？");
    unmarked("BIG5-HKSCS one letter", taiwanese.repeated(50) + "\n他說着。");
}

void SubtitleReadTest::encodings()
{
    QFETCH(QByteArray, mark);
    QFETCH(QString, text);
    const QString codec = QString(QTest::currentDataTag()).section(' ', 0, 0);
    const QString file =
        "1\r\n00:00:01,000 --> 00:00:02,000\r\n" + QString(text).replace("\n", "\r\n") + "\r\n\r\n";
    const QByteArray bytes =
        SubtitleTestTools::run("iconv", {"-f", "UTF-8", "-t", codec}, file.toUtf8());
    QVERIFY(!bytes.isEmpty());
    const QString path = m_folder.filePath("encoded.srt");
    QVERIFY(SubtitleTestTools::writeFile(path, mark + bytes));
    SubtitleFileData data;
    QCOMPARE(SubtitleFileReader::readFile(path, SUBTITLE_SRT, data), SubtitleFileReader::ReadOk);
    QCOMPARE(data.lines.at(0).text, text);
}

void SubtitleReadTest::patchedFiles_data()
{
    QTest::addColumn<QByteArray>("first");  // text of a file
    QTest::addColumn<QByteArray>("between");
    QTest::addColumn<QByteArray>("second");
    QTest::addColumn<QString>("texts");
    const auto row = [](const char *name, const QByteArray &first, const QByteArray &between,
                        const QByteArray &second, const QString &texts) {
        QTest::newRow(name) << first << between << second << texts;
    };
    row("mark in the middle", "a", "\r\n\r\n\uFEFF", "b", "a|b");
    row("mark right after the text", "a", "\uFEFF", "b", "a|b");
    row("Latin-1 and UTF-8", "by M\xFCller", "\n\n", "♪ Sing ♪", "by Müller|♪ Sing ♪");
    row("a broken byte", "Привет \xD0 тебе", "\n\n", "да", "Привет \uFFFD тебе|да");
    const QString hindi = "सत्यापन सूचना फिर हासिल नहीं किया जा सकता है|अक्षम स्थापना";
    const QByteArray broken = hindi.toUtf8().replace('\x8D', '?');
    row("a broken byte in most words", broken.split('|').at(0), "\n\n", broken.split('|').at(1),
        QString(hindi).replace("्", "\uFFFD\uFFFD?"));
}

void SubtitleReadTest::patchedFiles()
{
    QFETCH(QByteArray, first);
    QFETCH(QByteArray, between);
    QFETCH(QByteArray, second);
    QFETCH(QString, texts);
    const QByteArray head = "1\r\n00:00:01,000 --> 00:00:02,000\r\n";
    const QString text = SubtitleFileReader::decode(head + first + between + head + second);
    SubtitleFileData data;
    QCOMPARE(SubtitleFileReader::readText(text, SUBTITLE_SRT, data), SubtitleFileReader::ReadOk);
    QCOMPARE(data.lines.at(0).text + '|' + data.lines.at(1).text, texts);
}

void SubtitleReadTest::unreadableFiles()
{
    SubtitleFileData data;
    data.lines = {line("kept", 0, 1)};
    const auto read = [&](const QString &path) {
        return SubtitleFileReader::readFile(path, SUBTITLE_SRT, data);
    };
    QCOMPARE(read(m_folder.path()), SubtitleFileReader::ReadFailed);
    QCOMPARE(read(m_folder.filePath("missing.srt")), SubtitleFileReader::ReadFailed);

    const QString pipe = m_folder.filePath("pipe.srt");
    QCOMPARE(mkfifo(QFile::encodeName(pipe).constData(), 0600), 0);
    QCOMPARE(read(pipe), SubtitleFileReader::ReadFailed);

    QFile large(m_folder.filePath("large.srt"));
    QVERIFY(large.open(QIODevice::WriteOnly) && large.resize(SubtitleFileReader::kMaxBytes + 1));
    QCOMPARE(read(large.fileName()), SubtitleFileReader::ReadFailed);
    QCOMPARE(described(data.lines), QStringList("0+1|kept"));
}

void SubtitleReadTest::limits()
{
    const QString cue = "00:00:01,000 --> 00:00:02,000\na\n\n";
    SubtitleFileData data;
    QCOMPARE(SubtitleFileReader::readText(cue.repeated(200000), SUBTITLE_SRT, data),
             SubtitleFileReader::ReadOk);
    QCOMPARE(data.lines.size(), std::size_t(200000));
    QCOMPARE(SubtitleFileReader::readText(cue.repeated(200001), SUBTITLE_SRT, data),
             SubtitleFileReader::ReadFailed);
    int asked = 0;
    QCOMPARE(SubtitleFileReader::readText(cue.repeated(10000), SUBTITLE_SRT, data,
                                          [&asked] { return ++asked == 3; }),
             SubtitleFileReader::ReadStopped);
    QCOMPARE(asked, 3);
}

void SubtitleReadTest::readerThread()
{
    const QString path = m_folder.filePath("thread.ass");
    QVERIFY(SubtitleTestTools::writeFile(
        path, "[Events]\nDialogue: 1,0:00:01.00,0:00:02.00,,,0,0,0,,upper\n"
              "Dialogue: 0,0:00:01.00,0:00:02.00,,,0,0,0,,lower\n"));
    AnalySubtitleInfo reader(nullptr);
    QSignalSpy exited(&reader, &AnalySubtitleInfo::emitExited);
    QCOMPARE(reader.OperatState(), 0);
    reader.OnAnalySubtitleInfo(path, SUBTITLE_ASS);
    QTRY_COMPARE(exited.count(), 1);
    QCOMPARE(reader.OperatState(), 3);
    std::vector<QBaseSubtitleInfo> lines;
    reader.getSubtitleInfo(lines);
    QCOMPARE(described(lines), QStringList({"1000+1000|lower", "1000+1000|upper"}));
    QCOMPARE(lines[1].trackRow, 1);
    QCOMPARE(reader.getAssScriptInfo()->playResX, 384);

    reader.OnAnalySubtitleInfo(m_folder.filePath("missing"), SUBTITLE_SRT);
    QTRY_COMPARE(exited.count(), 2);
    QCOMPARE(reader.OperatState(), 5);
    QVERIFY(!reader.getAssScriptInfo());
    reader.getSubtitleInfo(lines);
    QVERIFY(lines.empty());

    // Destroyed as soon as it says that it is done, or before.
    for (int i = 0; i < 200; ++i) {
        auto *thread = new AnalySubtitleInfo(nullptr);
        bool isDone = false;
        connect(thread, &AnalySubtitleInfo::emitExited, this, [&] { isDone = true; });
        thread->OnAnalySubtitleInfo(path, SUBTITLE_ASS);
        while (!isDone && i % 4 != 0)
            QCoreApplication::processEvents();
        delete thread;
    }
}

void SubtitleReadTest::rows()
{
    QRandomGenerator random(7);
    for (int round = 0; round < 200; ++round) {
        std::vector<QBaseSubtitleInfo> lines;
        for (int i = 0; i < 60; ++i)
            lines.push_back(line("", random.bounded(1000), 1 + random.bounded(80)));
        // At most ten lines at once, found by looking at every start.
        std::size_t atOnce = 0;
        for (const auto &at : lines) {
            std::size_t count = 0;
            for (const auto &other : lines)
                count += other.startTime <= at.startTime &&
                         at.startTime < other.startTime + other.duration;
            atOnce = std::max(atOnce, count);
        }
        if (atOnce > 10)
            continue;
        AnalySubtitleInfo::sortSrtItemList(lines);
        int rows = 0;
        for (std::size_t i = 0; i < lines.size(); ++i) {
            rows = std::max(rows, lines[i].trackRow + 1);
            for (std::size_t j = 0; j < i; ++j) {
                QVERIFY(lines[j].startTime <= lines[i].startTime);
                QVERIFY(lines[j].trackRow != lines[i].trackRow ||
                        lines[j].startTime + lines[j].duration <= lines[i].startTime);
            }
        }
        QCOMPARE(std::size_t(rows), atOnce);
    }

    // The eleventh line at once keeps its row, whatever that is.
    std::vector<QBaseSubtitleInfo> crowd(11, line("", 0, 10));
    for (int row : {-1, 3, 99}) {
        crowd.back().trackRow = row;
        AnalySubtitleInfo::sortSrtItemList(crowd);
        QCOMPARE(crowd.back().trackRow, row);
        QCOMPARE(crowd[9].trackRow, 9);
    }
}

static const RegisterTest<SubtitleReadTest> s_registered("asan");

#include "SubtitleReadTest.moc"
