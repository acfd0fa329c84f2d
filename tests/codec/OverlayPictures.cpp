#include "CommaLocale.h"
#include "OverlayStage.h"
#include "RegisterTest.h"

#include <QBuffer>
#include <QImage>
#include <QtEndian>

#include <array>
#include <cmath>

namespace {

constexpr int kGray = 126;  // luma of the plain picture

/// How far the drawing of one picture has to be moved to lie best on that of the other, and how
/// much they differ then, in parts of what is drawn.
struct Match
{
    QPoint offset;
    double difference;
};

Match match(const StagePicture &a, const StagePicture &b)
{
    const QRect whole(3, 3, a.width - 6, a.height - 6);
    const QRect area = (a.drawnArea(kGray) | b.drawnArea(kGray)) & whole;
    const auto differenceAt = [&](const QPoint &offset) {
        double different = 0.0;
        double drawn = 0.0;
        for (int y = area.top(); y <= area.bottom(); ++y) {
            for (int x = area.left(); x <= area.right(); ++x) {
                const int theirs = b.luma(x + offset.x(), y + offset.y());
                different += std::abs(a.luma(x, y) - theirs);
                drawn += std::abs(a.luma(x, y) - kGray) + std::abs(theirs - kGray);
            }
        }
        return different / drawn;
    };
    Match best{{}, 2.0};
    for (int y = -3; y <= 3; ++y) {
        for (int x = -3; x <= 3; ++x) {
            const double difference = differenceAt({x, y});
            if (difference < best.difference)
                best = {{x, y}, difference};
        }
    }
    return best;
}

/// The most frequent value of a colour plane beside gray; -1 when there is none.
int mainColor(const StagePicture &picture, int plane)
{
    std::array<int, 256> counts = {};
    for (int y = 0; y < picture.height; y += 2) {
        for (int x = 0; x < picture.width; x += 2)
            ++counts[size_t(picture.chroma(plane, x, y))];
    }
    counts[128] = 0;
    const auto most = std::max_element(counts.begin(), counts.end());
    return *most ? int(most - counts.begin()) : -1;
}

/// Gives the selected object a box of one colour, as the editor makes it: a BMP file with alpha.
void setBox(OrvPlayer *player, uint32_t argb)
{
    QByteArray file(122, '\0');
    const auto put = [&file](int place, quint32 value) {
        qToLittleEndian(value, file.data() + place);
    };
    file.replace(0, 2, "BM");
    for (int i = 0; i < 400; ++i) {
        file.append(4, '\0');
        put(122 + i * 4, argb);
    }
    put(2, quint32(file.size()));
    put(10, 122);
    put(14, 108);
    put(18, 20);
    put(22, 20);
    put(26, 1 | 32 << 16);
    put(30, 3);
    put(54, 0x00FF0000);
    put(58, 0x0000FF00);
    put(62, 0x000000FF);
    put(66, 0xFF000000);
    OrvStream *stream = OrvStreamCreateFromMemory(file.constData(), file.size(), 1);
    OrvOverlaySetBackImage(player, stream);
    OrvStreamRelease(stream);
}

}  // namespace

/// Texts as they are seen, beside ffmpeg's "ass" filter drawing the same lines from a file.
class OverlayPictures : public QObject
{
    Q_OBJECT

private slots:
    void looksLikeTheExportedLines_data();
    void looksLikeTheExportedLines();
    void cornersEncloseTheText_data();
    void cornersEncloseTheText();
    void ownCornerChangesNothing_data();
    void ownCornerChangesNothing();
    void boxFillsTheCorners();
    void transparentBoxIsUnseen();
    void drawsTagsAsText();
    void usesFontFiles();
    void usesTheFirstFaceInEveryStyle_data();
    void usesTheFirstFaceInEveryStyle();
    void lettersKeepTheirShapeOnWidePixels();
    void standsStillInEveryLocale();

private:
    QByteArray plainVideo(const QSize &size)
    {
        const QString name = QString("%1x%2").arg(size.width()).arg(size.height());
        return m_media.make(name + ".mkv", "-f lavfi -i color=c=gray:s=" + name +
                                               ":r=5:d=12 -c:v libx264 -qp 0 -pix_fmt yuv420p");
    }

