#include "RegisterTest.h"
#include "TestMedia.h"
#include "orvane.h"

#include <QImage>

#include <thread>

namespace {

struct Reader
{
    OrvReader *handle = OrvReaderCreate(-1);
    ~Reader() { OrvReaderDestroy(handle); }
    operator OrvReader *() const { return handle; }
};

struct Event
{
    int track;
    int64_t start;
    int64_t duration;
    QByteArray text;
};

QVector<Event> eventsOf(OrvReader *reader)
{
    QVector<Event> events;
    Event event;
    while (const char *text =
               OrvReaderReadSubtitle(reader, &event.track, &event.start, &event.duration)) {
        event.text = text;
        events << event;
    }
    return events;
}

/// The text alone, behind the eight fields before it.
QByteArray textOf(const Event &event)
{
    return event.text.split(',').mid(8).join(',');
}

}  // namespace

class MediaReader : public QObject
{
    Q_OBJECT

private slots:
    void probes_data();
    void probes();
    void refusesWhatIsNoMedium_data();
    void refusesWhatIsNoMedium();
    void opensAvif();
    void readsChaptersTagsAndCover();
    void readsEmbeddedSubtitles_data();
    void readsEmbeddedSubtitles();
    void mendsBrokenCharacters();
    void findsPicturesByTime_data();
    void findsPicturesByTime();
    void readsPacketsOfAStream();
    void endsWhenAborted();

private:
    TestMedia m_media;
};

void MediaReader::probes_data()
{
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("arguments");
    QTest::addColumn<QSize>("size");
    QTest::addColumn<QPoint>("rate");
    QTest::addColumn<QPoint>("sound");  // sample rate, channels
    QTest::addColumn<int>("turn");

    const QString video = "-f lavfi -i testsrc2=s=320x180:r=25:d=2 ";
    const QString sound = "-f lavfi -i sine=r=44100:d=2 ";
    QTest::newRow("video and sound") << "plain.mp4" << video + sound + "-c:a aac" << QSize(320, 180)
                                     << QPoint(25, 1) << QPoint(44100, 1) << 0;
    QTest::newRow("transport stream") << "plain.ts" << video + sound + "-c:a mp2 -ac 2"
                                      << QSize(320, 180) << QPoint(25, 1) << QPoint(44100, 2) << 0;
    QTest::newRow("wide pixels") << "wide.mkv"
                                 << "-f lavfi -i testsrc2=s=720x576:d=2 -vf setsar=64/45"
                                 << QSize(1024, 576) << QPoint(25, 1) << QPoint(0, 0) << 0;
    QTest::newRow("sound only") << "sound.flac" << sound << QSize(0, 0) << QPoint(0, 0)
                                << QPoint(44100, 1) << 0;
    m_media.make("plain.mp4", video + sound + "-c:a aac");
    QTest::newRow("beside a large still")
        << "still.mp4"
        << "-f lavfi -i testsrc2=s=640x360:d=0.04 -i plain.mp4 -map 0 -map 1 -disposition:v:0 "
           "default -disposition:v:1 0"
        << QSize(320, 180) << QPoint(25, 1) << QPoint(44100, 1) << 0;
    QTest::newRow("tape") << "tape.dv"
                          << "-f lavfi -i testsrc2=s=720x576:r=25:d=2 -pix_fmt yuv420p"
                          << QSize(768, 576) << QPoint(25, 1) << QPoint(0, 0) << 0;
    m_media.turn("plain.mp4", 270, "turned.mp4");
    QTest::newRow("turned") << "turned.mp4" << QString() << QSize(180, 320) << QPoint(25, 1)
                            << QPoint(44100, 1) << 270;
}

void MediaReader::probes()
{
    QFETCH(QString, file);
    QFETCH(QString, arguments);
    QFETCH(QSize, size);
    QFETCH(QPoint, rate);
    QFETCH(QPoint, sound);
    QFETCH(int, turn);

    Reader reader;
    QCOMPARE(OrvReaderOpenFile(reader, m_media.make(file, arguments)), 1);
    QCOMPARE(QSize(OrvReaderGetWidth(reader), OrvReaderGetHeight(reader)), size);
    QCOMPARE(OrvReaderHasVideo(reader), int(size.width() > 0));
    int numerator = 0;
    int denominator = 0;
    QCOMPARE(OrvReaderGetFrameRate(reader, &numerator, &denominator), int(size.width() > 0));
    QCOMPARE(QPoint(numerator, denominator), rate);
    QCOMPARE(QPoint(OrvReaderGetSampleRate(reader), OrvReaderGetChannels(reader)), sound);
    QCOMPARE(OrvReaderGetTransformA(reader), turn);
    QVERIFY(qAbs(OrvReaderGetDuration(reader) - 2000000) < 100000);
    QCOMPARE(OrvReaderIsSeekable(reader), 1);
}

