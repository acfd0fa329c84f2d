#include "JudgedMedia.h"
#include "RegisterTest.h"
#include "TestPlayer.h"

#include <QSet>
#include <QtEndian>

#include <numeric>
#include <random>

namespace {

const QString kMoving = "-f lavfi -i testsrc2=s=320x180:r=25:d=%1 -f lavfi -i sine=d=%1 "
                        "-pix_fmt yuv420p -g 50 -c:a aac ";

/// Moves the time of one packet of a transport stream, which no muxer would do; stream 0xE0 has
/// the pictures, 0xC0 the sound.
void moveStamp(QByteArray &content, char stream, int number, double seconds)
{
    int place = -1;
    for (int i = 0; i <= number; ++i)
        place = content.indexOf(QByteArray("\0\0\1", 3) + stream, place + 1);
    const int stamps = content[place + 7] & 0x40 ? 2 : 1;
    for (int i = 0; i < stamps; ++i) {
        // Bits 15 to 29 of 90,000 a second, followed by a marker.
        char *const middle = content.data() + place + 10 + 5 * i;
        qToBigEndian(quint16(qFromBigEndian<quint16>(middle) + int(seconds * 90000 / 32768) * 2),
                     middle);
    }
}

/// Makes the first picture of an FLV show at 100 s.
void delayFirstPicture(QByteArray &content)
{
    int place = 13;
    // The codec's own header is marked by a nought.
    while (content.at(place) != 9 || content.at(place + 12) == 0)
        place += 15 + int(qFromBigEndian<quint32>(content.constData() + place) & 0xFFFFFF);
    content.replace(place + 4, 3, QByteArray::fromHex("0186A0"));
}

/// Puts empty packets between those of the Vorbis sound, as old recorders did.
QByteArray withEmptyPackets(const QByteArray &ogg)
{
    QByteArray result;
    QByteArray sound;  // number of the stream
    for (int place = 0; place < ogg.size();) {
        QByteArray head = ogg.mid(place, 27);
        QByteArray lengths = ogg.mid(place + 27, uchar(head[26]));
        const int size = std::accumulate(lengths.begin(), lengths.end(), 0,
                                         [](int sum, char length) { return sum + uchar(length); });
        const QByteArray body = ogg.mid(place + 27 + lengths.size(), size);
        place += 27 + lengths.size() + size;
        if (body.startsWith("\1vorbis"))
            sound = head.mid(14, 4);
        const bool isHeader = qFromLittleEndian<quint32>(head.constData() + 18) < 2;
        for (int i = lengths.size(); i > 0 && !isHeader && head.mid(14, 4) == sound; --i) {
            if (uchar(lengths[i - 1]) < 255)
                lengths.insert(i, 15, '\0');
        }
        head[26] = char(lengths.size());
        head.replace(22, 4, QByteArray(4, '\0'));
        quint32 checksum = 0;
        for (const char byte : head + lengths + body) {
            checksum ^= quint32(uchar(byte)) << 24;
            for (int bit = 0; bit < 8; ++bit)
                checksum = checksum << 1 ^ (checksum >> 31 ? 0x04C11DB7 : 0);
        }
        checksum = qToLittleEndian(checksum);
        head.replace(22, 4, reinterpret_cast<const char *>(&checksum), 4);
        result += head + lengths + body;
    }
    return result;
}

/// How far ahead the sound that is heard now turns loud, in microseconds; -1: it does not.
qint64 nextBeep(OrvPlayer *player)
{
    uint8_t *const data = OrvPlayerGetAudioData(player, 0);
    if (!data)
        return -1;
    const int rate = qFromLittleEndian<qint32>(data + 24);
    const int count = qFromLittleEndian<qint32>(data + 40) / 2;
    int first = 0;
    while (first < count && qAbs(qFromLittleEndian<qint16>(data + 44 + 2 * first)) < 5000)
        ++first;
    OrvPlayerFreeAudioData(data);
    // It may have begun before.
    return first < count && first > rate / 50 ? first * Q_INT64_C(1000000) / rate : -1;
}

/// Arguments that make one packet of a file show later.
QString delayed(const char *file, char stream, int number, double seconds)
{
    return QString("-i %1.mkv -c copy -bsf:%2 setts=dts=DTS:pts=PTS+eq(N\\,%3)*%4/TB")
        .arg(file)
        .arg(stream)
        .arg(number)
        .arg(seconds);
}

}  // namespace