    /// What ffmpeg draws from the lines at a time, played from the start.
    StagePicture exported(const QList<StageLine> &lines, const QSize &size, int64_t time)
    {
        QByteArray script = "[Script Info]\nScriptType: v4.00+\nPlayResX: 1024\nPlayResY: 576\n"
                            "ScaledBorderAndShadow: yes\nWrapStyle: 0\n\n[V4+ Styles]\n";
        QByteArray events = "\n[Events]\nFormat: Layer, Start, End, Style, Name, MarginL, MarginR, "
                            "MarginV, Effect, Text\n";
        script += "Format: Name, Fontname, Fontsize, PrimaryColour, SecondaryColour, "
                  "OutlineColour, BackColour, Bold, Italic, Underline, StrikeOut, ScaleX, ScaleY, "
                  "Spacing, Angle, BorderStyle, Outline, Shadow, Alignment, MarginL, MarginR, "
                  "MarginV, Encoding\n";
        for (int i = 0; i < lines.size(); ++i) {
            const QByteArray name = "S" + QByteArray::number(i);
            script += lines[i].style(name);
            events += lines[i].event(name);
        }
        m_media.write("lines.ass", script + events);
        const QString video =
            QString("color=c=gray:s=%1x%2:r=5:d=12").arg(size.width()).arg(size.height());
        const int frame = int(time / 200000);
        const QByteArray bytes =
            m_media.run({"-f", "lavfi", "-i", video, "-vf",
                         QString("format=yuv420p,ass=lines.ass,select=eq(n\\,%1)").arg(frame),
                         "-frames:v", "1", "-f", "rawvideo", "-"});
        return {size.width(), size.height(), bytes};
    }

    TestMedia m_media;
};

void OverlayPictures::looksLikeTheExportedLines_data()
{
    QTest::addColumn<QList<StageLine>>("lines");
    QTest::addColumn<QSize>("size");
    QTest::addColumn<int64_t>("time");
    const QSize small(1024, 576);
    const QSize large(1280, 720);
    const auto addRow = [&](const char *name, const QList<StageLine> &lines, const QSize &size) {
        QTest::newRow(name) << lines << size << int64_t(1000000);
    };

    QList<StageLine> lines;
    for (int alignment = 1; alignment <= 9; ++alignment) {
        lines << StageLine{"Number " + QByteArray::number(alignment) + "\nhere"};
        lines.last().alignment = alignment;
    }
    addRow("nine places", lines, small);
    StageLine line{"A sentence that is so long that it has to be wrapped more than once, however "
                   "the letters may be spaced in the end"};
    line.alignment = 3;
    addRow("wrapped", {line}, small);
    line = {"The first line\nand a longer second"};
    line.bold = line.italic = line.underline = true;
    line.outline = 4.5;
    addRow("bold italic underlined", {line}, {1920, 1080});
    line = {"Wide"};
    line.stretch = 1.4;
    line.size = 70;
    addRow("large and wide", {line}, large);
    for (int alignment : {1, 5, 9}) {
        line = {"Turned\nabout its anchor"};
        line.degrees = 20;
        line.alignment = alignment;
        addRow(qPrintable(QString("turned at %1").arg(alignment)), {line}, large);
    }
    line = {"Half transparent blue on red"};
    line.color = 0x804040FF;
    line.outlineColor = 0xFFC00000;
    addRow("colours", {line}, small);
    line = {"中文字幕，第二行\n日本語の字幕"};
    line.family = "WenQuanYi Micro Hei";
    addRow("Chinese and Japanese", {line}, small);
    addRow("blank lines", {StageLine{"\nBlank lines\n\naround"}}, small);
    line = {"0"};
    for (int row = 1; row < 200; ++row)
        line.text += '\n' + QByteArray::number(row * row);
    for (int alignment : {2, 4}) {
        line.alignment = alignment;
        addRow(qPrintable(QString("200 rows at %1").arg(alignment)), {line}, small);
    }
    line = {line.text.replace('\n', '_')};
    line.alignment = 3;
    addRow("wider than many pictures", {line}, small);

    // Lines that show at the same time. The pictures are those of a film played from its start.
    const auto timed = [](const char *text, int64_t start, int64_t end, int alignment) {
        StageLine line{text};
        line.start = start * 1000000;
        line.duration = (end - start) * 1000000;
        line.alignment = alignment;
        return line;
    };
    const QList<StageLine> two = {timed("The first of two", 0, 4, 2), timed("The second", 1, 8, 2)};
    QTest::newRow("two at the bottom") << two << large << int64_t(2000000);
    QTest::newRow("the first has ended") << two << large << int64_t(5000000);
    addRow("equal starts", {timed("Older", 0, 4, 2), timed("Newer\nof two lines", 0, 4, 2)}, large);
    QTest::newRow("a place becomes free")
        << QList<StageLine>{timed("One", 0, 2, 2), timed("Two", 1, 6, 2), timed("Three", 3, 6, 2),
                            timed("Four", 4, 6, 2)}
        << large << int64_t(5000000);
    QTest::newRow("top and middle")
        << QList<StageLine>{timed("Above", 0, 4, 8), timed("Below", 1, 4, 8),
                            timed("Middle", 0, 4, 5), timed("Lower", 1, 4, 5)}
        << large << int64_t(2000000);
    // The filling comes first, so only its layer puts it above the outline.
    StageLine filling = timed("Filled", 0, 4, 2);
    filling.layer = 1;
    filling.outline = 0.0;
    StageLine outline = timed("Filled", 0, 4, 2);
    outline.outline = 8.0;
    outline.color = outline.outlineColor;
    addRow("an outline and its filling", {filling, outline, timed("Above both", 0, 4, 2)}, large);
}

