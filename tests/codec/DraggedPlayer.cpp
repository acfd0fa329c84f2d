#include "RegisterTest.h"
#include "SlowDisk.h"
#include "TestMedia.h"
#include "TestPlayer.h"

#include <QElapsedTimer>

#include <random>
#include <thread>
#include <unistd.h>

namespace {

constexpr qint64 kPictureLength = 40000;
constexpr qint64 kTolerance = 2000000;

const QString kMoving = "-f lavfi -i testsrc2=s=320x180:r=25:d=12 ";
const QString kLongGroups =
    "-pix_fmt yuv420p -c:v libx264 -g 100 -bf 3 -b_strategy 0 -sc_threshold 0 ";

qint64 megabytesInUse()
{
    QFile file("/proc/self/statm");
    file.open(QIODevice::ReadOnly);
    return file.readAll().split(' ').value(1).toLongLong() * sysconf(_SC_PAGESIZE) >> 20;
}

}  // namespace

/// Seeks that follow each other before the picture of the last one is there.
class DraggedPlayer : public QObject
{
    Q_OBJECT

private slots:
    void turnsBackWhileSearching();
    void showsTruePicturesAndEndsExactly_data();
    void showsTruePicturesAndEndsExactly();
    void showsANearPictureFirst();
    void stepsWaitForALatePicture();
    void forgetsPassedPictures();

private:
    TestMedia m_media;
};

void DraggedPlayer::turnsBackWhileSearching()
{
    // On its way the decoder leaves pictures out, and one of these may be the next target.
    TestPlayer player;
    player.keepsBytes = false;
    QVERIFY(player.open(m_media.make("silent.mp4", kMoving + kLongGroups)));
    std::mt19937 random(1);
    for (int round = 0; round < 100; ++round) {
        const qint64 first = (130 + random() % 4) * kPictureLength;
        const qint64 second = first - (4 + random() % 8) * kPictureLength;
        player.seek(0);
        QElapsedTimer timer;
        timer.start();
        player.seek(first);
        const qint64 searchNs = timer.nsecsElapsed();

        player.seek(0);
        OrvPlayerSeek(player, first);
        std::this_thread::sleep_for(std::chrono::nanoseconds(searchNs * (random() % 100) / 100));
        OrvPlayerSeek(player, second);
        QVERIFY2(player.waitForTime(second),
                 qPrintable(QString("%1, not %2").arg(player.last().time).arg(second)));
    }
}

void DraggedPlayer::showsTruePicturesAndEndsExactly_data()
{
    QTest::addColumn<QString>("file");
    QTest::addColumn<QString>("arguments");
    QTest::addColumn<QSize>("size");
    const QString withSound = kMoving + "-f lavfi -i sine=d=12 -c:a aac " + kLongGroups;
    QTest::newRow("silent") << "silent.mp4" << kMoving + kLongGroups << QSize(320, 180);
    QTest::newRow("with sound") << "sound.mp4" << withSound << QSize(320, 180);
    QTest::newRow("without index") << "sound.ts" << withSound << QSize(320, 180);
    QTest::newRow("turned") << "turned.mp4" << QString() << QSize(180, 320);
    m_media.make("silent.mp4", kMoving + kLongGroups);
    m_media.turn("silent.mp4", 270, "turned.mp4");
}

void DraggedPlayer::showsTruePicturesAndEndsExactly()
{
    QFETCH(QString, file);
    QFETCH(QString, arguments);
    QFETCH(QSize, size);
    const QByteArray path = m_media.make(file, arguments);
    const QVector<QByteArray> expected = m_media.picturesOf(file, "yuv420p", size);
    const QVector<qint64> times = m_media.pictureTimes(file);
    const auto numberAt = [&times](qint64 time) {
        // The last digit of these times is rounded.
        const auto next = std::upper_bound(times.begin(), times.end(), time + 1);
        return qMax(int(next - times.begin()) - 1, 0);
    };

    TestPlayer player;
    QVERIFY(player.open(path));
    std::mt19937 random(2);
    for (int round = 0; round < 12; ++round) {
        qint64 time = random() % 12000000;
        OrvPlayerBeginAsyncSeek(player, kTolerance);
        for (int way = 0; way < 3; ++way) {
            const qint64 step = qint64(random() % 600000) - 400000;
            for (int i = 0; i < 15; ++i) {
                time = qBound<qint64>(0, time + step, 11900000);
                OrvPlayerSeek(player, time);
                QTest::qSleep(1 + int(random() % 8));
            }
        }
        // A hand that rests gets its picture before it lets go.
        const bool rests = round % 2;
        if (!rests)
            OrvPlayerEndAsyncSeek(player);
        QTRY_COMPARE(numberAt(player.last().time), numberAt(time));
        OrvPlayerEndAsyncSeek(player);
        QCOMPARE(OrvPlayerStepFrame(player, 1), 1);
        QTRY_COMPARE(numberAt(player.last().time), numberAt(time) + 1);

        for (const ShownPicture &picture : player.shown())
            QCOMPARE(expected.indexOf(picture.bytes), numberAt(picture.time));
        player.clear();
    }
}

