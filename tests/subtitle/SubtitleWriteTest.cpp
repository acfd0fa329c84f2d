#include "QBaseSubtitleFileCtrl.h"
#include "RegisterTest.h"
#include "SmallDisk.h"
#include "SubtitleFileReader.h"
#include "SubtitleTestTools.h"

#include <QDir>
#include <QFileInfo>
#include <QRandomGenerator>
#include <QRegularExpression>
#include <QTemporaryDir>
#include <QTest>

#include <sys/stat.h>
#include <unistd.h>

using SubtitleTestTools::described;
using SubtitleTestTools::line;

/// Written subtitle files, judged by FFmpeg and by reading them again.
class SubtitleWriteTest : public QObject
{
    Q_OBJECT

private slots:
    void srtFile();
    void judgedByFfmpeg_data();
    void judgedByFfmpeg();
    void assRoundTrip();
    void assBoxes_data();
    void assBoxes();
    void assRowStarts_data();
    void assRowStarts();
    void assPlacement_data();
    void assPlacement();
    void lrcFile();
    void randomTexts();
    void names_data();
    void names();
    void impossiblePlaces();
    void fullDisk();

private:
    QString save(const std::vector<QBaseSubtitleInfo> &lines, SubtitleFileType type,
                 AssFileScriptInfo script = AssFileScriptInfo());
    std::vector<QBaseSubtitleInfo> saveAndRead(const std::vector<QBaseSubtitleInfo> &lines,
                                               SubtitleFileType type,
                                               AssFileScriptInfo script = AssFileScriptInfo());
    QTemporaryDir m_folder;
    int m_files = 0;
};

/// Writes into a new folder and answers the path of the one file in it.
QString SubtitleWriteTest::save(const std::vector<QBaseSubtitleInfo> &lines, SubtitleFileType type,
                                AssFileScriptInfo script)
{
    const QString folder = m_folder.filePath(QString::number(++m_files));
    QDir().mkpath(folder);
    QBaseSubtitleFileCtrl writer;
    writer.setAssFileScriptInfo(script);
    if (!writer.subtitleFileSave(lines, folder + "/x", type))
        return QString();
    const QFileInfoList files =
        QDir(folder).entryInfoList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);
    return files.size() == 1 ? files.front().filePath() : QString();
}

std::vector<QBaseSubtitleInfo>
SubtitleWriteTest::saveAndRead(const std::vector<QBaseSubtitleInfo> &lines, SubtitleFileType type,
                               AssFileScriptInfo script)
{
    SubtitleFileData data;
    const auto result = SubtitleFileReader::readFile(save(lines, type, script), type, data);
    return result == SubtitleFileReader::ReadOk ? data.lines
                                                : std::vector<QBaseSubtitleInfo>{line("?", 0, 0)};
}

void SubtitleWriteTest::srtFile()
{
    // In order of time, then of the rows, as players read it.
    std::vector<QBaseSubtitleInfo> lines = {line("\nthird\n\n ", 3000, 500),
                                            line("second\n", 1000, 500), line("first", 1000, 1500)};
    lines[1].trackRow = 1;
    lines[2].bold = 1;
    const QString path = save(lines, SUBTITLE_SRT);
    QCOMPARE(QFileInfo(path).fileName(), QString("x.srt"));
    QCOMPARE(SubtitleTestTools::readFile(path),
             QByteArray("\xEF\xBB\xBF"
                        "1\r\n00:00:01,000 --> 00:00:02,500\r\nfirst\r\n\r\n"
                        "2\r\n00:00:01,000 --> 00:00:01,500\r\nsecond\r\n\r\n"
                        "3\r\n00:00:03,000 --> 00:00:03,500\r\n"
                        "\xC2\xA0\r\nthird\r\n\xC2\xA0\r\n\r\n"));

    // A second file beside it gets a number.
    const QString base = path.chopped(4);
    QVERIFY(QBaseSubtitleFileCtrl().subtitleFileSave(lines, base, SUBTITLE_SRT));
    QVERIFY(QFileInfo::exists(base + " (1).srt"));
}

void SubtitleWriteTest::judgedByFfmpeg_data()
{
    QTest::addColumn<int>("type");
    QTest::newRow("SRT") << int(SUBTITLE_SRT);
    QTest::newRow("ASS") << int(SUBTITLE_ASS);
}