void OverlayPictures::looksLikeTheExportedLines()
{
    QFETCH(QList<StageLine>, lines);
    QFETCH(QSize, size);
    QFETCH(int64_t, time);
    OverlayStage stage(plainVideo(size));
    for (const StageLine &line : lines)
        stage.add(line);
    const StagePicture ours = stage.picture(time);
    const StagePicture theirs = exported(lines, size, time);
    QCOMPARE(ours.bytes.size(), theirs.bytes.size());
    QVERIFY(!ours.drawnArea(kGray).isEmpty());

    // Letters between two pixels look a little different at each place between them.
    const Match found = match(ours, theirs);
    QVERIFY2(found.offset.manhattanLength() <= 2 && found.difference < 0.25,
             qPrintable(QString("%1 at %2, %3")
                            .arg(found.difference)
                            .arg(found.offset.x())
                            .arg(found.offset.y())));
    if (size.height() > 576)
        return;  // the filter has only the colours of standard television
    for (int plane = 1; plane < 3; ++plane)
        QCOMPARE(mainColor(ours, plane), mainColor(theirs, plane));
}

void OverlayPictures::cornersEncloseTheText_data()
{
    QTest::addColumn<int>("alignment");
    QTest::addColumn<int>("degrees");
    QTest::newRow("bottom") << 2 << 0;
    QTest::newRow("top left") << 7 << 0;
    QTest::newRow("quarter turn") << 5 << 90;
    QTest::newRow("turned") << 6 << 33;
}