void MediaReader::refusesWhatIsNoMedium_data()
{
    QTest::addColumn<QByteArray>("path");
    QTest::newRow("missing") << m_media.path("missing.mp4").toUtf8();
    QTest::newRow("empty") << m_media.write("empty.mp4", {});
    QTest::newRow("folder") << m_media.path("").toUtf8();
    QTest::newRow("text") << m_media.write("text.mp4", QByteArray("Dear reader,\n").repeated(999));
    QTest::newRow("text by name") << m_media.write("letter.txt", "Dear reader,\n");
    QTest::newRow("subtitles") << m_media.write("letter.mp4",
                                                "1\n00:00:01,000 --> 00:00:02,000\nHello\n");
    QTest::newRow("HEIC") << QByteArray(TEST_DATA_DIR "/picture.heic");
    QTest::newRow("tiles of a picture") << QByteArray(TEST_DATA_DIR "/tiles.avif");
    QTest::newRow("null") << QByteArray();
}

void MediaReader::refusesWhatIsNoMedium()
{
    QFETCH(QByteArray, path);
    Reader reader;
    QElapsedTimer timer;
    timer.start();
    QCOMPARE(OrvReaderOpenFile(reader, path.isNull() ? nullptr : path.constData()), 0);
    QVERIFY(timer.elapsed() < 10000);
    QCOMPARE(OrvReaderGetWidth(reader), 0);
    QCOMPARE(OrvReaderReadSubtitle(reader, nullptr, nullptr, nullptr), nullptr);
    QCOMPARE(OrvReaderReadPacket(reader), nullptr);
    QCOMPARE(OrvReaderDecodeVideoFrame(reader, 0, 1, 0, 0, 32), nullptr);
}

void MediaReader::opensAvif()
{
    Reader reader;
    QCOMPARE(OrvReaderOpenFile(reader, m_media.make("still.avif",
                                                    "-f lavfi -i testsrc2=s=320x180 -frames:v 1 "
                                                    "-c:v libaom-av1 -cpu-used 8")),
             1);
    QCOMPARE(OrvReaderGetWidth(reader), 320);
}

void MediaReader::readsChaptersTagsAndCover()
{
    m_media.write("tags.txt", ";FFMETADATA1\ntitle=Caf\xC3\xA9\n"
                              "[CHAPTER]\nTIMEBASE=1/1000\nSTART=0\nEND=1500\ntitle=One\n"
                              "[CHAPTER]\nTIMEBASE=1/1000\nSTART=1500\nEND=2000\n");
    m_media.make("cover.png", "-f lavfi -i testsrc2=s=64x64 -frames:v 1");
    const QByteArray path = m_media.make(
        "tagged.m4a", "-f lavfi -i sine=d=2 -i cover.png -i tags.txt -map 0 -map 1 -c:v copy "
                      "-disposition:v attached_pic -map_metadata 2 -map_chapters 2");
    Reader reader;
    QCOMPARE(OrvReaderOpenFile(reader, path), 1);
    QCOMPARE(OrvReaderHasVideo(reader), 0);
    QCOMPARE(OrvReaderGetChapterCount(reader), 2);
    QCOMPARE(OrvReaderGetChapterTitle(reader, 0), "One");
    QCOMPARE(OrvReaderGetChapterStart(reader, 1), int64_t(1500000));
    QCOMPARE(OrvReaderGetChapterDuration(reader, 1), int64_t(500000));
    QCOMPARE(OrvReaderGetChapterStart(reader, 2), int64_t(0));
    QCOMPARE(static_cast<const char *>(OrvReaderGetMetadata(reader, "title")), "Caf\xC3\xA9");
    QCOMPARE(OrvReaderGetMetadata(reader, "missing"), nullptr);

    const auto cover = static_cast<const OrvBlob *>(OrvReaderGetMetadata(reader, "cover_image"));
    QVERIFY(cover);
    const QByteArray bytes(reinterpret_cast<const char *>(OrvBlobGetData(cover)),
                           int(OrvBlobGetSize(cover)));
    QCOMPARE(bytes, m_media.read("cover.png"));
}