void SubtitleWriteTest::judgedByFfmpeg()
{
    QFETCH(int, type);
    const std::vector<QBaseSubtitleInfo> lines = {
        line("plain", 0, 1000),
        line(QString::fromUtf8("你好，世界"), 1000, 1230),
        line("one, two\nthree", 2230, 1000),
        line("C:\\new", 60000, 5000),
        line("a\n\n \n\u3000\nb", 3599990, 20),
        line("a {b} c", 7200000, 1000),
    };
    const QString path = save(lines, static_cast<SubtitleFileType>(type));
    // Copied, since FFmpeg would take the backslash of an SRT text for an escape.
    const QStringList codec = type == SUBTITLE_SRT ? QStringList{"-c:s", "copy"} : QStringList();
    const QByteArray output = SubtitleTestTools::run(
        "ffmpeg", QStringList{"-v", "error", "-i", path} + codec + QStringList{"-f", "srt", "-"});
    QVERIFY(!output.isEmpty());

    // Its SRT is of the simplest kind, so splitting is enough. It keeps the escapes of braces and
    // the word joiner, and marks styles with font tags.
    QStringList found;
    const QString text = QString::fromUtf8(output)
                             .remove('\r')
                             .remove(QChar(0x2060))
                             .replace("\\{", "{")
                             .replace("\\}", "}");
    static const QRegularExpression s_cue(
        "\\d+\\n(\\S+) --> (\\S+)\\n(.*?)(?=\\n\\n\\d+\\n\\d\\d:|\\s*$)",
        QRegularExpression::DotMatchesEverythingOption);
    auto cues = s_cue.globalMatch(text);
    while (cues.hasNext()) {
        const auto cue = cues.next();
        found += cue.captured(1) + " " + cue.captured(2) + " " +
                 cue.captured(3).remove(QRegularExpression("</?(font|b)[^>]*>"));
    }
    const QStringList expected = {
        "00:00:00,000 00:00:01,000 plain",
        QString::fromUtf8("00:00:01,000 00:00:02,230 你好，世界"),
        "00:00:02,230 00:00:03,230 one, two\nthree",
        "00:01:00,000 00:01:05,000 C:\\new",
        QString("00:59:59,990 01:00:00,010 a\n%1\n\u3000\nb")
            .arg(type == SUBTITLE_SRT ? "\u00A0\n\u00A0" : "\n "),
        "02:00:00,000 02:00:01,000 a {b} c",
    };
    QCOMPARE(found, expected);
}

void SubtitleWriteTest::assRoundTrip()
{
    QRandomGenerator random(11);
    const auto fraction = [&] {
        return random.bounded(1000) / 1000.0;
    };
    std::vector<QBaseSubtitleInfo> lines;
    for (int i = 0; i < 300; ++i) {
        QBaseSubtitleInfo made = line(QString("line %1").arg(i), i * 1000, 10 * (1 + i));
        made.fontFamily = random.bounded(2) ? "DejaVu Sans" : "Arial";
        made.setFontSize(6 + random.bounded(100));
        made.scaleY *= 0.5 + fraction();
        made.bold = random.bounded(2);
        made.italic = random.bounded(2);
        made.underline = random.bounded(2);
        made.fontColor = random.generate();
        made.outlineColor = random.generate();
        made.backColor = random.generate();
        made.outlineWidth = random.bounded(10);
        made.alignment = 1 + random.bounded(9);
        made.marginH = fraction() / 2;
        made.marginV = fraction() / 2;
        made.angle = random.bounded(360);
        made.layer = random.bounded(3);
        if (i % 3 == 0) {
            made.boxColor = made.outlineColor |= 0xFF000000;
            made.outlineWidth += 1;
        }
        if (i % 5 == 0) {
            made.useAlignment = false;
            made.posX = fraction();
            made.posY = fraction();
            made.posAnchor = made.alignment;
        }
        lines.push_back(made);
    }
    for (const QSize &size : {QSize(768, 576), QSize(384, 288), QSize(1920, 1080)}) {
        AssFileScriptInfo script;
        script.playResX = size.width();
        script.playResY = size.height();
        const auto read = saveAndRead(lines, SUBTITLE_ASS, script);
        QCOMPARE(read.size(), lines.size());
        for (std::size_t i = 0; i < lines.size(); ++i) {
            // Margins are whole script units.
            QBaseSubtitleInfo expected = lines[i];
            expected.marginH = std::round(expected.marginH * size.width()) / size.width();
            expected.marginV = std::round(expected.marginV * size.height()) / size.height();
            SubtitleTestTools::compare(read[i], expected);
            if (QTest::currentTestFailed())
                return;
        }
    }
}