void DraggedPlayer::showsANearPictureFirst()
{
    // With only one key frame, the way to every picture begins at the start.
    m_media.make("one-group.mp4", kMoving + "-pix_fmt yuv420p -preset ultrafast -g 9999");
    TestPlayer player;
    QVERIFY(player.open(m_media.turn("one-group.mp4", 270, "one-group-turned.mp4")));
    player.seek(11000000);
    OrvPlayerBeginAsyncSeek(player, kTolerance);
    const qint64 target = 6000000;
    ShownPicture first;
    {
        const SlowDisk disk(SlowDisk::Here);
        first = player.seek(target);
    }
    QVERIFY(player.waitForTime(target));
    OrvPlayerEndAsyncSeek(player);

    QVERIFY(qAbs(first.time - target) <= kTolerance);
    const QVector<ShownPicture> shown = player.shown();
    QVERIFY(shown.size() > 1);
    for (int i = 1; i < shown.size(); ++i)
        QVERIFY(qAbs(shown[i].time - target) <= qAbs(shown[i - 1].time - target) + kPictureLength);

    // The target may have stood in for itself, and then comes once more.
    OrvPlayerSeek(player, first.time);
    QVERIFY(player.waitForTime(first.time));
    QVERIFY(first.bytes == player.last().bytes);
}

void DraggedPlayer::stepsWaitForALatePicture()
{
    TestPlayer player;
    QVERIFY(player.open(m_media.make("silent.mp4", kMoving + kLongGroups)));
    const auto stepLate = [&player](qint64 number, const QVector<int> &steps, qint64 seekAfter) {
        const std::lock_guard held(player.gate);
        const int calls = player.calls;
        OrvPlayerRefreshFrame(player);
        QTRY_VERIFY(player.calls > calls);
        OrvPlayerSeek(player, number * kPictureLength);
        for (int step : steps)
            QCOMPARE(OrvPlayerStepFrame(player, step), 1);
        if (seekAfter >= 0)
            OrvPlayerSeek(player, seekAfter * kPictureLength);
    };
    stepLate(150, {1, 1}, -1);
    QVERIFY(player.waitForTime(152 * kPictureLength));
    stepLate(50, {-1}, -1);
    QVERIFY(player.waitForTime(49 * kPictureLength));
    QCOMPARE(OrvPlayerGetCurrentTime(player), int64_t(49 * kPictureLength));

    // A seek takes the place of the steps before it.
    stepLate(200, {1}, 20);
    QCOMPARE(OrvPlayerStepFrame(player, -1), 1);
    QVERIFY(player.waitForTime(19 * kPictureLength));
}

void DraggedPlayer::forgetsPassedPictures()
{
    TestPlayer player;
    player.keepsBytes = false;
    QVERIFY(player.open(m_media.make(
        "large.mp4", "-f lavfi -i color=gray:s=1280x720:r=25:d=17 -preset ultrafast")));
    qint64 before = 0;
    for (int step = 1; step <= 400; ++step) {
        QCOMPARE(OrvPlayerStepFrame(player, 1), 1);
        if (step == 100)
            before = megabytesInUse();
    }
    const qint64 grown = megabytesInUse() - before;  // the 300 pictures are 400 MB
    QVERIFY2(grown < 100, qPrintable(QString::number(grown)));
}

static const RegisterTest<DraggedPlayer> s_registered("asan tsan slow");

#include "DraggedPlayer.moc"
