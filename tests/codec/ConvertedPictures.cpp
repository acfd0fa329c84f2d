#include "CommaLocale.h"
#include "JudgedMedia.h"
#include "RegisterTest.h"
#include "TestJob.h"

#include <QPainter>

namespace {

const QString kStill = "-f lavfi -i testsrc2=s=%1:r=25:d=0.12 -pix_fmt yuv420p -qp 0 ";

/// The largest mean difference of a colour in any block of 8 x 8 pixels: small for what encoding
/// and scaling do, large for a letter or an edge in another place.
int difference(const QImage &one, const QImage &other)
{
    if (one.isNull() || one.size() != other.size())
        return 255;
    int largest = 0;
    for (int top = 0; top + 8 <= one.height(); top += 4) {
        for (int left = 0; left + 8 <= one.width(); left += 4) {
            int sums[3] = {};
            for (int i = 0; i < 64; ++i) {
                const QRgb a = one.pixel(left + i % 8, top + i / 8);
                const QRgb b = other.pixel(left + i % 8, top + i / 8);
                sums[0] += qRed(a) - qRed(b);
                sums[1] += qGreen(a) - qGreen(b);
                sums[2] += qBlue(a) - qBlue(b);
            }
            for (const int sum : sums)
                largest = std::max(largest, std::abs(sum) / 64);
        }
    }
    return largest;
}

/// Around all that is not black.
QRect inked(const QImage &picture)
{
    QRect area;
    for (int y = 0; y < picture.height(); ++y) {
        for (int x = 0; x < picture.width(); ++x) {
            if (qGray(picture.pixel(x, y)) > 40)
                area |= QRect(x, y, 1, 1);
        }
    }
    return area;
}

void setImage(Params params, const QByteArray &path)
{
    OrvConvSetWatermarkCount(params, 1);
    OrvConvSelectWatermark(params, 0);
    OrvConvSetImageWmStream(params, fileStream(path).get());
}

}  // namespace

/// Pictures of a conversion beside those that the ffmpeg program makes of the same input.
class ConvertedPictures : public QObject
{
    Q_OBJECT

private slots:
    void initTestCase();
    void shapes_data();
    void shapes();
    void keepsColors_data();
    void keepsColors();
    void keepsColorsWithoutMarks();
    void burnsSubtitlesIn_data();
    void burnsSubtitlesIn();
    void showsSubtitlesAtTheTimesOfTheInput_data();
    void showsSubtitlesAtTheTimesOfTheInput();
    void laysImagesOver_data();
    void laysImagesOver();
    void letsAVideoRunAlong();
    void writesTexts_data();
    void writesTexts();
    void takesOutsideTextAsItIs();

private:
    QImage converted(const QByteArray &input, const SetUp &setUp);

    JudgedMedia m_media;
    QByteArray m_still;
    QByteArray m_black;
    QByteArray m_logo;
};

void ConvertedPictures::initTestCase()
{
    m_still = m_media.make("still.mp4", kStill.arg("320x180"));
    m_black = m_media.make("black.mp4", "-f lavfi -i color=black:s=320x180:r=25:d=2");
    // Red, green and half transparent blue quarters, and one that is not there.
    QImage logo(80, 40, QImage::Format_ARGB32);
    logo.fill(Qt::transparent);
    QPainter painter(&logo);
    painter.fillRect(0, 0, 40, 20, QColor(200, 40, 40));
    painter.fillRect(40, 0, 40, 20, QColor(40, 200, 40));
    painter.fillRect(0, 20, 40, 20, QColor(40, 40, 200, 128));
    m_logo = m_media.path("logo.png").toUtf8();
    QVERIFY(logo.save(m_logo));
    logo.fill(Qt::transparent);
    painter.fillRect(0, 0, 40, 40, Qt::black);
    QVERIFY(logo.scaled(8, 2).save(m_media.path("left.png")));
}

