#include "ConvertSamples.h"
#include "RegisterTest.h"
#include "SubMedia.h"

using namespace SubMedia;
using namespace VX_MEDIA_COM;

namespace {

/// Around the pixels that are not black.
QRect inkOf(const QImage &image)
{
    QRect ink;
    for (int y = 0; y < image.height(); ++y) {
        for (int x = 0; x < image.width(); ++x) {
            if (QColor(image.pixel(x, y)).value() > 60)
                ink |= QRect(x, y, 1, 1);
        }
    }
    return ink;
}

}  // namespace

/// Each setting of the records that concerns the picture shows in it.
class PictureSettingsTest : public QObject
{
    Q_OBJECT

    /// Pictures next to lossless, and no sound.
    Info pictureJob(const Change &change) const
    {
        Info info = m_samples.job("out.mkv");
        info.video.quality = 100;
        info.audio.codecId = OrvCodecNone;
        info.trim.duration = 1000000;
        change(info);
        return info;
    }

    /// Half a second into the conversion of a black film with two subtitle streams.
    QImage drawn(const Change &change) const
    {
        m_samples.write("low.srt", "1\n00:00:00,000 --> 00:00:01,000\nMinimum wage\n");
        m_samples.write("high.srt", "1\n00:00:00,000 --> 00:00:01,000\n{\\an8}Minimum wage\n");
        Info info = pictureJob(change);
        info.inputPath = m_samples.make("black.mkv", "-f lavfi -i color=black:320x180:25:1 -i "
                                                     "low.srt -i high.srt -map 0 -map 1 -map 2");
        return m_samples.convert(info) == m_samples.kDone ? m_samples.picture("out.mkv", 0.5)
                                                          : QImage();
    }

    static void addPictureRow(const char *name, const Change &change, const char *filters)
    {
        QTest::newRow(name) << change << filters;
    }

    void addCropRows() const
    {
        const auto row = addPictureRow;
        row(
            "part",
            [](Info &i) {
                i.crop.rect = {0.5, 0.2, 0.25, 0.6};
            },
            "crop=80:108:160:36");
        row(
            "turned", [](Info &i) { i.crop.rotation = 90; }, "transpose=clock");
        const Change square = [](Info &i) {
            i.video.width = i.video.height = 320;
            i.crop.fillColor = 0xFF0000FF;
            i.crop.fittedRect = {0, 0, 0.5, 0.5};
        };
        row("filled", square, "pad=320:320:0:70:blue");
        const Change stretched = [=](Info &i) {
            square(i);
            i.crop.fillMode = 0;
            i.crop.fitFlag = 1;
        };
        row("stretched", stretched, "scale=320:320");
        const Change fitted = [](Info &i) {
            i.video = {0, 240, 320, 0, 0, 0, 0, 100};
            i.crop.rotation = -90;
            i.crop.fitFlag = 1;
            i.crop.rect = {0, 0, 0.1, 0.1};
            i.crop.fittedRect = {0, 0, 0.5, 1};
        };
        row("fitted to the output", fitted,
            "pad=320:240:0:30,crop=160:240:0:0,transpose=cclock,scale=240:320");
        const auto framed = [](int mode, int rotation) {
            return [=](Info &i) {
                i.crop.cropMode = mode;
                i.crop.fitFlag = mode / 2;
                i.crop.rotation = rotation;
                i.crop.frameWidth = mode == 2 && rotation == 90 ? 240 : 320;
                i.crop.frameHeight = 560 - i.crop.frameWidth;
            };
        };
        row("frame", framed(0, 90), "pad=320:240:0:30,transpose=clock");
        row("turned frame", framed(2, 90), "pad=320:240:0:30,transpose=clock");
        row("turned frame, half a turn", framed(2, -180), "pad=320:240:0:30,hflip,vflip");
    }