void OverlayPictures::cornersEncloseTheText()
{
    QFETCH(int, alignment);
    QFETCH(int, degrees);
    OverlayStage stage(plainVideo({1280, 720}));
    // Full blocks fill their advance width; the line height is larger than they are.
    StageLine line{"\u2588\u2588\u2588\u2588\u2588\u2588"};
    line.alignment = alignment;
    line.degrees = degrees;
    line.outline = 0.0;
    stage.add(line);
    double x[4];
    double y[4];
    QCOMPARE(OrvTextGetCorners(stage.player, x, y), 1);
    const StagePicture picture = stage.picture();

    // Along the text's own axes, 0 to 1 is inside.
    const double alongX = (x[1] - x[0]) * 1280;
    const double alongY = (y[1] - y[0]) * 720;
    const double width = std::hypot(alongX, alongY);
    const double height = std::hypot((x[2] - x[0]) * 1280, (y[2] - y[0]) * 720);
    QVERIFY(std::abs(height - 45 * 720 / 576.0) <= 1.0);
    QVERIFY(std::abs((x[3] - x[1] - x[2] + x[0]) * 1280) < 1e-6);
    double left = 1e9, right = -1e9, top = 1e9, bottom = -1e9;
    for (int row = 0; row < 720; ++row) {
        for (int column = 0; column < 1280; ++column) {
            if (picture.luma(column, row) < (kGray + 235) / 2)
                continue;
            const double dx = column + 0.5 - x[0] * 1280;
            const double dy = row + 0.5 - y[0] * 720;
            const double along = (dx * alongX + dy * alongY) / width;
            const double down = (dy * alongX - dx * alongY) / width;
            left = std::min(left, along);
            right = std::max(right, along);
            top = std::min(top, down);
            bottom = std::max(bottom, down);
        }
    }
    QVERIFY2(std::abs(left) < 2.0 && std::abs(right - width) < 2.0 && top > -2.0 &&
                 bottom < height + 2.0 && bottom - top > height * 0.7,
             qPrintable(QString("%1 to %2 of %3, %4 to %5 of %6")
                            .arg(left)
                            .arg(right)
                            .arg(width)
                            .arg(top)
                            .arg(bottom)
                            .arg(height)));
}

void OverlayPictures::ownCornerChangesNothing_data()
{
    QTest::addColumn<StageLine>("line");
    QTest::addColumn<QSize>("size");
    for (int alignment = 1; alignment <= 9; ++alignment) {
        StageLine line{"A sentence that is long enough to be wrapped between its margins, which "
                       "the position has to keep"};
        line.alignment = alignment;
        line.marginX = 0.1;
        QTest::addRow("alignment %d", alignment) << line << QSize(640, 360);
    }
    QTest::newRow("odd size") << StageLine{"One\nand two"} << QSize(853, 481);
}

void OverlayPictures::ownCornerChangesNothing()
{
    QFETCH(StageLine, line);
    QFETCH(QSize, size);
    OverlayStage stage(plainVideo(size));
    stage.add(line);
    const StagePicture aligned = stage.picture();
    double x[4];
    double y[4];
    QCOMPARE(OrvTextGetCorners(stage.player, x, y), 1);
    OrvTextSetAnchor(stage.player, 7, line.alignment, line.marginX);
    OrvTextSetPosition(stage.player, x[0], y[0]);
    QVERIFY(stage.picture().bytes == aligned.bytes);

    // And again: a position comes back unrounded.
    double nextX[4];
    double nextY[4];
    QCOMPARE(OrvTextGetCorners(stage.player, nextX, nextY), 1);
    QVERIFY(nextX[0] == x[0] && nextY[0] == y[0]);
}

void OverlayPictures::boxFillsTheCorners()
{
    OverlayStage stage(plainVideo({640, 360}));
    for (int degrees : {0, 30}) {
        StageLine line{"In a box"};
        line.degrees = degrees;
        line.alignment = 5;
        stage.removeAll();
        stage.add(line);
        double x[4];
        double y[4];
        QCOMPARE(OrvTextGetCorners(stage.player, x, y), 1);
        const double width = std::hypot((x[1] - x[0]) * 640, (y[1] - y[0]) * 360);
        const double height = std::hypot((x[2] - x[0]) * 640, (y[2] - y[0]) * 360);
        setBox(stage.player, 0xFF000000);
        OrvOverlaySetBackPosition(stage.player, x[0], y[0]);
        OrvOverlaySetBackSize(stage.player, width / 640, height / 360);
        OrvTextSetString(stage.player, "");

        const StagePicture picture = stage.picture();
        double sum = 0.0;
        for (int row = 0; row < 360; ++row) {
            for (int column = 0; column < 640; ++column)
                sum += double(kGray - picture.luma(column, row)) / (kGray - 16);
        }
        QVERIFY2(std::abs(sum / (width * height) - 1.0) < 0.01, qPrintable(QString::number(sum)));
        for (int corner = 0; corner < 4; ++corner) {
            // A little towards the middle it is black, a little outwards it is not.
            const double middleX = (x[0] + x[3]) / 2;
            const double middleY = (y[0] + y[3]) / 2;
            const auto at = [&](double part) {
                return picture.luma(int((middleX + (x[corner] - middleX) * part) * 640),
                                    int((middleY + (y[corner] - middleY) * part) * 360));
            };
            QCOMPARE(at(0.9), 16);
            QCOMPARE(at(1.1), kGray);
        }
    }
}

