#include "RegisterTest.h"
#include "SlowDisk.h"
#include "TestMedia.h"
#include "TestPlayer.h"

#include <QImage>

#include <random>

namespace {

const QString kMoving = "-f lavfi -i testsrc2=s=320x180:r=25:d=%1 -pix_fmt yuv420p ";
const QString kMovingWithSound = "-f lavfi -i testsrc2=s=320x180:r=25:d=%1 -f lavfi -i sine=d=%1 "
                                 "-pix_fmt yuv420p ";
const QString kOneGroup = "-preset ultrafast -g 9999";
/// So many pictures, of which the last one stands for some seconds. Only the first, fourth, seventh
/// and so on are needed by others.
const QString kStill = "-f lavfi -i testsrc2=s=320x180:r=25:d=6 -vf select=lt(n\\,%1)+gt(n\\,140) "
                       "-fps_mode vfr -pix_fmt yuv420p -c:v mpeg4 -g 99 -bf 2 -b_strategy 0";

}  // namespace

class MediaPlayer : public QObject
{
    Q_OBJECT

private slots:
    void showsEveryPictureAsItIs_data();
    void showsEveryPictureAsItIs();
    void seeksExactly_data();
    void seeksExactly();
    void stepsThroughPictures();
    void showsImages();
    void playsInTime_data();
    void playsInTime();
    void endsAndBeginsAgain_data();
    void endsAndBeginsAgain();
    void outlastsTheShorterStream_data();
    void outlastsTheShorterStream();
    void keepsItsLengthWhenLate_data();
    void keepsItsLengthWhenLate();
    void showsWholePicturesWhenLate_data();
    void showsWholePicturesWhenLate();
    void catchesUpWithoutAKeyFrame_data();
    void catchesUpWithoutAKeyFrame();
    void playsOnAfterALatePause();
    void showsStillsWhenLate_data();
    void showsStillsWhenLate();
    void seeksWhileASlowDiskIsLate();
    void leavesASlowFilesEnd();
    void showsTextsOfTheMoment();

private:
    void playInTime(const QByteArray &path, int speed, QString *faults);

    TestMedia m_media;
};

void MediaPlayer::showsEveryPictureAsItIs_data()
{
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("arguments");
    QTest::addColumn<QSize>("size");
    QTest::addColumn<int>("format");
    QTest::newRow("h264") << "h264.mp4" << kMoving.arg(2) << QSize(320, 180) << 0;
    QTest::newRow("odd size") << "odd.mkv"
                              << "-f lavfi -i testsrc=s=321x181:r=25:d=2 -c:v ffv1 -pix_fmt yuv420p"
                              << QSize(321, 181) << 0;
    QTest::newRow("vp9") << "vp9.webm" << kMoving.arg(2) + "-deadline realtime" << QSize(320, 180)
                         << 0;
    QTest::newRow("rgb") << "rgb.mkv"
                         << "-f lavfi -i testsrc2=s=160x90:r=25:d=2 -c:v ffv1 -pix_fmt bgr0"
                         << QSize(160, 90) << 30;
    m_media.make("h264.mp4", kMoving.arg(2));
    for (const int turn : {90, 180, 270}) {
        const QString turned = QString("turned%1.mp4").arg(turn);
        m_media.turn("h264.mp4", turn, turned);
        QTest::addRow("turned by %d", turn)
            << turned << QString() << (turn == 180 ? QSize(320, 180) : QSize(180, 320)) << 0;
    }
    m_media.make("whole.avi", kMoving.arg(2) + "-c:v mpeg4");
    QByteArray film = m_media.read("whole.avi");
    constexpr int kEntry = 16;  // bytes
    for (int at = film.indexOf("idx1") + 8 + 5 * kEntry; at < film.size(); at += 9 * kEntry)
        film.replace(at, 4, "JUNK");
    m_media.write("gaps.avi", film);
    QTest::newRow("index with gaps") << "gaps.avi" << QString() << QSize(320, 180) << 0;
}

