#include "QBaseSubtitleFileCtrl.h"
#include "RegisterTest.h"
#include "SubtitleFileReader.h"
#include "SubtitleTestTools.h"

#include <QImage>
#include <QTemporaryDir>
#include <QTest>

/// ASS files that were read and written again, judged by how libass draws them.
class SubtitleRenderTest : public QObject
{
    Q_OBJECT

private slots:
    void drawnAlike_data();
    void drawnAlike();
    void outlines_data();
    void outlines();

private:
    /// One picture of 1920 x 1080 for each second.
    std::vector<QImage> drawn(const QString &assFile, int seconds);
    QTemporaryDir m_folder;
};

namespace {

/// What differs from the grey ground.
QRect inkOf(const QImage &image)
{
    QRect ink;
    for (int y = 0; y < image.height(); ++y) {
        const uchar *row = image.constScanLine(y);
        int left = 0;
        int right = image.width() - 1;
        while (left <= right && std::abs(row[left] - 128) < 24)
            ++left;
        while (right > left && std::abs(row[right] - 128) < 24)
            --right;
        if (left <= right)
            ink |= QRect(QPoint(left, y), QPoint(right, y));
    }
    return ink;
}

/// Structural similarity of the part of the pictures where either shows something, in blocks of 8.
double similarity(const QImage &a, const QImage &b, const QRect &part)
{
    double sum = 0.0;
    int blocks = 0;
    for (int top = part.top(); top + 8 <= part.bottom() + 1; top += 8) {
        for (int left = part.left(); left + 8 <= part.right() + 1; left += 8) {
            double sa = 0, sb = 0, saa = 0, sbb = 0, sab = 0;
            for (int y = top; y < top + 8; ++y) {
                for (int x = left; x < left + 8; ++x) {
                    const double va = a.constScanLine(y)[x];
                    const double vb = b.constScanLine(y)[x];
                    sa += va;
                    sb += vb;
                    saa += va * va;
                    sbb += vb * vb;
                    sab += va * vb;
                }
            }
            constexpr double kC1 = 6.5025, c2 = 58.5225, n = 64;
            const double ma = sa / n, mb = sb / n;
            sum += (2 * ma * mb + kC1) * (2 * (sab / n - ma * mb) + c2) /
                   ((ma * ma + mb * mb + kC1) * (saa / n - ma * ma + sbb / n - mb * mb + c2));
            ++blocks;
        }
    }
    return blocks ? sum / blocks : 1.0;
}

}  // namespace

std::vector<QImage> SubtitleRenderTest::drawn(const QString &assFile, int seconds)
{
    const QByteArray pixels = SubtitleTestTools::run(
        "ffmpeg", {"-v", "error", "-f", "lavfi", "-i",
                   QString("color=gray:size=1920x1080:rate=1:duration=%1").arg(seconds), "-vf",
                   "ass=" + assFile, "-pix_fmt", "gray", "-f", "rawvideo", "-"});
    std::vector<QImage> images;
    for (int i = 0; i < seconds && pixels.size() == seconds * 1920 * 1080; ++i) {
        images.push_back(
            QImage(reinterpret_cast<const uchar *>(pixels.constData()) + i * 1920 * 1080, 1920,
                   1080, 1920, QImage::Format_Grayscale8)
                .copy());
    }
    return images;
}

void SubtitleRenderTest::drawnAlike_data()
{
    QTest::addColumn<int>("height");
    QTest::newRow("288") << 288;
    QTest::newRow("576") << 576;
    QTest::newRow("1080") << 1080;
}