/// Media as they come from cameras, broken downloads and bad tools.
class DamagedMedia : public QObject
{
    Q_OBJECT

private slots:
    void playsWhatIsThere_data();
    void playsWhatIsThere();
    void refusesWhatCannotBePlayed_data();
    void refusesWhatCannotBePlayed();
    void playsTheSoundOfBrokenPictures();
    void keepsTheTimes_data();
    void keepsTheTimes();
    void keepsSoundWithThePicture_data();
    void keepsSoundWithThePicture();
    void endsWithTheLastSlide();
    void joinsRecordings_data();
    void joinsRecordings();
    void scalesToTheFirstSize();
    void convertsPictures_data();
    void convertsPictures();
    void survivesAnything();

private:
    JudgedMedia m_media;
};

void DamagedMedia::playsWhatIsThere_data()
{
    QTest::addColumn<QString>("container");
    QTest::addColumn<double>("kept");  // of the bytes
    QTest::addColumn<int>("damaged");  // bytes overwritten in the middle
    QTest::newRow("cut mkv") << "mkv" << 0.5 << 0;
    QTest::newRow("cut ts") << "ts" << 0.5 << 0;
    QTest::newRow("cut mp4") << "mp4" << 0.5 << 0;
    QTest::newRow("damaged mkv") << "mkv" << 1.0 << 3000;
    QTest::newRow("damaged ts") << "ts" << 1.0 << 3000;
    QTest::newRow("damaged mp4") << "mp4" << 1.0 << 3000;
}

void DamagedMedia::playsWhatIsThere()
{
    QFETCH(QString, container);
    QFETCH(double, kept);
    QFETCH(int, damaged);
    m_media.make("whole." + container, kMoving.arg(8) + "-movflags +faststart");
    QByteArray content = m_media.read("whole." + container);
    content.truncate(int(content.size() * kept));
    std::mt19937 random(3);
    for (int i = 0; i < damaged; ++i)
        content[content.size() / 2 + i] = char(random());

    TestPlayer player;
    QVERIFY(player.open(m_media.write("broken." + container, content)));
    OrvPlayerSetSpeed(player, 0);
    OrvPlayerPlay(player);
    QTRY_COMPARE(OrvPlayerIsAtEnd(player), 1);
    const qint64 last = player.last().time;
    if (kept < 1)
        QVERIFY2(last > 2000000 && last < 7000000, qPrintable(QString::number(last)));
    else
        QVERIFY2(last > 7800000, qPrintable(QString::number(last)));
    // The end is where the last picture ends, whatever the container promised.
    QVERIFY(qAbs(OrvPlayerGetDuration(player) - last) < 200000);
    QVERIFY(player.shown().size() > last / 40000 * 8 / 10);
    OrvPlayerPause(player);
    const qint64 found = player.seek(1000000).time;
    QVERIFY2(found > 960000 && found <= 1000000, qPrintable(QString::number(found)));
}

void DamagedMedia::refusesWhatCannotBePlayed_data()
{
    QTest::addColumn<QByteArray>("content");
    m_media.make("whole.mp4", kMoving.arg(8) + "-movflags +faststart");
    m_media.make("late.mp4", "-i whole.mp4 -c copy");
    const QByteArray late = m_media.read("late.mp4");
    QTest::newRow("no index") << late.left(late.size() * 9 / 10);
    const QByteArray whole = m_media.read("whole.mp4");
    const int data = whole.indexOf("mdat") + 4;
    QTest::newRow("only the index") << whole.left(data + 300);
    QTest::newRow("noughts") << whole.left(data).leftJustified(whole.size(), '\0');
    const QString key(32, 'a');
    m_media.make("secret.mp4", "-i whole.mp4 -c copy -encryption_scheme cenc-aes-ctr "
                               "-encryption_key " +
                                   key + " -encryption_kid " + key);
    QTest::newRow("enciphered") << m_media.read("secret.mp4");
}