/// Null when the job does not complete.
QImage ConvertedPictures::converted(const QByteArray &input, const SetUp &setUp)
{
    const QString output = m_media.path("out.mkv");
    const auto best = [&setUp](Params params) {
        OrvConvSetVideoQuality(params, 100);
        setUp(params);
    };
    return TestJob().convert(input, output, best, 0, 100) == "complete" ? m_media.picture(output)
                                                                        : QImage();
}

void ConvertedPictures::shapes_data()
{
    QTest::addColumn<QByteArray>("input");
    QTest::addColumn<QString>("filters");
    QTest::addColumn<SetUp>("setUp");
    const auto row = [this](const char *name, const char *filters, const SetUp &setUp,
                            const QByteArray &input = {}) {
        QTest::newRow(name) << (input.isEmpty() ? m_still : input) << filters << setUp;
    };
    row("stretched", "scale=200:200", [](Params p) {
        OrvConvSetVideoSize(p, 201, 200);
        OrvConvSetCropFill(p, 0, 0);
    });
    row("fitted", "scale=160:90,pad=160:162:0:36:0x2060C0", [](Params p) {
        OrvConvSetVideoSize(p, 160, 162);
        OrvConvSetCropFill(p, 1, 0xFF2060C0);
    });
    row("cut, partly outside", "crop=160:90:160:18",
        [](Params p) { OrvConvSetCropRect(p, 0.5, 0.1, 0.7, 0.5); });
    row("half a turn", "hflip,vflip", [](Params p) { OrvConvSetRotation(p, -180); });
    row("frame, cut, turn and size",
        "pad=320:320:0:70:0xC06020,crop=240:160:80:0,transpose=clock,pad=200:240:20:0:0xC06020",
        [](Params p) {
            OrvConvSetCropFrameSize(p, 640, 640);
            OrvConvSetCropRect(p, 0.25, 0, 0.75, 0.5);
            OrvConvSetRotation(p, 90);
            OrvConvSetVideoSize(p, 200, 240);
            OrvConvSetCropFill(p, 1, 0xFFC06020);
        });
    row("nothing but fill", "crop=320:32,drawbox=c=0x20C060:t=fill", [](Params p) {
        OrvConvSetCropFrameSize(p, 320, 320);
        OrvConvSetCropRect(p, 0, 0, 1, 0.1);
        OrvConvSetCropFill(p, 1, 0xFF20C060);
    });
    row(
        "upright first", "crop=90:320:0:0,transpose=cclock",
        [](Params p) {
            OrvConvSetCropRect(p, 0, 0, 0.5, 1);
            OrvConvSetRotation(p, 270);
        },
        m_media.turn("still.mp4", 270, "phone.mp4"));
    row(
        "wide pixels", "scale=320:180", [](Params) {},
        m_media.make("wide.mp4", kStill.arg("160x180") + "-vf setsar=2"));
    row(
        "odd size in RGB", "crop=320:180:0:0", [](Params) {},
        m_media.make("odd.png", "-f lavfi -i testsrc=s=321x181 -frames:v 1"));
    row("effects", "eq=contrast=0.7:brightness=0.1:saturation=0.5:gamma=1.6,hue=h=70",
        [](Params p) {
            OrvConvSetVideoEffectA(p, 70);
            OrvConvSetVideoEffectB(p, 10);
            OrvConvSetVideoEffectC(p, 50);
            OrvConvSetVideoEffectD(p, 160);
            OrvConvSetVideoEffectE(p, 70);
        });
}

void ConvertedPictures::shapes()
{
    QFETCH(QByteArray, input);
    QFETCH(QString, filters);
    QFETCH(SetUp, setUp);
    const QImage expected = m_media.picture(input, "format=yuv420p," + filters);
    const QImage picture = converted(input, setUp);
    QCOMPARE(picture.size(), expected.size());
    const int off = difference(picture, expected);
    QVERIFY2(off <= 12, QByteArray::number(off));
}