void MediaReader::readsEmbeddedSubtitles_data()
{
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("codecs");
    QTest::addColumn<int>("secondKind");
    QTest::newRow("mkv") << "lines.mkv"
                         << "-c:s:0 srt -c:s:1 ass" << int(OrvSubtitleAss);
    QTest::newRow("mp4") << "lines.mp4"
                         << "-c:s mov_text" << int(OrvSubtitlePlain);
}

void MediaReader::readsEmbeddedSubtitles()
{
    QFETCH(QString, file);
    QFETCH(QString, codecs);
    QFETCH(int, secondKind);
    m_media.write("first.srt", "1\n00:00:00,500 --> 00:00:01,500\nNot sloped, {brace}\n\n"
                               "2\n00:00:02,000 --> 00:00:03,000\nTwo\nlines\n\n");
    m_media.write("second.srt", "1\n00:00:01,000 --> 00:00:01,250\nOther\n\n");
    const QByteArray path = m_media.make(
        file, "-f lavfi -i testsrc2=s=64x64:d=4 -i first.srt -i second.srt -map 0 "
              "-map 1 -map 2 -metadata:s:s:0 language=fre -metadata:s:s:0 title=Main " +
                  codecs);
    Reader reader;
    QCOMPARE(OrvReaderOpenFile(reader, path), 1);
    QCOMPARE(OrvReaderGetSubtitleCount(reader), 2);
    QCOMPARE(OrvReaderGetSubtitleKind(reader, 0), int(OrvSubtitlePlain));
    QCOMPARE(OrvReaderGetSubtitleKind(reader, 1), secondKind);
    QCOMPARE(OrvReaderGetSubtitleLanguage(reader, 0), "fre");
    QCOMPARE(OrvReaderGetSubtitleHeader(reader, 0), nullptr);
    QCOMPARE(OrvReaderGetSubtitleHeader(reader, 1) != nullptr, secondKind == OrvSubtitleAss);
    if (secondKind == OrvSubtitleAss) {
        QCOMPARE(OrvReaderGetSubtitleTitle(reader, 0), "Main");
        QVERIFY(QByteArray(OrvReaderGetSubtitleHeader(reader, 1)).contains("[V4+ Styles]"));
    }

    const QVector<Event> events = eventsOf(reader);
    QCOMPARE(events.size(), 3);
    QCOMPARE(events[0].track, 0);
    QCOMPARE(events[0].start, int64_t(500000));
    QCOMPARE(events[0].duration, int64_t(1000000));
    QCOMPARE(textOf(events[0]), "Not sloped, {brace}");
    QCOMPARE(events[1].track, 1);
    QCOMPARE(events[1].start, int64_t(1000000));
    QCOMPARE(events[1].duration, int64_t(250000));
    QCOMPARE(textOf(events[2]), "Two\\Nlines");
}

void MediaReader::mendsBrokenCharacters()
{
    m_media.write("sound.srt", "1\n00:00:00,500 --> 00:00:01,500\nNaXve\n\n");
    m_media.make("whole.mkv", "-f lavfi -i testsrc2=s=64x64:d=2 -i sound.srt -c:s srt");
    QByteArray content = m_media.read("whole.mkv");
    content.replace("NaXve", "Na\xEFve");
    Reader reader;
    QCOMPARE(OrvReaderOpenFile(reader, m_media.write("broken.mkv", content)), 1);
    const QVector<Event> events = eventsOf(reader);
    QCOMPARE(events.size(), 1);
    QCOMPARE(textOf(events[0]), "Na\xEF\xBF\xBDve");
}