void DamagedMedia::refusesWhatCannotBePlayed()
{
    QFETCH(QByteArray, content);
    const QByteArray path = m_media.write("useless.mp4", content);
    for (const int pull : {0, 1}) {
        TestPlayer player;
        QCOMPARE(OrvPlayerOpenFile(player, path, 0, 0, 0, pull), 0);
        QCOMPARE(OrvPlayerGetDuration(player), int64_t(0));
    }
}

void DamagedMedia::playsTheSoundOfBrokenPictures()
{
    m_media.make("whole.mkv", kMoving.arg(8));
    TestPlayer player;
    QVERIFY(player.open(m_media.make("blind.mkv", "-i whole.mkv -t 1 -c copy -bsf:v noise=1")));
    QCOMPARE(OrvPlayerHasVideo(player), 0);
    OrvPlayerPlay(player);
    QTRY_COMPARE(OrvPlayerIsAtEnd(player), 1);
    QVERIFY(qAbs(OrvPlayerGetDuration(player) - 1000000) < 200000);
}

void DamagedMedia::keepsTheTimes_data()
{
    QTest::addColumn<QByteArray>("path");
    QTest::addColumn<QString>("original");
    m_media.make("whole.mkv", kMoving.arg(8));
    m_media.make("plain.mkv", kMoving.arg(8) + "-bf 0");
    m_media.make("whole.ts", kMoving.arg(8));
    const auto made = [this](const char *name, const QString &arguments, const char *original) {
        QTest::newRow(name) << m_media.make(name, arguments) << original;
    };
    made("late-picture.mkv", delayed("plain", 'v', 30, 1800), "plain.mkv");
    made("late-key-frame.mkv", delayed("plain", 'v', 100, 1800), "plain.mkv");
    made("late-among-reordered.mkv", delayed("whole", 'v', 30, 3), "whole.mkv");
    made("late-picture.mp4", delayed("whole", 'v', 30, 1800), "whole.mkv");
    made("late-sound.mkv", delayed("plain", 'a', 60, 1800), "plain.mkv");
    made("late-start.mkv", "-i whole.mkv -c copy -output_ts_offset 100", "whole.mkv");
    made("late-start.mp4", "-i whole.mkv -c copy -output_ts_offset 100", "whole.mkv");
    m_media.write("endless.srt", "1\n00:00:01,000 --> 500:00:00,000\nStays\n");
    made("endless-subtitle.mkv", "-i whole.mkv -i endless.srt -c copy", "whole.mkv");
    // No damage: the pictures after the gap are coded before the last ones in front of it.
    made("gap.mkv", kMoving.arg(8) + "-vf select=not(between(n\\,51\\,150)) -fps_mode vfr",
         "gap.mkv");

    const auto moved = [this](const char *name, char stream, int number, int seconds) {
        QByteArray content = m_media.read("whole.ts");
        moveStamp(content, stream, number, seconds);
        QTest::newRow(name) << m_media.write(name, content) << "whole.ts";
    };
    moved("late-picture.ts", '\xE0', 30, 700);
    moved("late-first-picture.ts", '\xE0', 0, 700);
    moved("slightly-late-first-picture.ts", '\xE0', 0, 30);
    moved("late-last-picture.ts", '\xE0', 199, 700);
    moved("early-picture.ts", '\xE0', 130, -5);
    moved("late-sound.ts", '\xC0', 5, 700);

    for (const char *name : {"late-first-picture.flv", "late-first-picture-alone.flv"}) {
        m_media.make("whole.flv", "-i whole.mkv -c copy");
        m_media.make("alone.flv", "-i whole.mkv -c copy -an");
        QByteArray content = m_media.read(strstr(name, "alone") ? "alone.flv" : "whole.flv");
        delayFirstPicture(content);
        QTest::newRow(name) << m_media.write(name, content) << "whole.mkv";
    }
    m_media.make("whole.ogv", kMoving.arg(8) + "-c:a libvorbis -page_duration 100000");
    QTest::newRow("empty-packets.ogv")
        << m_media.write("empty-packets.ogv", withEmptyPackets(m_media.read("whole.ogv")))
        << "whole.ogv";
}