void OverlayPictures::transparentBoxIsUnseen()
{
    OverlayStage stage(plainVideo({640, 360}));
    const StagePicture empty = stage.picture();
    stage.add(StageLine{"Text"});
    const StagePicture text = stage.picture();
    QVERIFY(text.bytes != empty.bytes);
    setBox(stage.player, 0x00000000);
    OrvOverlaySetBackPosition(stage.player, 0.1, 0.1);
    OrvOverlaySetBackSize(stage.player, 0.8, 0.8);
    QVERIFY(stage.picture().bytes == text.bytes);

    // Nor does one that is no image.
    OrvStream *stream = OrvStreamCreateFromMemory("no image", 8, 1);
    OrvOverlaySetBackImage(stage.player, stream);
    OrvStreamRelease(stream);
    QVERIFY(stage.picture().bytes == text.bytes);

    // Other formats keep their alpha, too.
    QImage image(8, 8, QImage::Format_ARGB32);
    image.fill(Qt::transparent);
    image.setPixelColor(4, 4, Qt::white);
    QByteArray bytes;
    QBuffer buffer(&bytes);
    buffer.open(QIODevice::WriteOnly);
    image.save(&buffer, "PNG");
    stream = OrvStreamCreateFromMemory(bytes.constData(), bytes.size(), 1);
    OrvOverlaySetBackImage(stage.player, stream);
    OrvStreamRelease(stream);
    OrvTextSetString(stage.player, "");
    const QRect area = stage.picture().drawnArea(kGray);
    QVERIFY(area.contains(384 - 4, 216 - 4) && area.width() < 140 && area.height() < 80);
}

void OverlayPictures::drawsTagsAsText()
{
    OverlayStage stage(plainVideo({640, 360}));
    // Each pair is as long as it looks, so nothing was taken for a tag or a line break.
    const auto widthOf = [&](const QByteArray &text) {
        stage.removeAll();
        stage.add(StageLine{text});
        double x[4];
        double y[4];
        return OrvTextGetCorners(stage.player, x, y)
                   ? QSizeF((x[1] - x[0]) * 640, (y[2] - y[0]) * 360)
                   : QSizeF();
    };
    const double line = widthOf("x").height();
    for (const char *text : {"{\\b1}", "a\\Nb", "a\\nb", "a\\hb", "{comment}", "C:\\new\\folder"}) {
        double sum = 0.0;
        for (const char *character = text; *character; ++character) {
            sum += widthOf("l" + QByteArray(character, 1) + "l").width();
            sum -= widthOf("ll").width();
        }
        const QSizeF size = widthOf(text);
        QVERIFY2(std::abs(size.width() - sum) < 12 && size.height() == line, text);
    }
    QVERIFY(widthOf("broken \xC3 character").width() > widthOf("broken character").width());
    QVERIFY(widthOf("   ").isEmpty());
}

void OverlayPictures::usesFontFiles()
{
    // An unknown family, so that only the file can give these letters.
    OverlayStage stage(plainVideo({640, 360}));
    StageLine line{"Letters of a file"};
    line.family = "DejaVu Serif";
    stage.add(line);
    const StagePicture expected = stage.picture();

    QProcess search;
    search.start("fc-match", {"-f", "%{file}", "DejaVu Serif:style=Book"});
    QVERIFY(search.waitForFinished());
    QVERIFY(QFile::copy(search.readAllStandardOutput(), m_media.path("font.dat")));
    stage.removeAll();
    line.family = "No such family";
    stage.add(line);
    QVERIFY(stage.picture().bytes != expected.bytes);
    OrvTextSetFontFile(stage.player, m_media.path("font.dat").toUtf8());
    QVERIFY(stage.picture().bytes == expected.bytes);
    OrvTextSetFontFile(stage.player, m_media.path("missing.dat").toUtf8());
    QVERIFY(!stage.picture().drawnArea(kGray).isEmpty());
}