void ConvertedPictures::keepsColors_data()
{
    QTest::addColumn<int>("from");  // rows
    QTest::addColumn<int>("to");
    QTest::addColumn<int>("codec");
    QTest::addColumn<QString>("marks");
    QTest::newRow("down") << 720 << 360 << int(OrvCodecH264) << "tv smpte170m";
    QTest::newRow("up") << 360 << 720 << int(OrvCodecH264) << "tv bt709";
    QTest::newRow("MJPEG") << 720 << 721 << int(OrvCodecMjpeg) << "pc bt470bg";
    QTest::newRow("VP8") << 720 << 720 << int(OrvCodecVp8) << "tv smpte170m";
}

void ConvertedPictures::keepsColors()
{
    QFETCH(int, from);
    QFETCH(int, to);
    QFETCH(int, codec);
    QFETCH(QString, marks);
    const QByteArray input =
        m_media.make(QString("green%1.mp4").arg(from),
                     QString("-f lavfi -i color=0x20C040:s=%1x%1:d=0.04,format=rgb24 -vf "
                             "scale=out_color_matrix=%2 -colorspace %2 -pix_fmt yuv420p")
                         .arg(from)
                         .arg(from > 576 ? "bt709" : "smpte170m"));
    const QImage picture = converted(input, [=](Params p) {
        OrvConvSetVideoCodec(p, codec);
        OrvConvSetVideoSize(p, to + 80, to);
        OrvConvSetCropFill(p, 1, 0xFF20C040);
    });
    QImage expected(to + 80, to, QImage::Format_RGB32);
    expected.fill(0xFF20C040);
    const int off = difference(picture, expected);
    QVERIFY2(off <= 4, QByteArray::number(off));
    QCOMPARE(m_media.facts(m_media.path("out.mkv"), "stream=color_range,color_space"), marks);
}

/// An AVI file cannot tell the matrix, and players take wide films for BT.709.
void ConvertedPictures::keepsColorsWithoutMarks()
{
    const QByteArray input =
        m_media.make("wide.png", "-f lavfi -i color=0x20C040:s=1280x536 -frames:v 1");
    const QString output = m_media.path("wide.avi");
    const auto setUp = [](Params p) {
        OrvConvSetVideoCodec(p, OrvCodecXvid);
    };
    QCOMPARE(TestJob().convert(input, output, setUp), "complete");
    QImage expected(1280, 536, QImage::Format_RGB32);
    expected.fill(0xFF20C040);
    const int off = difference(m_media.picture(output, "setparams=colorspace=bt709"), expected);
    QVERIFY2(off <= 4, QByteArray::number(off));
}

void ConvertedPictures::burnsSubtitlesIn_data()
{
    const QByteArray ass = m_media.write(
        "styled.ass",
        "[Script Info]\nScriptType: v4.00+\nPlayResX: 640\nPlayResY: 360\n[V4+ Styles]\n"
        "Format: Name, Fontname, Fontsize, PrimaryColour, Outline, Alignment, ScaleX, ScaleY\n"
        "Style: Big,DejaVu Serif,60,&H0000FFFF,3,2,100,100\n[Events]\n"
        "Format: Layer, Start, End, Style, Name, MarginL, MarginR, MarginV, Effect, Text\n"
        "Dialogue: 0,0:00:00.00,0:00:01.00,Big,,0,0,0,,One {\\i1\\c&HFF8000&}two\n"
        "Dialogue: 0,0:00:00.00,0:00:01.00,Big,,0,0,0,,{\\pos(300,120)\\frz20}Turned\n");
    const QByteArray srt =
        m_media.write("plain.srt", "1\n00:00:00,000 --> 00:00:01,000\nPlain <b>text</b>\n");
    const QByteArray both = m_media.make(
        "both.mkv", "-i still.mp4 -i plain.srt -i styled.ass -map 0 -map 1 -map 2 -c copy");
    QTest::addColumn<QByteArray>("input");
    QTest::addColumn<QString>("filters");
    QTest::addColumn<SetUp>("setUp");
    QTest::newRow("file") << m_still << "subtitles=styled.ass"
                          << SetUp([=](Params p) { OrvConvSetSubtitleFile(p, ass); });
    QTest::newRow("second stream") << both << "subtitles=styled.ass"
                                   << SetUp([](Params p) { OrvConvSelectSubtitleStream(p, 1); });
    QTest::newRow("switched off") << both << "null" << SetUp([](Params p) {
        OrvConvSelectSubtitleStream(p, 1);
        OrvConvSetSubtitleFlag(p, 1);
    });
    QTest::newRow("font and scale, after the turn")
        << m_still
        << "hflip,vflip,subtitles=plain.srt:force_style='Fontname=DejaVu Serif,ScaleX=3,ScaleY=2'"
        << SetUp([=](Params p) {
               OrvConvSetRotation(p, 180);
               OrvConvSetSubtitleFile(p, srt);
               OrvConvSetSubtitleFont(p, "DejaVu Serif");
               OrvConvSetSubtitleStylePair(p, 300, 200);
           });
}

