#include "AnalySubtitleInfo.h"
#include "QBaseSubtitleFileCtrl.h"
#include "RegisterTest.h"
#include "SubtitleFileReader.h"
#include "SubtitleTestTools.h"

#include <QRandomGenerator>
#include <QTemporaryDir>
#include <QTest>

#include <ctime>

/// Damaged and hostile files: every read ends soon, and what it reads can be used.
class SubtitleDamageTest : public QObject
{
    Q_OBJECT

private slots:
    void samples_data();
    void samples();
    void hostile_data();
    void hostile();

private:
    void readAndUse(const QByteArray &bytes, SubtitleFileType type);
};

void SubtitleDamageTest::readAndUse(const QByteArray &bytes, SubtitleFileType type)
{
    const std::clock_t start = std::clock();
    SubtitleFileData data;
    const auto result = SubtitleFileReader::readText(SubtitleFileReader::decode(bytes), type, data);
    QVERIFY(result == SubtitleFileReader::ReadOk || data.lines.empty());
    AnalySubtitleInfo::sortSrtItemList(data.lines);
    for (const QBaseSubtitleInfo &line : data.lines) {
        QVERIFY(line.startTime >= 0 && line.duration > 0);
        QVERIFY(line.startTime + line.duration <= 0x7FFFFFFF);
        QVERIFY(line.fontSize >= 1 && line.fontSize <= 1000 && line.scaleY >= 1);
        QVERIFY(line.outlineWidth >= 0 && line.outlineWidth <= 100);
        QVERIFY(line.marginH >= 0 && line.marginH <= 1 && line.marginV >= 0 && line.marginV <= 1);
        QVERIFY(line.alignment >= 1 && line.alignment <= 9);
        QVERIFY(line.angle >= 0 && line.angle < 360);
        QVERIFY(line.useAlignment || (std::abs(line.posX) < 99 && std::abs(line.posY) < 99));
    }
    const double seconds = double(std::clock() - start) / CLOCKS_PER_SEC;
    QVERIFY2(seconds < 5, qPrintable(QString::number(seconds)));
}

void SubtitleDamageTest::samples_data()
{
    QTest::addColumn<int>("type");
    QTest::addColumn<QByteArray>("file");
    const QString srt = "1\n00:00:01,000 --> 00:00:02,000\n<i>Grüße</i> & <font color=\"#ff8000\" "
                        "size=20>more</font>\n\n2\n00:00:02,5 --> 00:00:04.25 X1:3\n{\\an8}{\\pos("
                        "10,20)}漢字\n1984\n\n3\n0:00:09 --> 00:00:05\n- a\n- b\n";
    QTest::newRow("SRT") << int(SUBTITLE_SRT) << srt.toUtf8();
    QTest::newRow("SRT, UTF-16") << int(SUBTITLE_SRT)
                                 << SubtitleTestTools::run("iconv", {"-f", "UTF-8", "-t", "UTF-16"},
                                                           srt.toUtf8());
    QTest::newRow("SRT, GB18030") << int(SUBTITLE_SRT)
                                  << SubtitleTestTools::run(
                                         "iconv", {"-f", "UTF-8", "-t", "GB18030"}, srt.toUtf8());
    QTest::newRow("LRC") << int(SUBTITLE_LRC)
                         << QByteArray("[ti:song]\n[offset:-250]\n[00:01.00][01:02:50]first <00:01."
                                       "50>word\n[00:03.250]\n[00:04,1]last\n");

    QTemporaryDir folder;
    std::vector<QBaseSubtitleInfo> lines(4);
    for (std::size_t i = 0; i < lines.size(); ++i) {
        lines[i].text = QString("{line} %1\n\\next").arg(i);
        lines[i].startTime = 1000 * i;
        lines[i].duration = 1500;
        lines[i].setFontSize(10.0 + i);
        lines[i].useAlignment = i % 2;
        lines[i].setPosition(0.25, 0.5);
    }
    const bool isSaved =
        QBaseSubtitleFileCtrl().subtitleFileSave(lines, folder.filePath("x"), SUBTITLE_ASS);
    QVERIFY(isSaved);
    QTest::newRow("ASS")
        << int(SUBTITLE_ASS)
        << SubtitleTestTools::readFile(folder.filePath("x.ass")) +
               "Dialogue: 0,0:00:01.00,0:00:02.00,Style1,,9,9,9,,{\\rDefault\\t(1,2,\\fs9)"
               "\\move(1,2,3,4)\\frz45\\c&HFF00&\\p0\\q2}x\\ny\n";
}

void SubtitleDamageTest::samples()
{
    QFETCH(int, type);
    QFETCH(QByteArray, file);
    QVERIFY(!file.isEmpty());
    for (int length = 0; length <= file.size(); ++length) {
        readAndUse(file.left(length), static_cast<SubtitleFileType>(type));
        if (QTest::currentTestFailed())
            return;
    }
    QRandomGenerator random(3);
    for (int round = 0; round < 2000; ++round) {
        QByteArray damaged = file;
        for (int i = 1 + random.bounded(8); i > 0; --i) {
            // Often a character with a meaning, which leads deeper than any byte would.
            const char meaning[] = "<>{}\\():,.[]-&0139\n\r";
            damaged[random.bounded(damaged.size())] =
                random.bounded(2) ? meaning[random.bounded(int(sizeof meaning))]
                                  : static_cast<char>(random.bounded(256));
        }
        readAndUse(damaged, static_cast<SubtitleFileType>(type));
        if (QTest::currentTestFailed())
            return;
    }
}

void SubtitleDamageTest::hostile_data()
{
    QTest::addColumn<int>("type");
    QTest::addColumn<QByteArray>("file");
    const auto row = [](const char *part, SubtitleFileType type, const QByteArray &begin) {
        QTest::newRow(QByteArray(part).replace('\n', "\\n").constData())
            << int(type) << begin + QByteArray(part).repeated(1000000 / strlen(part));
    };
    // Each would take from ten seconds to minutes, or the whole memory, if the rest were searched
    // again and again. As it is, the slowest takes one second under the address sanitizer.
    const QByteArray cue = "00:00:01,000 --> 00:00:02,000\n";
    for (const char *part : {"<", "<b ", "<b>", "<font size=9>", "<font color=red>x", "{", "{\\",
                             "{\\b1}x{\\b0}y", "{\\t(", "\n", "1\n", "-->", "\u00A0\n"})
        row(part, SUBTITLE_SRT, cue);
    const QByteArray event = "[Events]\nDialogue: 0,0:00:01.00,0:00:02.00,,,0,0,0,,";
    for (const char *part : {"{", "{\\fs+9}x", "{\\fn(", "\\", "{\\pos(", "{\\r"})
        row(part, SUBTITLE_ASS, event);
    row("Format: a,", SUBTITLE_ASS, "[Events]\n");
    row(",", SUBTITLE_ASS, "[V4+ Styles]\nFormat: Name");
    for (const char *part : {"[00:01.00]", "[", "<00:", "[a:b]"})
        row(part, SUBTITLE_LRC, "[00:01.00]");
}

void SubtitleDamageTest::hostile()
{
    QFETCH(int, type);
    QFETCH(QByteArray, file);
    readAndUse(file, static_cast<SubtitleFileType>(type));
}

static const RegisterTest<SubtitleDamageTest> s_registered("asan");

#include "SubtitleDamageTest.moc"