void MediaPlayer::showsEveryPictureAsItIs()
{
    QFETCH(QString, file);
    QFETCH(QString, arguments);
    QFETCH(QSize, size);
    QFETCH(int, format);
    const QByteArray path = m_media.make(file, arguments);
    const QVector<QByteArray> expected =
        m_media.picturesOf(file, format == OrvPixelBgra ? "bgra" : "yuv420p", size);
    QCOMPARE(expected.size(), 50);

    TestPlayer player;
    QVERIFY(player.open(path));
    QCOMPARE(QSize(OrvPlayerGetVideoWidth(player), OrvPlayerGetVideoHeight(player)), size);
    OrvPlayerSetSpeed(player, 0);
    QCOMPARE(OrvPlayerPlay(player), 1);
    QTRY_COMPARE(OrvPlayerIsAtEnd(player), 1);
    QVector<ShownPicture> shown = player.shown();
    // The first one is shown after the opening, and again when the speed changes.
    while (shown.size() > 1 && shown[1].time == shown[0].time)
        shown.removeFirst();
    QCOMPARE(shown.size(), 50);
    for (int i = 0; i < 50; ++i) {
        QCOMPARE(shown[i].format, format);
        QCOMPARE(shown[i].size, size);
        QCOMPARE(shown[i].time, qint64(i * 40000));
        QVERIFY2(shown[i].bytes == expected[i], qPrintable(QString::number(i)));
    }
}

void MediaPlayer::seeksExactly_data()
{
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("codec");
    QTest::newRow("mp4") << "seek.mp4"
                         << "-c:v libx264 -g 60 -bf 3 -c:a aac";
    QTest::newRow("mkv") << "seek.mkv"
                         << "-c:v libx264 -g 60 -bf 3 -c:a aac";
    QTest::newRow("ts") << "seek.ts"
                        << "-c:v libx264 -g 60 -bf 3 -c:a aac";
    QTest::newRow("h265") << "h265.mkv"
                          << "-c:v libx265 -x265-params log-level=0 -g 60 -an";
    QTest::newRow("avi") << "seek.avi"
                         << "-c:v mpeg4 -b:v 2M -g 60 -bf 2 -c:a mp3";
    // The first picture needs two key frames, the last one a picture that is cut off.
    for (const char *codec :
         {"mpeg4 -b:v 2M -bf 2", "libx265 -x265-params log-level=0:open-gop=1"}) {
        const QString name = QString(codec).section(' ', 0, 0);
        m_media.make(name + ".mp4", kMovingWithSound.arg(12) + "-g 50 -c:a aac -c:v " + codec);
        m_media.trim(name + ".mp4", 2040, 3000, "trimmed-" + name + ".mp4");
        QTest::addRow("trimmed %s", qPrintable(name)) << "trimmed-" + name + ".mp4" << QString();
    }
}

void MediaPlayer::seeksExactly()
{
    QFETCH(QString, file);
    QFETCH(QString, codec);
    const QByteArray path = m_media.make(file, kMovingWithSound.arg(12) + codec);
    const QVector<QByteArray> expected = m_media.picturesOf(file, "yuv420p", {320, 180});
    const QVector<qint64> times = m_media.pictureTimes(file);
    QCOMPARE(times.size(), expected.size());

    TestPlayer player;
    QVERIFY(player.open(path));
    std::mt19937 random(7);
    qint64 time = 0;
    for (int i = 0; i < 60; ++i) {
        // To the end and the start, then anywhere, a little further, or a little back.
        const int kind = int(random() % 3);
        time = i < 2       ? 12000000 * (1 - i)
               : kind == 0 ? qint64(random() % 12000000)
               : kind == 1 ? qMin<qint64>(time + random() % 200000, 12000000)
                           : qMax<qint64>(time - random() % 200000, 0);
        const ShownPicture shown = player.seek(time);
        const qint64 limit = OrvPlayerGetCurrentTime(player);
        int number = 0;
        while (number + 1 < times.size() && times[number + 1] <= limit)
            ++number;
        const int found = expected.indexOf(shown.bytes);
        QVERIFY2(found == number,
                 qPrintable(
                     QString("seek %1 to %2: %3, not %4").arg(i).arg(time).arg(found).arg(number)));
    }
}