void ConvertedPictures::burnsSubtitlesIn()
{
    QFETCH(QByteArray, input);
    QFETCH(QString, filters);
    QFETCH(SetUp, setUp);
    const int off = difference(converted(input, setUp), m_media.picture(input, filters));
    QVERIFY2(off <= 16, QByteArray::number(off));
}

void ConvertedPictures::showsSubtitlesAtTheTimesOfTheInput_data()
{
    QTest::addColumn<int>("rate");  // 0: that of the input
    QTest::addColumn<int>("count");
    QTest::newRow("each picture once") << 0 << 10;
    QTest::newRow("pictures repeated") << 200 << 40;
}

void ConvertedPictures::showsSubtitlesAtTheTimesOfTheInput()
{
    QFETCH(int, rate);
    QFETCH(int, count);
    // A half transparent line that covers the picture from 0.8 s to 1.2 s.
    const QByteArray file = m_media.write(
        "white.ass",
        "[Script Info]\nScriptType: v4.00+\n[Events]\n"
        "Format: Layer, Start, End, Style, Name, MarginL, MarginR, MarginV, Effect, Text\n"
        "Dialogue: 0,0:00:00.80,0:00:01.20,Default,,0,0,0,,"
        "{\\an7\\pos(0,0)\\1a&H60&\\p1}m 0 0 l 999 0 999 999 0 999\n");
    const QString output = m_media.path("timed.mp4");
    const auto setUp = [&](Params p) {
        OrvConvSetSubtitleFile(p, file);
        OrvConvSetSubtitleTimeOffset(p, 200000);
        OrvConvSetSpeedA(p, 200);
        OrvConvSetVideoFrameRate(p, rate, 1);
    };
    QCOMPARE(TestJob().convert(m_black, output, setUp, 400), "complete");
    QCOMPARE(m_media.flashes(output), QVector<int>{300});
    QVector<int> levels = m_media.brightnesses(output);
    levels.erase(std::remove_if(levels.begin(), levels.end(), [](int level) { return level < 20; }),
                 levels.end());
    QCOMPARE(unless(levels, QVector<int>(count, 152), 4), "");
}