void DamagedMedia::keepsTheTimes()
{
    QFETCH(QByteArray, path);
    QFETCH(QString, original);
    const QVector<qint64> times = m_media.pictureTimes(original);
    const auto near = [](qint64 time, qint64 expected) {
        return qAbs(time - expected) < 150000;
    };
    TestPlayer player;
    QVERIFY(player.open(path));
    QVERIFY2(near(OrvPlayerGetDuration(player), 8000000),
             QByteArray::number(qint64(OrvPlayerGetDuration(player))));
    OrvPlayerSetSpeed(player, 0);
    OrvPlayerPlay(player);
    QTRY_COMPARE(OrvPlayerIsAtEnd(player), 1);
    const QVector<ShownPicture> shown = player.shown().mid(player.shown().size() - times.size());
    QCOMPARE(shown.size(), times.size());
    for (int i = 0; i < times.size(); ++i)
        QVERIFY2(near(shown[i].time, times[i]), QByteArray::number(i));
    OrvPlayerPause(player);
    for (const int time : {7000000, 1300000, 6300000, 200000})
        QVERIFY2(near(player.seek(time).time, time), QByteArray::number(time));

    if (!OrvPlayerHasAudio(player))
        return;
    TestPlayer listener(2);
    QCOMPARE(OrvPlayerOpenFile(listener, path, 0, 0, 0, 1), 1);
    qint64 last = 0;
    while (OrvFrame *frame = OrvPlayerReadAudioFrame(listener)) {
        const qint64 time = OrvFrameGetTime(frame);
        OrvFrameRelease(frame);
        QVERIFY2(near(time, last), QByteArray::number(time));
        last = time;
    }
    QVERIFY(near(last, 8000000));
}

void DamagedMedia::keepsSoundWithThePicture_data()
{
    QTest::addColumn<QByteArray>("path");
    const QString codecs = "-c:v libx264 -c:a aac ";
    // The sound of each clip is longer than its pictures, by a part of a packet or by much.
    m_media.makeSignals("clip.ts", codecs + "-t 1.28");
    m_media.makeSignals("loud.ts", codecs + "-t 1.9 -vf trim=duration=1.4");
    QTest::newRow("joined") << m_media.write("joined.ts", m_media.read("clip.ts").repeated(8));
    QTest::newRow("longer sound") << m_media.write("longer.ts",
                                                   m_media.read("loud.ts").repeated(3));
    m_media.makeSignals("signals.ts", codecs);
    m_media.make("signals.mkv", "-i signals.ts -c copy");
    QByteArray content = m_media.read("signals.ts");
    moveStamp(content, '\xC0', 5, 0.4);
    QTest::newRow("late packet.ts") << m_media.write("late-packet.ts", content);
    for (const double seconds : {0.1, 0.95})
        QTest::addRow("late by %g.mkv", seconds) << m_media.make(
            QString("late%1.mkv").arg(seconds), delayed("signals", 'a', 30, seconds));
}

void DamagedMedia::keepsSoundWithThePicture()
{
    constexpr int kTolerance = 31000;
    QFETCH(QByteArray, path);
    TestPlayer player;
    QVERIFY(player.open(path));
    OrvPlayerSetSpeed(player, 0);
    OrvPlayerPlay(player);
    QTRY_COMPARE(OrvPlayerIsAtEnd(player), 1);
    QVector<qint64> flashes;
    bool wasBright = false;
    for (const ShownPicture &picture : player.shown()) {
        const bool isBright = uchar(picture.bytes[0]) > 128;
        if (isBright && !wasBright)
            flashes << picture.time;
        wasBright = isBright;
    }
    QVERIFY(flashes.size() > 1);

    OrvPlayerSetSpeed(player, 200);
    OrvPlayerSetInterval(player, 300000);
    QSet<qint64> heard;
    // On a busy machine this thread comes too late for some of them.
    for (int round = 0; round < 20 && heard.size() <= flashes.size() / 2; ++round) {
        OrvPlayerStop(player);
        OrvPlayerPlay(player);
        while (!OrvPlayerIsAtEnd(player)) {
            const qint64 before = OrvPlayerGetCurrentTime(player);
            const qint64 way = nextBeep(player);
            const qint64 after = OrvPlayerGetCurrentTime(player);
            QTest::qSleep(2);
            if (way < 0)
                continue;
            const auto flash = std::find_if(flashes.cbegin(), flashes.cend(), [&](qint64 time) {
                return time >= before + way - kTolerance && time <= after + way + kTolerance;
            });
            QVERIFY2(flash != flashes.cend(), QByteArray::number(before + way));
            heard << *flash;
        }
    }
    QVERIFY2(heard.size() > flashes.size() / 2, QByteArray::number(heard.size()));
}