void MediaPlayer::stepsThroughPictures()
{
    const QByteArray path = m_media.make("h264.mp4", kMoving.arg(2));
    TestPlayer player;
    QVERIFY(player.open(path));
    QCOMPARE(OrvPlayerStepFrame(player, -1), 0);
    // On a busy machine a step may come late, and counts as made until then.
    for (const int number : {1, 2, 3}) {
        QCOMPARE(OrvPlayerStepFrame(player, 1), 1);
        QTRY_COMPARE(OrvPlayerGetCurrentTime(player), int64_t(number * 40000));
    }
    player.seek(1900000);
    for (const int number : {46, 45, 44}) {
        QCOMPARE(OrvPlayerStepFrame(player, -1), 1);
        QTRY_COMPARE(OrvPlayerGetCurrentTime(player), int64_t(number * 40000));
    }
    OrvPlayerSeek(player, 5000000);
    QTRY_COMPARE(OrvPlayerStepFrame(player, 1), 0);
    QTRY_COMPARE(player.last().time, qint64(1960000));
}

void MediaPlayer::showsImages()
{
    for (const char *name : {"still.jpg", "still.png"}) {
        TestPlayer player;
        QVERIFY(player.open(m_media.make(name, "-f lavfi -i testsrc2=s=160x90 -frames:v 1")));
        QCOMPARE(player.last().size, QSize(160, 90));
        QVERIFY(!player.seek(20000).bytes.isEmpty());
        QVERIFY(OrvPlayerGetDuration(player) > 0);
    }
}

void MediaPlayer::playsInTime_data()
{
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("arguments");
    QTest::addColumn<int>("speed");
    QTest::newRow("silent") << "silent.mp4" << kMoving.arg(4) << 100;
    QTest::newRow("with sound") << "sound.mp4" << kMovingWithSound.arg(4) << 100;
    QTest::newRow("twice as fast") << "sound.mp4" << kMovingWithSound.arg(4) << 200;
    QTest::newRow("half as fast") << "sound.mp4" << kMovingWithSound.arg(4) << 50;
}

void MediaPlayer::playsInTime()
{
    QFETCH(QString, file);
    QFETCH(QString, arguments);
    QFETCH(int, speed);
    const QByteArray path = m_media.make(file, arguments);
    // A machine that is busy with something else now has time for one of the attempts.
    QString faults;
    for (int attempt = 0; attempt < 10; ++attempt) {
        playInTime(path, speed, &faults);
        if (faults.isEmpty() || QTest::currentTestFailed())
            return;
    }
    QFAIL(qPrintable(faults));
}

/// What may be the machine's fault goes to `faults`.
void MediaPlayer::playInTime(const QByteArray &path, int speed, QString *faults)
{
    faults->clear();
    TestPlayer player;
    QVERIFY(player.open(path));
    OrvPlayerSetSpeed(player, speed);
    player.clear();
    OrvPlayerPlay(player);
    const int count = qMin(speed / 2, 90);
    if (!player.waitFor(count, 6000)) {
        *faults = "pictures are missing";
        return;
    }
    OrvPlayerPause(player);
    if (qAbs(OrvPlayerGetCurrentTime(player) - player.last().time) >= 60000)
        *faults += "the last picture is old ";

    // A picture may be late or missing, but not one in ten.
    const QVector<ShownPicture> shown = player.shown();
    int wrong = 0;
    for (int i = 1; i < count; ++i) {
        QVERIFY(shown[i].time > shown[i - 1].time);
        const qint64 late = shown[i].clock - shown[i].time;
        QVERIFY(late >= 0);
        wrong += late >= 40000 || shown[i].time - shown[i - 1].time != 40000;
    }
    if (wrong >= count / 10)
        *faults += QString("%1 pictures ").arg(wrong);
    // The first second may be spent on opening the device; its own clock need not be exact, either.
    const std::chrono::duration<double> passed = shown[count - 1].when - shown[count / 2].when;
    const double rate = (shown[count - 1].time - shown[count / 2].time) / 1e4 / passed.count();
    if (qAbs(rate - speed) >= speed * 0.2)
        *faults += QString("speed %1").arg(rate);
}

void MediaPlayer::endsAndBeginsAgain_data()
{
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("arguments");
    QTest::newRow("whole") << "sound.mp4" << kMovingWithSound.arg(4);
    m_media.make("parts.mp4", kMovingWithSound.arg(5) + "-c:v mpeg4 -g 50");
    QTest::newRow("begins between key frames") << "rest.mp4"
                                               << "-i parts.mp4 -ss 1 -c copy -copyinkf";
    // In these the sound begins last, in the file or in time.
    QTest::newRow("small clusters")
        << "clusters.mkv" << kMovingWithSound.arg(4) + "-cluster_size_limit 5000";
    QTest::newRow("another sound comes first")
        << "sounds.mkv"
        << "-itsoffset 1 -i parts.mp4 -itsoffset 2 -i parts.mp4 -i parts.mp4 "
           "-map 0:v -map 1:a -map 2:a -c copy";
    m_media.write("early.srt", "1\n00:00:00,000 --> 00:00:01,000\nearly\n\n");
    QTest::newRow("a subtitle comes first")
        << "subtitled.mkv"
        << "-itsoffset 0.5 -i parts.mp4 -itsoffset 1.5 -i parts.mp4 -i early.srt "
           "-map 0:v -map 1:a -map 2 -c copy";
}