    void addImageRows() const
    {
        const QString logo = m_samples.make(
            "logo.png", "-f lavfi -i color=white:40x20,drawbox=0:0:20:20:red:fill -frames:v 1");
        const QString mask = m_samples.make(
            "mask.png", "-f lavfi -i color=s=20x20,format=rgba,pad=40:20:0:0:black@0 -frames:v 1");
        const auto row = [=](const char *name, const auto &change, const char *filters) {
            const Change whole = [=](Info &info) {
                QImageWatermarkSettings &image = addImage(info);
                image.imagePath = logo;
                change(image);
            };
            QTest::newRow(name) << whole
                                << QString("movie=logo.png,%1[w];[0][w]overlay=%2")
                                       .arg(QString(filters).section('@', 0, 0),
                                            QString(filters).section('@', 1));
        };
        using Image = QImageWatermarkSettings;
        row(
            "image placed",
            [](Image &w) {
                w.place.position = {0.25, 0.5};
            },
            "null@80:90");
        row(
            "image aligned",
            [](Image &w) {
                w.place = {{200.9, 100}, true, {}, 2, {0.05, 0.2}};
            },
            "scale=80:20@224:124");
        row(
            "image faint", [](Image &w) { w.opacity = 128; },
            "format=rgba,colorchannelmixer=aa=0.5@0:0");
        row(
            "image part",
            [](Image &w) {
                w.rect = {0.5, 0, 0.5, 1};
            },
            "crop=20:20:20:0@0:0");
        const auto turned = [](Image &w) {
            w.place.position = {0.25, 0.5};
            w.angle = -90;
            w.isHalfTurned = true;
        };
        row("image turned", turned, "transpose=clock@90:80");
        row(
            "image masked", [=](Image &w) { w.maskPath = mask; }, "crop=20:20:0:0@0:0");
        const auto streams = [=](Image &w) {
            w.imageStream = streamOfFile(logo);
            w.maskStream = streamOfFile(mask);
            w.imagePath = w.maskPath = "/nowhere";
        };
        row("streams before paths", streams, "crop=20:20:0:0@0:0");
        const auto player = [=](Image &w) {
            w.imagePlayer = playerOf(logo);
            w.imageStream = streamOfFile(mask);
        };
        row("player before stream", player, "null@0:0");
    }

    ConvertSamples m_samples;

private slots:
    void picture_data()
    {
        QTest::addColumn<Change>("change");
        QTest::addColumn<QString>("filters");
        const auto row = addPictureRow;
        row(
            "defaults", [](Info &) {}, "null");
        row(
            "trim", [](Info &i) { i.trim.start = 800000; }, "trim=0.8,setpts=PTS-STARTPTS");
        row(
            "speed", [](Info &i) { i.audioEffect.speed = 50; }, "setpts=2*PTS");
        row(
            "contrast", [](Info &i) { i.videoEffect.contrast = 50; }, "eq=contrast=0.5");
        row(
            "brightness", [](Info &i) { i.videoEffect.brightness = 30; }, "eq=brightness=0.3");
        row(
            "saturation", [](Info &i) { i.videoEffect.saturation = 20; }, "eq=saturation=0.2");
        row(
            "gamma", [](Info &i) { i.videoEffect.gamma = 200; }, "eq=gamma=2");
        row(
            "hue", [](Info &i) { i.videoEffect.hue = 90; }, "hue=h=90");
        addCropRows();
        addImageRows();
    }

    void picture()
    {
        QFETCH(Change, change);
        QFETCH(QString, filters);
        QCOMPARE(m_samples.convert(pictureJob(change)), m_samples.kDone);
        const double difference = worstDifference(m_samples.picture("out.mkv", 0.4),
                                                  m_samples.picture("film.mkv", 0.4, filters));
        QVERIFY2(difference < 12, qPrintable(QString::number(difference)));
    }

    void subtitleChoice_data()
    {
        QTest::addColumn<int>("choice");
        QTest::addColumn<QString>("filters");
        QTest::newRow("below none") << INT_MIN << "null";
        QTest::newRow("first stream") << 1 << "subtitles=low.srt";
        QTest::newRow("last stream") << 2 << "subtitles=high.srt";
        QTest::newRow("none") << 3 << "null";
        QTest::newRow("file") << 4 << "subtitles=other.srt";
    }