/// The sound ends early, so the duration is measured; the last slide is not the last one coded.
void DamagedMedia::endsWithTheLastSlide()
{
    for (const char *name : {"slides.mkv", "slides.mp4"}) {
        TestPlayer player;
        QVERIFY(player.open(m_media.make(name, "-f lavfi -i testsrc=s=96x64:r=0.1:d=60 -f lavfi "
                                               "-i sine=d=20 -c:v libx264 -bf 3")));
        QCOMPARE(OrvPlayerGetDuration(player) / 1000000, 60);
    }
}

void DamagedMedia::joinsRecordings_data()
{
    QTest::addColumn<QStringList>("parts");
    QTest::newRow("begins anew") << QStringList{"one.ts", "two.ts"};
    QTest::newRow("leaps ahead") << QStringList{"one.ts", "later.ts"};
    QTest::newRow("there and back") << QStringList{"one.ts", "later.ts", "two.ts"};
    QTest::newRow("far back") << QStringList{"later.ts", "one.ts", "two.ts"};
}

void DamagedMedia::joinsRecordings()
{
    QFETCH(QStringList, parts);
    m_media.make("one.ts", kMoving.arg(8));
    m_media.make("two.ts", "-f lavfi -i testsrc=s=320x180:r=25:d=6 -f lavfi -i sine=d=6 "
                           "-pix_fmt yuv420p -g 50 -c:a aac");
    m_media.make("later.ts", "-i two.ts -c copy -output_ts_offset 5000");
    QByteArray content;
    QVector<QByteArray> expected;
    for (const QString &part : parts) {
        content += m_media.read(part);
        expected += m_media.picturesOf(part, "yuv420p", {320, 180});
    }
    TestPlayer player;
    QVERIFY(player.open(m_media.write("joined.ts", content)));
    const double length = expected.size() / 25.0;
    QVERIFY2(qAbs(OrvPlayerGetDuration(player) / 1e6 - length) < 0.3,
             qPrintable(QString::number(OrvPlayerGetDuration(player))));
    for (const int number : {330, 60, 220, 150, 10, 340, 260}) {
        if (number >= expected.size())
            continue;
        const ShownPicture shown = player.seek(number * 40000 + 20000);
        // The pieces meet within a few pictures.
        const int found = expected.indexOf(shown.bytes);
        QVERIFY2(found >= 0 && qAbs(found - number) <= 3,
                 qPrintable(QString("%1, not %2").arg(found).arg(number)));
    }
}

void DamagedMedia::scalesToTheFirstSize()
{
    m_media.make("small.ts", kMoving.arg(2));
    m_media.make("large.ts", "-f lavfi -i testsrc2=s=640x360:r=25:d=2 -pix_fmt yuv420p "
                             "-output_ts_offset 2");
    const QByteArray path =
        m_media.write("growing.ts", m_media.read("small.ts") + m_media.read("large.ts"));
    TestPlayer player;
    QVERIFY(player.open(path));
    OrvPlayerSetSpeed(player, 0);
    OrvPlayerPlay(player);
    QTRY_COMPARE(OrvPlayerIsAtEnd(player), 1);
    QVERIFY(player.shown().size() >= 95);
    for (const ShownPicture &picture : player.shown())
        QCOMPARE(picture.size, QSize(320, 180));
}

void DamagedMedia::convertsPictures_data()
{
    QTest::addColumn<QString>("format");
    QTest::addColumn<QString>("tags");
    QTest::addColumn<int>("delivered");
    for (const char *format : {"yuv422p", "yuv444p10le", "yuv420p10le", "gray", "yuvj420p"})
        QTest::newRow(format) << format << "" << 0;
    for (const char *format : {"yuv420p", "yuv420p10le", "yuv422p"})
        QTest::addRow("%s, full range", format) << format << "-color_range pc" << 0;
    QTest::newRow("other matrix") << "yuv420p"
                                  << "-colorspace bt709" << 0;
    QTest::newRow("bgra") << "bgra"
                          << "" << 30;
    QTest::newRow("yuva420p") << "yuva420p"
                              << "" << 30;
}