void MediaReader::findsPicturesByTime_data()
{
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("codec");
    QTest::newRow("mp4") << "times.mp4"
                         << "-c:v libx264 -g 40 -bf 3";
    QTest::newRow("mkv") << "times.mkv"
                         << "-c:v libx264 -g 40 -bf 3";
    QTest::newRow("ts") << "times.ts"
                        << "-c:v libx264 -g 40 -bf 3";
    QTest::newRow("open groups") << "open.ts"
                                 << "-c:v libx264 -x264-params open-gop=1:keyint=40";
    QTest::newRow("mpeg2") << "times.mpg"
                           << "-c:v mpeg2video -g 15 -bf 2 -b:v 2M";
    QTest::newRow("avi") << "times.avi"
                         << "-c:v mpeg4 -g 30 -bf 2 -b:v 2M";
    QTest::newRow("no container") << "times.h264"
                                  << "-c:v libx264 -g 40 -bf 0";
}

void MediaReader::findsPicturesByTime()
{
    QFETCH(QString, file);
    QFETCH(QString, codec);
    constexpr int kWidth = 128;
    constexpr int kHeight = 96;
    // The gray value of a picture is twice its number.
    const QByteArray path = m_media.make(
        file, QString("-f lavfi -i color=s=%1x%2:r=25:d=4.8,format=yuv420p,geq=lum=16+N*1.8:cb=128:"
                      "cr=128 -pix_fmt yuv420p ")
                      .arg(kWidth)
                      .arg(kHeight) +
                  codec);
    const QByteArray gray = m_media.run({"-i", path, "-f", "rawvideo", "-pix_fmt", "gray", "-"});
    QCOMPARE(gray.size(), 120 * kWidth * kHeight);

    const QVector<qint64> times = m_media.pictureTimes(file);
    QCOMPARE(times.size(), 120);
    Reader reader;
    QCOMPARE(OrvReaderOpenFile(reader, path), 1);
    for (const int number : {119, 0, 41, 39, 40, 80, 79, 1, 60, 61, 118}) {
        OrvBitmap *bitmap =
            OrvReaderDecodeVideoFrame(reader, times[number] + 10000, 1, kWidth, kHeight, 32);
        QVERIFY2(bitmap, qPrintable(QString::number(number)));
        QImage image = QImage::fromData(reinterpret_cast<const uchar *>(bitmap),
                                        int(OrvSnapshotGetSize(bitmap)));
        OrvReaderFreeFrame(bitmap);
        QCOMPARE(image.size(), QSize(kWidth, kHeight));
        const int expected = uchar(gray[number * kWidth * kHeight + 50]);
        const int found = qGray(image.pixel(50, 0));
        QVERIFY2(qAbs(found - expected) <= 1,
                 qPrintable(QString("%1: %2, not %3").arg(number).arg(found).arg(expected)));
    }
}

void MediaReader::readsPacketsOfAStream()
{
    const QByteArray path = m_media.make("packets.ts", "-f lavfi -i testsrc2=s=64x64:d=2:r=25");
    OrvStream *stream = OrvStreamOpenFile(path, 0);
    char skipped[500];
    OrvStreamRead(stream, skipped, sizeof skipped);
    Reader reader;
    QCOMPARE(OrvReaderOpenStream(reader, stream), 1);
    OrvStreamRelease(stream);
    int64_t end = 0;
    int count = 0;
    while (OrvPacket *packet = OrvReaderReadPacket(reader)) {
        end = qMax(end, OrvPacketGetPts(packet) + OrvPacketGetDuration(packet));
        OrvPacketFree(packet);
        ++count;
    }
    QCOMPARE(count, 50);
    QCOMPARE(end, int64_t(2000000));
}

void MediaReader::endsWhenAborted()
{
    const QByteArray path =
        m_media.make("long.mkv", "-f lavfi -i sine=d=600 -i second.srt -c:a pcm_s16le");
    Reader reader;
    QCOMPARE(OrvReaderOpenFile(reader, path), 1);
    OrvReaderAbort(reader);
    QCOMPARE(OrvReaderReadSubtitle(reader, nullptr, nullptr, nullptr), nullptr);
    QCOMPARE(OrvReaderOpenFile(reader, path), 0);
    OrvReaderClose(reader);
    QCOMPARE(OrvReaderOpenFile(reader, path), 1);

    // From another thread, while packets are read.
    std::thread other([&reader] { OrvReaderAbort(reader); });
    int count = 0;
    while (OrvPacket *packet = OrvReaderReadPacket(reader)) {
        OrvPacketFree(packet);
        ++count;
    }
    other.join();
    QVERIFY(count < 50000);
}

static const RegisterTest<MediaReader> s_registered("asan slow");

#include "MediaReader.moc"