void MediaPlayer::endsAndBeginsAgain()
{
    QFETCH(QString, file);
    QFETCH(QString, arguments);
    const QByteArray path = m_media.make(file, arguments);
    const QVector<qint64> times = m_media.pictureTimes(file);
    TestPlayer player;
    QVERIFY(player.open(path));
    const int64_t duration = OrvPlayerGetDuration(player);
    player.seek(duration - 300000);
    OrvPlayerPlay(player);
    QTRY_COMPARE(OrvPlayerIsAtEnd(player), 1);
    QCOMPARE(OrvPlayerIsPlaying(player), 1);
    QCOMPARE(OrvPlayerGetCurrentTime(player), OrvPlayerGetDuration(player));
    QCOMPARE(player.last().time, times.last());
    QCOMPARE(OrvPlayerPause(player), 1);
    QCOMPARE(OrvPlayerIsPlaying(player), 0);
    OrvPlayerStop(player);
    QCOMPARE(OrvPlayerIsAtEnd(player), 0);
    QCOMPARE(OrvPlayerGetCurrentTime(player), int64_t(0));
    QTRY_COMPARE(player.last().time, times.first());
}

void MediaPlayer::outlastsTheShorterStream_data()
{
    QTest::addColumn<QString>("streams");
    QTest::newRow("sound ends first") << "testsrc2=s=64x64:r=25:d=3 -f lavfi -i sine=d=1";
    QTest::newRow("pictures end first") << "testsrc2=s=64x64:r=25:d=1 -f lavfi -i sine=d=3";
    QTest::newRow("sound begins late") << "testsrc2=s=64x64:r=25:d=3 -itsoffset 2 -f lavfi -i "
                                          "sine=d=1";
}

void MediaPlayer::outlastsTheShorterStream()
{
    QFETCH(QString, streams);
    const QByteArray path = m_media.make(QString("unequal%1.mkv").arg(qHash(streams)),
                                         "-f lavfi -i " + streams + " -pix_fmt yuv420p");
    for (const int speed : {200, 0}) {
        TestPlayer player;
        QVERIFY(player.open(path));
        OrvPlayerSetSpeed(player, speed);
        OrvPlayerPlay(player);
        QTRY_VERIFY(OrvPlayerIsAtEnd(player));
        QVERIFY(qAbs(OrvPlayerGetCurrentTime(player) - 3000000) < 100000);
    }
}

void MediaPlayer::keepsItsLengthWhenLate_data()
{
    QTest::addColumn<double>("kept");  // of the bytes
    QTest::newRow("whole") << 1.0;
    QTest::newRow("cut off") << 0.8;
}

/// A player that is too late for the rest of a film leaves it out.
void MediaPlayer::keepsItsLengthWhenLate()
{
    QFETCH(double, kept);
    m_media.make("whole.mkv", kMoving.arg(5) + "-preset ultrafast -g 999");
    QByteArray content = m_media.read("whole.mkv");
    content.truncate(int(content.size() * kept));
    const QByteArray path = m_media.write("late.mkv", content);
    const qint64 last = m_media.pictureTimes("late.mkv").last();

    TestPlayer player;
    QVERIFY(player.open(path));
    {
        const std::lock_guard held(player.gate);
        OrvPlayerPlay(player);
        QTRY_VERIFY(OrvPlayerGetCurrentTime(player) >= OrvPlayerGetDuration(player));
    }
    QTRY_VERIFY(OrvPlayerIsAtEnd(player));
    QVERIFY(player.last().time < 3000000);
    QVERIFY2(qAbs(OrvPlayerGetDuration(player) - last) < 100000,
             QByteArray::number(qint64(OrvPlayerGetDuration(player))));
    OrvPlayerPause(player);
    QVERIFY(OrvPlayerIsAtEnd(player));
    QTRY_COMPARE(player.last().time, last);
}