void SubtitleWriteTest::assBoxes_data()
{
    QTest::addColumn<quint32>("box");
    QTest::addColumn<quint32>("outline");
    QTest::addColumn<double>("width");
    QTest::addColumn<int>("angle");
    QTest::addColumn<bool>("keepsOutline");
    QTest::newRow("black on white") << 0xFFFFFFFFu << 0xFF000000u << 2.0 << 0 << true;
    QTest::newRow("black on a veil") << 0x80000000u << 0xFF000000u << 2.0 << 0 << true;
    QTest::newRow("black on black") << 0xFF000000u << 0x80000000u << 2.0 << 0 << false;
    QTest::newRow("as read from a file") << 0x80000000u << 0x80000000u << 2.0 << 0 << false;
    QTest::newRow("no width") << 0xFFFFFFFFu << 0xFF000000u << 0.0 << 0 << false;
    QTest::newRow("transparent") << 0xFFFFFFFFu << 0x00000000u << 2.0 << 0 << false;
    QTest::newRow("turned") << 0xFFFFFFFFu << 0xFF000000u << 2.0 << 30 << false;
}

void SubtitleWriteTest::assBoxes()
{
    QFETCH(quint32, box);
    QFETCH(quint32, outline);
    QFETCH(double, width);
    QFETCH(int, angle);
    QFETCH(bool, keepsOutline);
    QBaseSubtitleInfo boxed = line("text", 0, 1000);
    boxed.boxColor = box;
    boxed.outlineColor = outline;
    boxed.outlineWidth = width;
    boxed.angle = angle;
    const QByteArray written = SubtitleTestTools::readFile(save({boxed}, SUBTITLE_ASS));
    const QByteArrayList style = written.mid(written.indexOf("Style: Default")).split(',');
    QCOMPARE(style.value(15), keepsOutline ? "4" : "3");
    const QBaseSubtitleInfo read = saveAndRead({boxed}, SUBTITLE_ASS).at(0);
    QCOMPARE(read.boxColor, box);
    QCOMPARE(read.outlineColor, keepsOutline ? outline : box);
}

void SubtitleWriteTest::assRowStarts_data()
{
    QTest::addColumn<QString>("text");
    QTest::addColumn<bool>("beginsAtLeft");
    QTest::addColumn<QByteArray>("encoding");  // for some renderers a set of characters
    QTest::newRow("English") << "Good (well)." << false << QByteArray("1");
    QTest::newRow("Hebrew") << "שלום (טוב)." << false << QByteArray("-1");
    QTest::newRow("Arabic below English") << "Good.\nمرحبا." << false << QByteArray("-1");
    QTest::newRow("Hebrew from the left") << ".(טוב) שלום" << true << QByteArray("1");
}

void SubtitleWriteTest::assRowStarts()
{
    QFETCH(QString, text);
    QFETCH(bool, beginsAtLeft);
    QBaseSubtitleInfo written = line(text, 0, 1000);
    written.beginsAtLeft = beginsAtLeft;
    const QByteArray file = SubtitleTestTools::readFile(save({written}, SUBTITLE_ASS));
    const QByteArray style = file.mid(file.indexOf("Style: Default"));
    QTEST(style.left(style.indexOf('\r')).split(',').last(), "encoding");
    // The other may be translated later.
    for (const QBaseSubtitleInfo &read :
         saveAndRead({written, line("OK", 1000, 1000)}, SUBTITLE_ASS))
        QCOMPARE(read.beginsAtLeft, beginsAtLeft);
}