void ConvertedPictures::laysImagesOver_data()
{
    QTest::addColumn<QString>("filters");  // for the image
    QTest::addColumn<QString>("place");
    QTest::addColumn<SetUp>("setUp");
    const auto row = [](const char *name, const char *filters, const char *place,
                        const SetUp &setUp) {
        QTest::newRow(name) << filters << place << setUp;
    };
    row("by position", "null", "80:90",
        [](Params p) { OrvConvSetImageWmFixedRealPair(p, 0.25, 0.5); });
    row("aligned and faint", "colorchannelmixer=aa=0.5", "W-w-32:H-h-36", [](Params p) {
        OrvConvSetImageWmModeValue(p, 2);
        OrvConvSetImageWmModeRealA(p, 0.1);
        OrvConvSetImageWmModeRealB(p, 0.2);
        OrvConvSetImageWmOpacity(p, 128);
    });
    row("part, scaled", "crop=40:40:20:0,scale=80:20:flags=neighbor", "0:0", [](Params p) {
        OrvConvSetImageWmRect(p, 0.25, 0, 0.5, 1);
        OrvConvSetImageWmPairA(p, 200, 50);
    });
    row("turned about its middle", "transpose=clock", "100:70", [](Params p) {
        OrvConvSetImageWmFixedRealPair(p, 0.25, 0.5);
        OrvConvSetImageWmAngle(p, -270);
    });
    row("turned in a corner", "transpose=cclock", "0:0", [](Params p) {
        OrvConvSetImageWmModeValue(p, 17);
        OrvConvSetImageWmAngle(p, 270);
    });
    const QByteArray mask = m_media.path("left.png").toUtf8();
    row("masked by a file", "crop=40:40:0:0", "0:0",
        [=](Params p) { OrvConvSetImageWmFile2(p, mask); });
    row("masked by a stream", "crop=40:40:0:0", "0:0",
        [=](Params p) { OrvConvSetImageWmStream2(p, fileStream(mask).get()); });
    row("a later slot on top",
        "split[a][b];[a]pad=120:40:color=black@0[c];[c][b]overlay=40:0:format=rgb", "0:0",
        [this](Params p) {
            OrvConvSetWatermarkCount(p, 2);
            OrvConvSelectWatermark(p, 1);
            OrvConvSetImageWmStream(p, fileStream(m_logo).get());
            OrvConvSetImageWmFixedRealPair(p, 0.125, 0);
            OrvConvSelectWatermark(p, 2);
            OrvConvSetImageWmOpacity(p, 0);
        });
}

void ConvertedPictures::laysImagesOver()
{
    QFETCH(QString, filters);
    QFETCH(QString, place);
    QFETCH(SetUp, setUp);
    const QImage expected = m_media.picture(
        m_still, QString("movie=logo.png,%1[logo];[in][logo]overlay=%2").arg(filters, place));
    const QImage picture = converted(m_still, [&](Params p) {
        setImage(p, m_logo);
        setUp(p);
    });
    const int off = difference(picture, expected);
    QVERIFY2(off <= 16, QByteArray::number(off));
}

void ConvertedPictures::letsAVideoRunAlong()
{
    // Turns white at 0.4 s, and ends so at 0.6 s.
    const QByteArray video = m_media.make(
        "mark.mp4",
        "-f lavfi -i color=black:s=32x18:r=10:d=0.6,drawbox=c=white:t=fill:enable=gte(n\\,4)");
    const std::unique_ptr<OrvPlayer, decltype(&OrvPlayerDestroy)> player(OrvPlayerCreate(1),
                                                                         OrvPlayerDestroy);
    QVERIFY(OrvPlayerOpenFile(player.get(), video, 0, 0, 0, 0));
    const auto setUp = [&](Params p) {
        OrvConvSetWatermarkCount(p, 1);
        OrvConvSetImageWmMedia(p, player.get());
        OrvConvSetImageWmPairA(p, 1000, 1000);
        OrvPlayerCloseInput(player.get());
    };
    const QString output = m_media.path("along.mp4");
    QCOMPARE(TestJob().convert(m_black, output, setUp, 1000), "complete");
    QCOMPARE(m_media.flashes(output), QVector<int>{400});
    QVERIFY(m_media.brightnesses(output).last() > 200);
    QCOMPARE(TestJob().convert(m_black, output, setUp), "refused");  // the player has nothing open
}