void DamagedMedia::convertsPictures()
{
    QFETCH(QString, format);
    QFETCH(QString, tags);
    QFETCH(int, delivered);
    const QString file = format + QString::number(tags.size()) + ".mkv";
    const QString colours = tags.contains("bt709") ? "out_color_matrix=bt709"
                            : tags.contains("pc")  ? "out_range=pc"
                                                   : "out_color_matrix=bt601";
    const QByteArray path =
        m_media.make(file, "-f lavfi -i smptebars=s=320x180:r=25:d=0.2 -vf scale=" + colours +
                               ",format=" + format + " -c:v ffv1 " + tags);
    TestPlayer player;
    QVERIFY(player.open(path));
    const ShownPicture shown = player.last();
    QCOMPARE(shown.format, delivered);
    // The yellow bar, or its gray.
    const auto byte = [&shown](int offset) {
        return int(uchar(shown.bytes[offset]));
    };
    QVector<int> found;
    QVector<int> expected;
    if (delivered == OrvPixelBgra) {
        const int offset = (20 * 320 + 70) * 4;
        found = {byte(offset), byte(offset + 1), byte(offset + 2), byte(offset + 3)};
        expected = {0, 191, 191, 255};
    } else {
        const int chroma = 320 * 180 + 10 * 160 + 35;
        found = {byte(20 * 320 + 70), byte(chroma), byte(chroma + 160 * 90)};
        expected = format == "gray" ? QVector<int>{162, 128, 128} : QVector<int>{162, 44, 142};
    }
    for (int i = 0; i < found.size(); ++i)
        QVERIFY2(qAbs(found[i] - expected[i]) <= 3,
                 qPrintable(QString("%1: %2, not %3").arg(i).arg(found[i]).arg(expected[i])));
}

void DamagedMedia::survivesAnything()
{
    // Files with random faults, and random calls on them; what counts is that nothing breaks or
    // hangs.
    constexpr int kRounds = 30;
    std::mt19937 random(11);
    const auto number = [&random](int limit) {
        return int(random() % uint(limit));
    };
    int opened = 0;
    for (int round = 0; round < kRounds; ++round) {
        const QString container = QStringList{"mkv", "ts", "mp4"}[round % 3];
        m_media.make("whole." + container, kMoving.arg(8) + "-movflags +faststart");
        QByteArray content = m_media.read("whole." + container);
        for (int i = number(60); i > 0; --i)
            content[number(content.size())] = char(random());
        if (number(3) == 0)
            content.truncate(number(content.size()));
        const QByteArray path = m_media.write("random." + container, content);

        TestPlayer player;
        player.keepsBytes = false;
        if (OrvPlayerOpenFile(player, path, 0, 0, 0, 0) == 0)
            continue;
        ++opened;
        for (int i = 0; i < 12; ++i) {
            switch (number(8)) {
            case 0:
                OrvPlayerPlay(player);
                break;
            case 1:
                OrvPlayerPause(player);
                break;
            case 2:
                OrvPlayerStop(player);
                break;
            case 3:
                OrvPlayerSetSpeed(player, QVector<int>{0, 50, 100, 200}[number(4)]);
                break;
            case 4:
                OrvPlayerStepFrame(player, number(2) ? 1 : -1);
                break;
            case 5:
                OrvPlayerRefreshFrame(player);
                break;
            default:
                OrvPlayerBeginAsyncSeek(player, 2000000);
                for (int seek = number(5); seek >= 0; --seek) {
                    OrvPlayerSeek(player, number(8000000));
                    QTest::qSleep(1 + number(15));
                }
                OrvPlayerEndAsyncSeek(player);
            }
        }
    }
    QVERIFY2(opened > kRounds / 2, QByteArray::number(opened));
}

static const RegisterTest<DamagedMedia> s_registered("asan tsan slow");

#include "DamagedMedia.moc"