    void subtitleChoice()
    {
        QFETCH(int, choice);
        QFETCH(QString, filters);
        const QByteArray file =
            m_samples.write("other.srt", "1\n00:00:00,000 --> 00:00:01,000\nOther\n");
        const QImage image = drawn([&](Info &i) { i.selection = {0, 0, choice, 2, file.data()}; });
        QVERIFY(worstDifference(image, m_samples.picture("black.mkv", 0.5, filters)) < 12);
    }

    void subtitleStyle()
    {
        const auto styled = [this](const QSubtitleSettings &style) {
            return drawn([&](Info &info) {
                info.selection = {0, 0, 1, 2, {}};
                info.subtitleStyle = style;
            });
        };
        const QImage judged = m_samples.picture(
            "black.mkv", 0.5,
            "subtitles=low.srt:force_style='Fontname=DejaVu Serif,ScaleX=2,ScaleY=1.5'");
        QVERIFY(worstDifference(styled({200, 150, 400, "@DejaVu Serif"}), judged) < 12);
        QVERIFY(worstDifference(styled({100, 100, 600, {}}), m_samples.picture("black.mkv", 0)) <
                1);
    }

    void textWatermarks()
    {
        const auto written = [this](const std::function<void(QTextWatermarkSettings &)> &change) {
            return drawn([&](Info &info) {
                QTextWatermarkSettings &text = addText(info);
                text.text = "██";
                text.fontFamily = "DejaVu Sans";
                text.fontSize = 64;
                change(text);
            });
        };
        const auto isNear = [](QPoint one, QPoint other) {
            return (one - other).manhattanLength() <= 4;
        };
        const QImage faint = written([](auto &text) {
            text.place.position = {0.25, 0.5};
            text.color = 0xFF00FF00;
            text.opacity = 128;
        });
        const QRect plain = inkOf(faint);
        QVERIFY(isNear(plain.topLeft(), {80, 90}) && qAbs(plain.height() - 45) <= 2);
        const QColor color = faint.pixel(plain.center() - QPoint(10, 0));
        QVERIFY(color.red() < 10 && qAbs(color.green() - 128) < 10);

        const QRect wide = inkOf(written([](auto &text) {
            text.place = {{200, 50}, true, {}, 2, {0.05, 0.2}};
        }));
        QVERIFY(isNear(wide.bottomRight(), {304, 144}));
        QVERIFY(isNear({wide.width(), wide.height()}, {plain.width() * 2, plain.height() / 2}));
        const QRect narrow =
            inkOf(written([](auto &text) { text.fontFamily = "@DejaVu Sans Mono"; }));
        QVERIFY(narrow.width() > 0 && narrow.width() < plain.width() - 5);
    }

    void imagesAndTextsShareTheirSlots()
    {
        const QString red = m_samples.make("red.png", "-f lavfi -i color=red:40x40 -frames:v 1");
        const QImage image = drawn([&](Info &info) {
            for (int i = 0; i < 2; ++i) {
                QImageWatermarkSettings &square = addImage(info);
                square.imagePath = red;
                square.place.position = {i * 0.25, 0};
            }
            // The second image covers the first text; the third text has a slot of its own.
            for (const double x : {0.25, 0.0, 0.5}) {
                QTextWatermarkSettings &text = addText(info);
                text.text = "█";
                text.fontSize = 50;
                text.place.position = {x, 0};
            }
        });
        const auto seen = [&](int x) {
            const QColor color = image.pixel(x + 8, 16);
            return color.green() > 200 ? "text" : color.red() > 200 ? "image" : "nothing";
        };
        QCOMPARE(QStringList({seen(0), seen(80), seen(160), seen(240)}).join(' '),
                 "text image text nothing");
    }
};

static RegisterTest<PictureSettingsTest> registered("slow");

#include "PictureSettingsTest.moc"