void MediaPlayer::showsWholePicturesWhenLate_data()
{
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("codec");
    QTest::newRow("long groups") << "long-groups.mp4"
                                 << "-c:v libx264 -g 60 -sc_threshold 0";
    QTest::newRow("one group") << "one-group.mp4"
                               << "-c:v libx264 -g 999 -sc_threshold 0";
    // Some pictures after a key frame show before it, and need the group before.
    QTest::newRow("open groups") << "open-groups.mkv"
                                 << "-c:v libx265 -x265-params "
                                    "log-level=0:open-gop=1:keyint=50:bframes=4:scenecut=0";
    QTest::newRow("packets without times") << "untimed.avi"
                                           << "-c:v mpeg4 -b:v 2M -g 50 -bf 2";
}

/// A player that was held up leaves pictures out, but none that those it shows are made from.
void MediaPlayer::showsWholePicturesWhenLate()
{
    QFETCH(QString, file);
    QFETCH(QString, codec);
    const QByteArray path = m_media.make(file, kMoving.arg(4) + codec);
    const QVector<QByteArray> expected = m_media.picturesOf(file, "yuv420p", {320, 180});
    QCOMPARE(expected.size(), 100);

    TestPlayer player;
    QVERIFY(player.open(path));
    {
        const std::lock_guard held(player.gate);
        OrvPlayerPlay(player);
        QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > 1500000);
    }
    QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > 3000000);
    OrvPlayerPause(player);
    // A few pictures before the right one may have been left out.
    const int right = int(OrvPlayerGetCurrentTime(player) / 40000);
    QTRY_VERIFY(qAbs(right - expected.indexOf(player.last().bytes)) < 4);
    int torn = 0;
    for (const ShownPicture &picture : player.shown())
        torn += !expected.contains(picture.bytes);
    QCOMPARE(torn, 0);
}

void MediaPlayer::catchesUpWithoutAKeyFrame_data()
{
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("codec");
    QTest::newRow("long pictures") << "one-a-second.mkv"
                                   << "-r 1 -g 9999";
    QTest::newRow("a long group") << "one-long-group.mkv" << kOneGroup;
}

/// A player that was held up doesn't wait for a key frame that comes later.
void MediaPlayer::catchesUpWithoutAKeyFrame()
{
    QFETCH(QString, file);
    QFETCH(QString, codec);
    TestPlayer player;
    QVERIFY(player.open(m_media.make(file, kMoving.arg(40) + codec)));
    OrvPlayerSetSpeed(player, 400);
    {
        const std::lock_guard held(player.gate);
        OrvPlayerPlay(player);
        QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > 8000000);
    }
    QTRY_VERIFY(player.last().time > 10000000);
}

/// The decoder comes by itself to what it has not decoded yet. A step begins there, too.
void MediaPlayer::playsOnAfterALatePause()
{
    TestPlayer player;
    QVERIFY(player.open(m_media.make("one-long-group.mkv", kMoving.arg(40) + kOneGroup)));
    qint64 right = 0;
    {
        SlowDisk disk(SlowDisk::Here);
        OrvPlayerPlay(player);
        QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > 2000000);
        disk.letOneThrough();
        QTRY_VERIFY(disk.isWaitedFor());
        OrvPlayerPause(player);
        const qint64 paused = OrvPlayerGetCurrentTime(player);
        // Waits for the right picture in vain, and so for whatever the pause sets off.
        OrvPlayerFreeSnapshot(OrvPlayerTakeSnapshot(player, 0, 0, 0));
        OrvPlayerPlay(player);
        QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > paused);
        OrvPlayerPause(player);
        right = OrvPlayerGetCurrentTime(player) / 40000 * 40000;
        OrvPlayerStepFrame(player, -1);
    }
    QTRY_COMPARE(player.last().time, right - 40000);
}

void MediaPlayer::showsStillsWhenLate_data()
{
    QTest::addColumn<QString>("file");
    QTest::addColumn<int>("count");
    QTest::newRow("mp4") << "still.mp4" << 28;
    QTest::newRow("mkv") << "still.mkv" << 28;
    QTest::newRow("needed by no other picture") << "lonely-still.mp4" << 26;
}