void SubtitleRenderTest::drawnAlike()
{
    QFETCH(int, height);
    const double unit = height / 576.0;
    const auto size = [unit](double value) {
        return QString::number(value * unit);
    };
    QString text = QString("[Script Info]\nScriptType: v4.00+\nPlayResX: %1\nPlayResY: %2\n"
                           "ScaledBorderAndShadow: yes\n\n[V4+ Styles]\n")
                       .arg(height * 16 / 9)
                       .arg(height);
    const auto style = [&](const char *name, const char *font, double fontSize, const char *flags,
                           const char *scales, const char *border, double outline, int alignment) {
        text += QString("Style: %1,%2,%3,&H0040FFFF,&H0,&H00203040,&H00000000,%4,%5,%6,%7,0,%8,%9,")
                    .arg(name, font, size(fontSize), flags, scales, border, size(outline))
                    .arg(alignment)
                    .arg(size(16)) +
                QString("%1,%2,1\n").arg(size(16), size(32));
    };
    style("Default", "DejaVu Sans", 45, "0,0,0,0", "100,100,0,0", "1", 2, 2);
    style("Wide", "Liberation Serif", 40, "-1,-1,0,0", "130,100,0,0", "1", 3, 8);
    style("Turned", "DejaVu Sans", 50, "0,0,-1,0", "100,100,0,20", "1", 0, 5);
    style("Box", "DejaVu Sans", 45, "0,0,0,0", "100,100,0,0", "3", 4, 2);

    QStringList events;
    for (int alignment = 1; alignment <= 9; ++alignment)
        events += QString("Default,{\\an%1}Placed at %1\\Nin two lines").arg(alignment);
    events += "Wide,Wide letters";
    events += "Turned,Turned a little";
    events += "Box,Text in a box\\Nof two lines";
    events += QString("Default,{\\an5\\pos(%1,%2)}Right here\\Nis it").arg(size(300), size(200));
    events += "Default,{\\fscx70\\fs" + size(80) + "\\bord" + size(6) + "}All in tags";
    text += "\n[Events]\n";
    for (int i = 0; i < events.size(); ++i) {
        const QString event = events.at(i);
        text += QString("Dialogue: 0,0:00:%1.00,0:00:%2.00,%3,,0,0,0,,%4\n")
                    .arg(i, 2, 10, QChar('0'))
                    .arg(i + 1, 2, 10, QChar('0'))
                    .arg(event.section(',', 0, 0), event.section(',', 1));
    }

    const QString source = m_folder.filePath(QString("%1.ass").arg(height));
    const QString copy = m_folder.filePath(QString("%1-copy").arg(height));
    QVERIFY(SubtitleTestTools::writeFile(source, text.toUtf8()));
    SubtitleFileData data;
    QCOMPARE(SubtitleFileReader::readFile(source, SUBTITLE_ASS, data), SubtitleFileReader::ReadOk);
    QBaseSubtitleFileCtrl writer;
    writer.setAssFileScriptInfo(data.script);
    QVERIFY(writer.subtitleFileSave(data.lines, copy, SUBTITLE_ASS));

    const std::vector<QImage> expected = drawn(source, events.size());
    const std::vector<QImage> actual = drawn(copy + ".ass", events.size());
    QCOMPARE(expected.size(), std::size_t(events.size()));
    QCOMPARE(actual.size(), expected.size());
    for (std::size_t i = 0; i < expected.size(); ++i) {
        const QRect wanted = inkOf(expected[i]);
        const QRect found = inkOf(actual[i]);
        const double alike = similarity(expected[i], actual[i], wanted | found);
        const int off = std::max(
            {std::abs(wanted.left() - found.left()), std::abs(wanted.right() - found.right()),
             std::abs(wanted.top() - found.top()), std::abs(wanted.bottom() - found.bottom())});
        QVERIFY(wanted.width() > 100);
        QVERIFY2(off <= 2 && alike > 0.99, qPrintable(QString("%1: %2 pixels off, similarity %3")
                                                          .arg(events.at(int(i)))
                                                          .arg(off)
                                                          .arg(alike)));
    }
    // One size in scripts of every height.
    static QImage s_first;
    if (s_first.isNull())
        s_first = actual.front();
    QVERIFY(similarity(s_first, actual.front(), inkOf(s_first)) > 0.99);
}

void SubtitleRenderTest::outlines_data()
{
    QTest::addColumn<QString>("information");
    QTest::addColumn<QString>("events");  // names of their fields
    const QString usual = "Layer, Start, End, Style, Name, MarginL, MarginR, MarginV, Effect, Text";
    const QString other = QString(usual).replace("Name", "Speaker");
    QTest::newRow("nothing said") << "" << usual;
    QTest::newRow("actor") << "" << QString(usual).replace("Name", "Actor");
    QTest::newRow("scaled") << "ScaledBorderAndShadow: 1" << usual;
    QTest::newRow("layout") << "LayoutResX: 960\nLayoutResY: 540" << usual;
    QTest::newRow("half a layout") << "LayoutResY: 540" << usual;
    QTest::newRow("own format") << "" << other;
    QTest::newRow("own format, not scaled") << "ScaledBorderAndShadow: no" << other;
    QTest::newRow("converted") << "; Script generated by FFmpeg/Lavc57.107.100" << usual;
    QTest::newRow("converted and edited")
        << "; Script generated by FFmpeg/Lavc\nWrapStyle: 0" << usual;
}

void SubtitleRenderTest::outlines()
{
    QFETCH(QString, information);
    QFETCH(QString, events);
    const QString text =
        "[Script Info]\n" + information +
        "\nScriptType: v4.00+\nPlayResX: 512\nPlayResY: 288\n[V4+ Styles]\n"
        "Style: Default,DejaVu Sans,20,&HFFFFFF,0,0,0,0,0,0,0,100,100,0,0,1,4,0,2,10,10,20,1\n"
        "[Events]\nFormat: " +
        events +
        "\nDialogue: 0,0:00:00.00,0:00:01.00,Default,,0,0,0,,By the style"
        "\nDialogue: 0,0:00:01.00,0:00:02.00,Default,,0,0,0,,{\\bord6}By a tag\n";
    const QString source = m_folder.filePath("outlines.ass");
    const QString copy = m_folder.filePath(QString("copy%1").arg(qHash(text)));
    QVERIFY(SubtitleTestTools::writeFile(source, text.toUtf8()));
    SubtitleFileData data;
    QCOMPARE(SubtitleFileReader::readFile(source, SUBTITLE_ASS, data, {}, 1080),
             SubtitleFileReader::ReadOk);
    QBaseSubtitleFileCtrl writer;
    writer.setAssFileScriptInfo(data.script);
    QVERIFY(writer.subtitleFileSave(data.lines, copy, SUBTITLE_ASS));

    const std::vector<QImage> expected = drawn(source, 2);
    const std::vector<QImage> actual = drawn(copy + ".ass", 2);
    for (std::size_t i = 0; i < 2; ++i) {
        const QRect ink = inkOf(expected.at(i));
        QVERIFY(ink.width() > 100);
        QVERIFY(similarity(expected.at(i), actual.at(i), ink | inkOf(actual.at(i))) > 0.99);
    }
}

static const RegisterTest<SubtitleRenderTest> s_registered("slow");

#include "SubtitleRenderTest.moc"