void SubtitleWriteTest::assPlacement_data()
{
    QTest::addColumn<int>("alignment");
    QTest::addColumn<int>("angle");
    QTest::addColumn<double>("measuredWidth");
    QTest::addColumn<double>("posX");
    QTest::addColumn<QString>("tag");
    QTest::newRow("as read") << 5 << 0 << 0.0 << 0.25 << "{\\an4\\pos(25,50)}";
    QTest::newRow("left") << 1 << 0 << 0.5 << 0.25 << "{\\an7\\pos(25,50)}";
    QTest::newRow("centre") << 2 << 0 << 0.5 << 0.25 << "{\\an8\\pos(50,50)}";
    QTest::newRow("right") << 6 << 0 << 0.5 << 0.25 << "{\\an9\\pos(75,50)}";
    QTest::newRow("turned") << 2 << 30 << 0.5 << 0.25 << "{\\an8\\pos(46.65,62.5)}";
    QTest::newRow("half set") << 1 << 0 << 0.5 << -100.0 << "{\\an7\\pos(0,50)}";
    QTest::newRow("half set, centre") << 2 << 0 << 0.5 << -100.0 << "{\\an8\\pos(25,50)}";
}

void SubtitleWriteTest::assPlacement()
{
    QFETCH(int, alignment);
    QFETCH(int, angle);
    QFETCH(double, measuredWidth);
    QFETCH(double, posX);
    QFETCH(QString, tag);
    QBaseSubtitleInfo placed = line("text", 0, 1000);
    placed.useAlignment = false;
    placed.alignment = alignment;
    placed.angle = angle;
    placed.measuredWidth = measuredWidth;
    placed.posX = posX;
    placed.posY = 0.5;
    placed.posAnchor = measuredWidth > 0 ? 7 : 4;
    AssFileScriptInfo script;
    script.playResX = script.playResY = 100;
    const QByteArray written = SubtitleTestTools::readFile(save({placed}, SUBTITLE_ASS, script));
    QVERIFY2(written.contains(",0,0,0,," + tag.toUtf8() + "text\r\n"), written.constData());
}

void SubtitleWriteTest::lrcFile()
{
    const std::vector<QBaseSubtitleInfo> lines = {line("a\nb", 1000, 1000), line("", 1500, 100),
                                                  line("c", 2000, 500), line("d", 4000, 6004)};
    const QString path = save(lines, SUBTITLE_LRC);
    QCOMPARE(SubtitleTestTools::readFile(path),
             QByteArray("\xEF\xBB\xBF[00:01.00]a b\r\n[00:02.00]c\r\n[00:02.50]\r\n"
                        "[00:04.00]d\r\n[00:10.00]\r\n"));
    QCOMPARE(described(saveAndRead(lines, SUBTITLE_LRC)),
             QStringList({"1000+1000|a b", "2000+500|c", "4000+6000|d"}));
}

void SubtitleWriteTest::randomTexts()
{
    // Everything that could be taken for part of the format.
    const QStringList parts = {"a",
                               " ",
                               "\n",
                               "\\",
                               "N",
                               "n",
                               "h",
                               "{",
                               "}",
                               "1",
                               ",",
                               "\u00A0",
                               QString::fromUtf8("漢"),
                               "-->",
                               ":",
                               ";",
                               "[",
                               "]",
                               "\\pos(1,1)"};
    QRandomGenerator random(5);
    std::vector<QBaseSubtitleInfo> lines;
    for (int i = 0; i < 3000; ++i) {
        QString text;
        for (int j = random.bounded(9); j > 0; --j)
            text += parts.at(random.bounded(parts.size()));
        lines.push_back(line(text, i * 1000, 1000));
    }
    QCOMPARE(described(saveAndRead(lines, SUBTITLE_ASS)), described(lines));

    // SRT knows no way to write a tag as text, no line that is only a no-break space, and no empty
    // last line.
    for (QBaseSubtitleInfo &plain : lines) {
        plain.text.replace("{", "(").replace("\u00A0", "x").replace(" ", "x");
        if (plain.text.endsWith('\n'))
            plain.text += 'x';
    }
    QCOMPARE(described(saveAndRead(lines, SUBTITLE_SRT)), described(lines));
}