/// A player that was held up leaves no still out, and after a pause it doesn't look for a later
/// picture than that.
void MediaPlayer::showsStillsWhenLate()
{
    QFETCH(QString, file);
    QFETCH(int, count);
    TestPlayer player;
    QVERIFY(player.open(m_media.make(file, kStill.arg(count))));
    {
        const std::lock_guard held(player.gate);
        OrvPlayerPlay(player);
        QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > 2000000);
    }
    QVERIFY(player.waitForTime((count - 1) * 40000));
    const SlowDisk disk(SlowDisk::Here);
    OrvPlayerPause(player);
    const qint64 paused = OrvPlayerGetCurrentTime(player);
    OrvPlayerFreeSnapshot(OrvPlayerTakeSnapshot(player, 0, 0, 0));  // after what the pause sets off
    OrvPlayerPlay(player);
    QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > paused);
}

/// Where the next key frame lies may take long to find: a seek doesn't wait for it.
void MediaPlayer::seeksWhileASlowDiskIsLate()
{
    TestPlayer player;
    QVERIFY(player.open(m_media.make("one-long-group.mkv", kMoving.arg(40) + kOneGroup)));
    OrvPlayerSetSpeed(player, 400);
    SlowDisk disk(SlowDisk::Here);
    OrvPlayerPlay(player);
    QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > 8000000);
    disk.letOneThrough();
    QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > 9000000);
    player.clear();
    OrvPlayerSeek(player, 0);
    // The threads of the decoder take some packets before the first picture comes.
    for (int i = 0; i < 100 && player.shown().isEmpty(); ++i) {
        QTRY_VERIFY(disk.isWaitedFor() || !player.shown().isEmpty());
        if (disk.isWaitedFor())
            disk.letOneThrough();
    }
    QTRY_VERIFY(!player.shown().isEmpty());
    QCOMPARE(player.shown().first().time, 0);
}

/// Where the sound ends that was left out may take long to find: a seek doesn't wait for it.
void MediaPlayer::leavesASlowFilesEnd()
{
    TestPlayer player;
    QVERIFY(player.open(m_media.make("onwards.mkv", kMovingWithSound.arg(3) + "-c:a pcm_s16le")));
    OrvPlayerSetSpeed(player, 0);
    OrvPlayerSeek(player, 400000);
    QVERIFY(player.waitForTime(400000));
    const SlowDisk disk(SlowDisk::SecondEnd);  // the first is that of the pictures
    OrvPlayerPlay(player);
    QTRY_VERIFY(disk.isWaitedFor());
    OrvPlayerPause(player);
    OrvPlayerSeek(player, 200000);
    QVERIFY(player.waitForTime(200000));
}

void MediaPlayer::showsTextsOfTheMoment()
{
    // One picture in five seconds, and a text that shows for a part of it.
    const QByteArray path = m_media.make("slow.mkv", "-f lavfi -i color=gray:s=320x180:r=1/5:d=10 "
                                                     "-pix_fmt yuv420p");
    TestPlayer player;
    QVERIFY(player.open(path));
    const QByteArray clean = player.last().bytes;
    OrvOverlaySetCount(player, 1);
    OrvOverlaySelect(player, OrvOverlayGetAt(player, 0));
    OrvOverlaySetTimeRange(player, 1234000, 2000000);
    OrvTextSetBaseSize(player, 72);
    OrvTextSetScale(player, 57600, 57600, 57600);
    OrvTextSetColor(player, 0xFFFFFFFF);
    OrvTextSetAlignment(player, 0x20);
    OrvTextSetString(player, "Text");

    // While paused it is there as soon as the time is.
    QVERIFY(player.seek(1233000).bytes == clean);
    QVERIFY(player.seek(1234000).bytes != clean);
    QVERIFY(player.seek(3234000).bytes == clean);
    // While playing it comes and goes, though the picture stands.
    player.seek(1000000);
    player.clear();
    OrvPlayerPlay(player);
    QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > 4000000);
    OrvPlayerPause(player);
    int changes = 0;
    bool shows = false;
    for (const ShownPicture &picture : player.shown()) {
        changes += (picture.bytes != clean) != shows;
        shows = picture.bytes != clean;
    }
    QCOMPARE(changes, 2);
}

static const RegisterTest<MediaPlayer> s_registered("tsan slow");

#include "MediaPlayer.moc"