void ConvertedPictures::writesTexts_data()
{
    QTest::addColumn<QString>("tags");  // of the same text in a script of the picture's size
    QTest::addColumn<SetUp>("setUp");
    QTest::newRow("by position") << "\\an7\\pos(80,90)\\fs45" << SetUp([](Params p) {
        OrvConvSetTextWmFixedRealPair(p, 0.25, 0.5);
    });
    QTest::newRow("aligned, scaled, coloured and faint")
        << "\\an3\\pos(288,144)\\fs45\\fscx150\\fscy50\\c&H00C0FF&\\alpha&H7F&"
        << SetUp([](Params p) {
               OrvConvSetTextWmModeValue(p, 2);
               OrvConvSetTextWmModeRealA(p, 0.1);
               OrvConvSetTextWmModeRealB(p, 0.2);
               OrvConvSetTextWmPairA(p, 150, 50);
               OrvConvSetTextWmColorA(p, 0xFFFFC000);
               OrvConvSetTextWmOpacity(p, 128);
           });
}

void ConvertedPictures::writesTexts()
{
    QFETCH(QString, tags);
    QFETCH(SetUp, setUp);
    m_media.write(
        "text.ass",
        "[Script Info]\nScriptType: v4.00+\nPlayResX: 320\nPlayResY: 180\n[Events]\n"
        "Format: Layer, Start, End, Style, Text\nDialogue: 0,0:00:00.00,0:00:01.00,Default,"
        "{\\fnDejaVu Serif\\b0\\bord0\\shad0" +
            tags.toUtf8() + "}Mark\n");
    const QImage picture = converted(m_black, [&](Params p) {
        OrvConvSetWatermarkCount(p, 1);
        OrvConvSetTextWmText(p, "Mark");
        OrvConvSetTextWmFont(p, "DejaVu Serif");
        OrvConvSetTextWmFontSize(p, 64);
        setUp(p);
    });
    const int off = difference(picture, m_media.picture(m_black, "ass=text.ass"));
    QVERIFY2(off <= 20, QByteArray::number(off));
}

void ConvertedPictures::takesOutsideTextAsItIs()
{
    const QString odd = "a'b:c,d;[e]%d\\{f}=|";
    const QByteArray input = m_media.write(odd + ".mp4", m_media.read("black.mp4"));
    const QByteArray subtitle =
        m_media.write(odd + ".srt", "1\n00:00:00,000 --> 00:00:01,000\nLine\n");
    const QByteArray image = m_media.write(odd + ".png", m_media.read("logo.png"));
    const QString output = m_media.path(odd + ".mkv");
    const auto setUp = [&](Params p) {
        OrvConvAddChapter(p, 0, 100000, odd.toUtf8());
        OrvConvSetSubtitleFile(p, subtitle);
        OrvConvSetSubtitleFont(p, odd.toUtf8());
        setImage(p, image);
        OrvConvSetTextWmText(p, "{\\alpha&HFF&}" + odd.toUtf8());
        OrvConvSetTextWmFont(p, "DejaVu Serif");
        OrvConvSetTextWmFixedRealPair(p, 0, 0.4);
        OrvConvSetVideoEffectD(p, 90);
        OrvConvSetVideoQuality(p, 61);
    };
    QCOMPARE(TestJob().convert(input, output, setUp, 0, 100), "complete");
    const QImage picture = m_media.picture(output);
    QCOMPARE(m_media.facts(output, "chapter_tags=title"), odd);
    QVERIFY(!inked(picture.copy(0, 0, 320, 50)).isEmpty());
    QVERIFY(inked(picture.copy(0, 60, 320, 60)).width() > 150);
    QVERIFY(!inked(picture.copy(0, 140, 320, 40)).isEmpty());
    QCOMPARE(TestJob().convert(image, m_media.path("image.mkv")), "complete");

    const CommaLocale locale;
    QVERIFY(locale.isActive());
    QCOMPARE(TestJob().convert(input, output, setUp, 0, 100), "complete");
    QCOMPARE(m_media.picture(output), picture);
}

static const RegisterTest<ConvertedPictures> s_registered("slow");

#include "ConvertedPictures.moc"