void SubtitleWriteTest::names_data()
{
    QTest::addColumn<QString>("name");
    QTest::addColumn<QString>("fileName");
    QTest::newRow("plain") << "movie.en"
                           << "movie.en";
    QTest::newRow("parent") << ".."
                            << "Subtitle";
    QTest::newRow("path") << "../../etc/x"
                          << "_.._etc_x";
    QTest::newRow("other system") << "C:\\x\ny"
                                  << "C__x_y";
    QTest::newRow("hidden") << " .x. "
                            << "x";
    QTest::newRow("long") << QString::fromUtf8("漢").repeated(100)
                          << QString::fromUtf8("漢").repeated(66);
    QTest::newRow("long with a blank at the cut")
        << QString(199, 'a') + " bcd" << QString(199, 'a');
    QTest::newRow("outside the first plane")
        << QString::fromUtf8("😀").repeated(60) << QString::fromUtf8("😀").repeated(50);
}

void SubtitleWriteTest::names()
{
    QFETCH(QString, name);
    QFETCH(QString, fileName);
    QCOMPARE(QBaseSubtitleFileCtrl::fileNameFromListName(name), fileName);
}

void SubtitleWriteTest::impossiblePlaces()
{
    QBaseSubtitleFileCtrl writer;
    const std::vector<QBaseSubtitleInfo> lines = {line("text", 0, 1000)};
    QVERIFY(!writer.subtitleFileSave(lines, m_folder.filePath("missing/x"), SUBTITLE_SRT));
    QVERIFY(!writer.subtitleFileSave(lines, m_folder.filePath("x"), SubtitleFileType(7)));
    // The lines share their text, as those of a small LRC file do; no string can hold them all.
    const std::vector<QBaseSubtitleInfo> chorus(20000, line(QString(100000, 'a'), 0, 1000));
    QVERIFY(!writer.subtitleFileSave(chorus, m_folder.filePath("x"), SUBTITLE_SRT));

    // Root may write anywhere, so another user tries.
    bool isLockedWritten = true;
    bool isOpenWritten = false;
    const bool isRun = SmallDisk::use([&](const QString &folder) {
        QDir(folder).mkdir("locked");
        QDir(folder).mkdir("open");
        chmod(QFile::encodeName(folder + "/open").constData(), 0777);
        if (seteuid(65534) != 0)
            return;
        isLockedWritten = writer.subtitleFileSave(lines, folder + "/locked/x", SUBTITLE_SRT);
        isOpenWritten = writer.subtitleFileSave(lines, folder + "/open/x", SUBTITLE_SRT);
        isOpenWritten = seteuid(0) == 0 && isOpenWritten;
    });
    if (!isRun)
        QSKIP("Only root can mount a file system.");
    QVERIFY(!isLockedWritten);
    QVERIFY(isOpenWritten);
}

void SubtitleWriteTest::fullDisk()
{
    bool isSmallWritten = false;
    bool isLargeWritten = false;
    bool isReplaced = false;
    qint64 keptSize = 0;
    QStringList files;
    const bool isRun = SmallDisk::use([&](const QString &folder) {
        const std::vector<QBaseSubtitleInfo> lines(5000, line("text to fill the disk", 0, 1000));
        QBaseSubtitleFileCtrl writer;
        isSmallWritten = writer.subtitleFileSave({lines.front()}, folder + "/small", SUBTITLE_SRT);
        isLargeWritten = writer.subtitleFileSave(lines, folder + "/large", SUBTITLE_SRT);
        files = QDir(folder).entryList(QDir::AllEntries | QDir::Hidden | QDir::NoDotAndDotDot);

        // So short a text only meets the disk when the file is closed.
        QFile rest(folder + "/rest");
        rest.open(QIODevice::WriteOnly | QIODevice::Unbuffered);
        rest.write(QByteArray(1 << 16, ' '));
        isReplaced = writer.subtitleFileSave({lines.front()}, folder + "/small", SUBTITLE_SRT);
        keptSize = QFileInfo(folder + "/small.srt").size();
    });
    if (!isRun)
        QSKIP("Only root can mount a file system.");
    QVERIFY(isSmallWritten);
    QVERIFY(!isLargeWritten);
    QVERIFY(!isReplaced);
    QVERIFY(keptSize > 0);
    QCOMPARE(files, QStringList("small.srt"));
}

static const RegisterTest<SubtitleWriteTest> s_registered;

#include "SubtitleWriteTest.moc"