void OverlayPictures::usesTheFirstFaceInEveryStyle_data()
{
    QTest::addColumn<bool>("bold");
    QTest::addColumn<bool>("italic");
    QTest::newRow("regular") << false << false;
    QTest::newRow("bold") << true << false;
    QTest::newRow("italic") << false << true;
    QTest::newRow("bold italic") << true << true;
}

/// The second face of this collection is monospaced and also answers to the name of the first; the
/// system has both installed.
void OverlayPictures::usesTheFirstFaceInEveryStyle()
{
    QFETCH(bool, bold);
    QFETCH(bool, italic);
    QProcess search;
    search.start("fc-match", {"-f", "%{file}", "WenQuanYi Micro Hei"});
    QVERIFY(search.waitForFinished());
    const QByteArray file = search.readAllStandardOutput();
    QVERIFY2(file.endsWith(".ttc"), file);

    OverlayStage stage(plainVideo({1280, 720}));
    StageLine line;
    line.fontFile = file;
    line.outline = 0.0;
    const auto widthOf = [&](const QByteArray &text) {
        line.text = text;
        stage.removeAll();
        stage.add(line);
        double x[4] = {};
        double y[4] = {};
        OrvTextGetCorners(stage.player, x, y);
        const QRect drawn = stage.picture().drawnArea(kGray);
        const QRectF box(x[0] * 1280, y[0] * 720, (x[1] - x[0]) * 1280, (y[2] - y[0]) * 720);
        // Slanted letters reach out of their advance, by a third of their height at most.
        const bool isInside = box.adjusted(-2, -2, 2 + box.height() / 3, 2).contains(drawn);
        return isInside && drawn.width() > box.width() * 0.8 ? box.width() : -1.0;
    };
    const double regular = widthOf("WWWW");
    line.bold = bold;
    line.italic = italic;
    const double narrow = widthOf("iiii");
    const double wide = widthOf("WWWW");
    QVERIFY2(narrow > 0 && wide > narrow * 2 && std::abs(wide - regular) < regular * 0.1,
             qPrintable(QString("%1, %2, regular %3").arg(narrow).arg(wide).arg(regular)));
    const StagePicture styled = stage.picture();
    line.bold = line.italic = false;
    widthOf("WWWW");
    QCOMPARE(stage.picture().bytes != styled.bytes, bold || italic);
}

void OverlayPictures::lettersKeepTheirShapeOnWidePixels()
{
    const auto areaOn = [this](const QString &name, const QString &filter) {
        OverlayStage stage(m_media.make(name, "-f lavfi -i color=c=gray:s=720x576:r=5:d=2 -vf " +
                                                  filter + " -c:v libx264 -qp 0"));
        StageLine line{"OOOOOO"};
        line.degrees = 90;
        line.alignment = 5;
        stage.add(line);
        const QRect turned = stage.picture().drawnArea(kGray);
        OrvTextSetRotation(stage.player, 0);
        const QRect upright = stage.picture().drawnArea(kGray);
        return QPair<QRect, QRect>(turned, upright);
    };
    const auto [turned, upright] = areaOn("wide.mkv", "format=yuv420p,setsar=64/45");
    QVERIFY(std::abs(turned.height() - upright.width() * 64 / 45.0) < 4);
    QVERIFY(std::abs(upright.height() - turned.width() * 64 / 45.0) < 4);
}

void OverlayPictures::standsStillInEveryLocale()
{
    OverlayStage stage(plainVideo({640, 360}));
    stage.add(StageLine{"With a point"});
    OrvTextSetPosition(stage.player, 0.30123, 0.40123);
    const StagePicture expected = stage.picture();

    const CommaLocale comma;
    QVERIFY(comma.isActive());
    OrvTextSetPosition(stage.player, 0.0, 0.0);
    stage.picture();
    OrvTextSetPosition(stage.player, 0.30123, 0.40123);
    QVERIFY(stage.picture().bytes == expected.bytes);
}

static const RegisterTest<OverlayPictures> s_registered("asan slow");

#include "OverlayPictures.moc"
