#include "RegisterTest.h"
#include "SlowDisk.h"
#include "TestDevice.h"
#include "TestMedia.h"
#include "TestPlayer.h"

#include <QDir>
#include <QElapsedTimer>
#include <QImage>
#include <QtEndian>

#include <cerrno>
#include <climits>
#include <ctime>
#include <future>
#include <random>
#include <thread>

#include <dlfcn.h>
#include <pthread.h>

namespace {

std::atomic<int> s_threadsToBeHad{INT_MAX};

const QString kMoving = "-f lavfi -i testsrc2=s=320x180:r=25:d=%1 -pix_fmt yuv420p ";

QImage imageOf(OrvBitmap *bitmap)
{
    const QImage image =
        QImage::fromData(reinterpret_cast<const uchar *>(bitmap), int(OrvSnapshotGetSize(bitmap)));
    OrvPlayerFreeSnapshot(bitmap);
    return image;
}

/// Whether the program has a file open whose path begins like this.
bool holdsOpen(const QByteArray &path)
{
    for (const QFileInfo &file : QDir("/proc/self/fd").entryInfoList(QDir::Files)) {
        if (file.symLinkTarget().startsWith(path))
            return true;
    }
    return false;
}

/// A canvas of one colour, as long as asked, filled whenever the player seeks.
struct Canvas
{
    OrvTrack *video = OrvTrackCreate(OrvTrackVideo);
    OrvTrack *sound = OrvTrackCreate(OrvTrackAudio);
    std::atomic<int64_t> end{2000000};
    std::atomic<int> seeks{0};

    Canvas()
    {
        OrvTrackSetVideoSize(video, 63, 35);
        OrvTrackSetSampleRate(sound, 44100);
        OrvTrackSetSeekCallback(video, fill, this);
        OrvTrackSetSeekCallback(sound, fill, this);
    }
    ~Canvas()
    {
        OrvTrackRelease(video);
        OrvTrackRelease(sound);
    }

    static int fill(void *context, int64_t time)
    {
        const auto canvas = static_cast<Canvas *>(context);
        ++canvas->seeks;
        OrvTrackReset(canvas->video);
        const QByteArray luma(64 * 36, char(81));
        const QByteArray blue(32 * 18, char(90));
        const QByteArray red(32 * 18, char(240));
        OrvFrame *frame = OrvFrameCreate();
        OrvFrameSetSize(frame, 63, 35);
        OrvFrameSetPlane(frame, 0, luma.data(), 64);
        OrvFrameSetPlane(frame, 1, blue.data(), 32);
        OrvFrameSetPlane(frame, 2, red.data(), 32);
        for (const int64_t start : {time, canvas->end.load()}) {
            OrvFrameSetTime(frame, start);
            OrvTrackPushFrame(canvas->video, frame);
        }
        OrvFrameSetPlane(frame, 0, nullptr, 0);
        OrvTrackPushFrame(canvas->video, frame);
        OrvFrameRelease(frame);
        return 2;
    }
};

}  // namespace

/// The linker prefers this to the system's.
extern "C" int pthread_create(pthread_t *thread, const pthread_attr_t *attributes,
                              void *(*work)(void *), void *argument)
{
    static const auto real =
        reinterpret_cast<decltype(&pthread_create)>(dlsym(RTLD_NEXT, "pthread_create"));
    return s_threadsToBeHad-- > 0 ? real(thread, attributes, work, argument) : EAGAIN;
}

class PlayerHandles : public QObject
{
    Q_OBJECT

private slots:
    void answersWithoutMedium();
    void viewsShareAPlayer();
    void refreshesOnRequest();
    void callbackIsGoneWhenRemoved();
    void callbackMayOpenTheNextMedium();
    void everyCloseCallWaitsForTheCallback();
    void closesDuringAnOpenCall();
    void staysClosedWheneverThatCame_data();
    void staysClosedWheneverThatCame();
    void opensNothingWithoutThreads();
    void takesSnapshots();
    void handsOutSound();
    void handsOutLevels();
    void playsPushTracks();
    void followsPushTracks();
    void endsBesideAHangingDevice();

private:
    TestMedia m_media;
};

void PlayerHandles::answersWithoutMedium()
{
    for (OrvPlayer *player : {static_cast<OrvPlayer *>(nullptr), OrvPlayerCreate(3)}) {
        QCOMPARE(OrvPlayerPlay(player), 0);
        QCOMPARE(OrvPlayerPause(player), 0);
        QCOMPARE(OrvPlayerStop(player), 0);
        QCOMPARE(OrvPlayerSeek(player, 5), 0);
        QCOMPARE(OrvPlayerStepFrame(player, 1), 0);
        QCOMPARE(OrvPlayerIsPlaying(player), 0);
        QCOMPARE(OrvPlayerIsAtEnd(player), 0);
        QCOMPARE(OrvPlayerGetCurrentTime(player), int64_t(0));
        QCOMPARE(OrvPlayerGetDuration(player), int64_t(0));
        QCOMPARE(OrvPlayerGetDisplayWidth(player), 0);
        QCOMPARE(OrvPlayerTakeSnapshot(player, 0, 0, 0), nullptr);
        QCOMPARE(OrvPlayerGetAudioData(player, 1), nullptr);
        QCOMPARE(OrvPlayerReadAudioFrame(player), nullptr);
        QCOMPARE(OrvPlayerPrepare(player, 0), 0);
        OrvPlayerRefreshFrame(player);
        OrvPlayerBeginAsyncSeek(player, 1);
        OrvPlayerEndAsyncSeek(player);
        OrvPlayerSetSpeed(player, 100);
        OrvPlayerCloseInput(player);
        OrvPlayerDestroy(player);
    }
}

void PlayerHandles::viewsShareAPlayer()
{
    OrvPlayer *first = OrvPlayerCreate(0xFFFFD7FF);
    {
        TestPlayer other;
        OrvPlayer *view = OrvPlayerCreateView(first);
        QCOMPARE(OrvPlayerOpenFile(first, m_media.make("moving.mp4", kMoving.arg(2)), 0, 0, 0, 0),
                 1);
        QCOMPARE(OrvPlayerGetVideoWidth(view), 320);
        OrvPlayerSeek(view, 1000000);
        QCOMPARE(OrvPlayerGetCurrentTime(first), int64_t(1000000));
        // The first handle goes first; what is left on the other one has to be harmless.
        OrvPlayerStop(first);
        OrvPlayerCloseInput(first);
        OrvPlayerDestroy(first);
        QCOMPARE(OrvPlayerStop(view), 0);
        OrvPlayerRefreshFrame(view);
        OrvPlayerDestroy(view);
    }

    // Views are made for every text that is measured.
    OrvPlayer *player = OrvPlayerCreate(0xFFFFD7FF);
    const std::clock_t start = std::clock();
    for (int i = 0; i < 10000; ++i)
        OrvPlayerDestroy(OrvPlayerCreateView(player));
    const double seconds = double(std::clock() - start) / CLOCKS_PER_SEC;
    QVERIFY2(seconds < 0.5, qPrintable(QString::number(seconds)));
    OrvPlayerDestroy(player);
}

void PlayerHandles::refreshesOnRequest()
{
    TestPlayer player;
    QVERIFY(player.open(m_media.make("moving.mp4", kMoving.arg(2))));
    const ShownPicture picture = player.seek(1000000);
    for (int i = 0; i < 3; ++i) {
        player.clear();
        OrvPlayerRefreshFrame(player);
        QVERIFY(player.waitFor(1));
        QVERIFY(player.last().bytes == picture.bytes);
    }
    // Another handle's request is not for this one.
    OrvPlayer *view = OrvPlayerCreateView(player);
    player.clear();
    OrvPlayerRefreshFrame(view);
    QVERIFY(!player.waitFor(1, 100));
    OrvPlayerDestroy(view);
}

void PlayerHandles::callbackIsGoneWhenRemoved()
{
    struct Receiver
    {
        std::atomic<bool> alive{true};
        std::atomic<bool> late{false};
    };
    const auto receive = [](void *context, OrvFrame *) {
        const auto receiver = static_cast<Receiver *>(context);
        std::this_thread::sleep_for(std::chrono::milliseconds(2));
        if (!receiver->alive)
            receiver->late = true;
        return 1;
    };
    TestPlayer player;
    QVERIFY(player.open(m_media.make("moving.mp4", kMoving.arg(2))));
    OrvPlayerSetSpeed(player, 0);
    OrvPlayerPlay(player);
    for (int i = 0; i < 50; ++i) {
        Receiver receiver;
        OrvPlayer *view = OrvPlayerCreateView(player);
        OrvPlayerSetFrameCallback(view, receive, &receiver);
        OrvPlayerRefreshFrame(view);
        std::this_thread::sleep_for(std::chrono::milliseconds(i % 4));
        if (i % 2)
            OrvPlayerSetFrameCallback(view, nullptr, nullptr);
        else
            OrvPlayerDestroy(view);
        receiver.alive = false;
        std::this_thread::sleep_for(std::chrono::milliseconds(3));
        QVERIFY(!receiver.late);
        if (i % 2)
            OrvPlayerDestroy(view);
        if (OrvPlayerIsAtEnd(player))
            OrvPlayerSeek(player, 0);
    }
}

void PlayerHandles::callbackMayOpenTheNextMedium()
{
    struct Receiver
    {
        OrvPlayer *player;
        QByteArray next;
        std::atomic<int> calls{0};
        std::atomic<bool> returned{false};
    };
    const auto receive = [](void *context, OrvFrame *) {
        const auto receiver = static_cast<Receiver *>(context);
        if (++receiver->calls > 1)
            return 1;
        OrvPlayerCloseInput(receiver->player);
        OrvPlayerOpenFile(receiver->player, receiver->next, 0, 0, 0, 0);
        while (receiver->calls == 1)
            std::this_thread::yield();
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        receiver->returned = true;
        return 1;
    };
    const QByteArray path = m_media.make("moving.mp4", kMoving.arg(2));
    Receiver receiver{OrvPlayerCreate(0xFFFFD7FF), path};
    OrvPlayerSetFrameCallback(receiver.player, receive, &receiver);
    QCOMPARE(OrvPlayerOpenFile(receiver.player, path, 0, 0, 0, 0), 1);
    QTRY_VERIFY(receiver.calls > 1);
    OrvPlayerDestroy(receiver.player);
    QVERIFY(receiver.returned);
}

void PlayerHandles::everyCloseCallWaitsForTheCallback()
{
    TestPlayer player;
    QVERIFY(player.open(m_media.make("moving.mp4", kMoving.arg(2))));
    std::atomic<bool> held{true};
    const auto close = [&] {
        OrvPlayerCloseInput(player);
        return !held;
    };
    std::future<bool> one;
    std::future<bool> other;
    {
        const std::lock_guard holding(player.gate);
        const int calls = player.calls;
        OrvPlayerRefreshFrame(player);
        QTRY_VERIFY(player.calls > calls);
        one = std::async(std::launch::async, close);
        other = std::async(std::launch::async, close);
        QTRY_COMPARE(OrvPlayerGetDuration(player), int64_t(0));
        QTest::qSleep(50);
        held = false;
    }
    QVERIFY(one.get());
    QVERIFY(other.get());
}

void PlayerHandles::closesDuringAnOpenCall()
{
    // Without timestamps the whole file is read to find its length.
    const QByteArray path = m_media.make("moving.h264", kMoving.arg(2));
    for (const bool aborts : {true, false}) {
        OrvPlayer *player = OrvPlayerCreate(0xFFFFD7FF);
        OrvPlayer *view = OrvPlayerCreateView(player);
        std::future<int> answer;
        {
            const SlowDisk disk(SlowDisk::FirstEnd);
            answer = std::async(std::launch::async,
                                [&] { return OrvPlayerOpenFile(player, path, 0, 0, 0, 0); });
            QTRY_VERIFY(disk.isWaitedFor());
            QCOMPARE(OrvPlayerGetDuration(view), int64_t(0));
            OrvPlayerRefreshFrame(view);
            if (aborts) {
                OrvPlayerAbort(view);
                QCOMPARE(answer.get(), 0);
                QCOMPARE(OrvPlayerOpenFile(player, path, 0, 0, 0, 0), 0);
            }
        }
        if (!aborts) {
            QCOMPARE(answer.get(), 1);
            QVERIFY(qAbs(OrvPlayerGetDuration(view) - 2000000) < 100000);
        }
        OrvPlayerDestroy(view);
        OrvPlayerDestroy(player);
    }
}

void PlayerHandles::staysClosedWheneverThatCame_data()
{
    QTest::addColumn<QString>("ending");
    for (const char *ending : {"closed", "destroyed", "replaced"})
        QTest::newRow(ending) << ending;
}

/// Another thread ends the medium at any moment of its opening, and just after that.
void PlayerHandles::staysClosedWheneverThatCame()
{
    QFETCH(QString, ending);
    m_media.make("short.wav", "-f lavfi -i sine=d=1:r=8000");
    const QByteArray tone = m_media.read("short.wav");
    const auto openingTime = [this] {
        QElapsedTimer timer;
        timer.start();
        TestPlayer player;
        player.open(m_media.path("short.wav").toUtf8());
        return timer.nsecsElapsed();
    };
    openingTime();  // the first one loads what all others need, too
    const qint64 longest = openingTime() * 2;

    std::mt19937 random(3);
    for (int round = 0; round < 100; ++round) {
        const QByteArray path = m_media.write(QString("closing%1.wav").arg(round), tone);
        OrvPlayer *player = OrvPlayerCreate(0xFFFFD7FF);
        std::atomic<bool> done = false;
        std::thread opening([&] {
            OrvPlayerOpenFile(player, path, 0, 0, 0, 0);
            done = true;
        });
        while (!holdsOpen(path) && !done)
            std::this_thread::yield();
        std::this_thread::sleep_for(std::chrono::nanoseconds(longest * (random() % 100) / 100));
        if (ending == "closed")
            OrvPlayerCloseInput(player);
        else if (ending == "replaced")
            OrvPlayerOpenFile(player, m_media.path("short.wav").toUtf8(), 0, 0, 0, 0);
        else
            OrvPlayerDestroy(player);
        opening.join();
        if (ending == "destroyed")
            continue;
        const int64_t duration = OrvPlayerGetDuration(player);
        OrvPlayerDestroy(player);
        QCOMPARE(duration, int64_t(ending == "replaced" ? 1000000 : 0));
    }
    QTRY_VERIFY(!holdsOpen(m_media.path("closing").toUtf8()));
}

/// Nor does it hang or crash when it is closed, also when this needs a thread.
void PlayerHandles::opensNothingWithoutThreads()
{
    const QByteArray path = m_media.make("clip.mp4", "-f lavfi -i sine=d=1 " + kMoving.arg(1));
    constexpr int kEnough = 100;
    int needed = 0;
    for (bool opened = false; !opened && needed < kEnough; needed += !opened) {
        TestPlayer player;
        s_threadsToBeHad = needed;
        opened = OrvPlayerOpenFile(player, path, 0, 0, 0, 0);
        s_threadsToBeHad = 0;
        const int64_t duration = OrvPlayerGetDuration(player);
        OrvPlayerCloseInput(player);
        s_threadsToBeHad = INT_MAX;
        QCOMPARE(duration > 0, opened);
    }
    // For showing, for decoding and for the sound device.
    QVERIFY2(needed >= 3 && needed < kEnough, QByteArray::number(needed));
}

void PlayerHandles::takesSnapshots()
{
    const QByteArray path = m_media.make("anamorphic.mkv", "-f lavfi -i testsrc2=s=720x576:r=25:d=2"
                                                           " -vf setsar=64/45 -pix_fmt yuv420p");
    m_media.make("expected.png", "-ss 1 -i anamorphic.mkv -frames:v 1 -vf scale=1024:576");
    const QImage expected(m_media.path("expected.png"));
    TestPlayer player;
    QVERIFY(player.open(path));
    QCOMPARE(OrvPlayerGetDisplayWidth(player), 1024);
    // A snapshot waits for half a second only, which a busy machine may need.
    const auto snapshot = [&player](uint32_t width, uint32_t height, uint32_t flags) {
        OrvBitmap *bitmap = nullptr;
        (void)QTest::qWaitFor(
            [&] {
                bitmap = OrvPlayerTakeSnapshot(player, width, height, flags);
                return bitmap != nullptr;
            },
            30000);
        return imageOf(bitmap);
    };
    player.seek(1000000);
    const QImage image = snapshot(0, 0, 288);
    QCOMPARE(image.size(), QSize(1024, 576));
    QCOMPARE(qAlpha(image.pixel(5, 5)), 255);
    qint64 difference = 0;
    for (int y = 0; y < image.height(); y += 7) {
        for (int x = 0; x < image.width(); x += 7)
            difference += qAbs(qGray(image.pixel(x, y)) - qGray(expected.pixel(x, y)));
    }
    const double mean = difference / (1024 / 7.0 * 576 / 7.0);
    QVERIFY2(mean < 3, qPrintable(QString::number(mean)));
    QCOMPARE(snapshot(300, 100, 0).size(), QSize(300, 100));
}

void PlayerHandles::handsOutSound()
{
    // Sound from 1 s to 2 s.
    const QByteArray path = m_media.make(
        "pause.mp4", "-f lavfi -i sine=d=3:r=48000 -af volume=0:enable='lt(t,1)+gt(t,2)' -c:a aac");
    TestPlayer player(2);
    QCOMPARE(OrvPlayerOpenFile(player, path, 0, 0, 0, 1), 1);
    QCOMPARE(OrvPlayerHasAudio(player), 1);
    QVERIFY(qAbs(OrvPlayerGetDuration(player) - 3000000) < 50000);
    OrvPlayerSetSpeed(player, 0);
    for (int round = 0; round < 2; ++round) {
        int64_t end = 0;
        int64_t first = -1;
        int64_t last = 0;
        while (OrvFrame *frame = OrvPlayerReadAudioFrame(player)) {
            QCOMPARE(OrvFrameGetTime(frame), end);
            end += OrvFrameGetDuration(frame);
            QVERIFY(OrvFrameGetDuration(frame) < 25000);
            if (!OrvFrameCheckSilence(frame, 0.001)) {
                first = first < 0 ? OrvFrameGetTime(frame) : first;
                last = end;
            }
            OrvFrameRelease(frame);
        }
        QVERIFY2(qAbs(first - 1000000) < 30000, qPrintable(QString::number(first)));
        QVERIFY2(qAbs(last - 2000000) < 50000, qPrintable(QString::number(last)));
        QVERIFY(qAbs(end - 3000000) < 50000);
        QCOMPARE(OrvPlayerStop(player), 1);
    }
}

void PlayerHandles::handsOutLevels()
{
    const QByteArray path = m_media.make("tone.wav", "-f lavfi -i sine=d=5:r=44100");
    TestPlayer player;
    QVERIFY(player.open(path));
    QCOMPARE(OrvPlayerHasVideo(player), 0);
    OrvPlayerSetInterval(player, 50000);
    QCOMPARE(OrvPlayerGetAudioData(player, 1), nullptr);
    OrvPlayerPlay(player);
    QTRY_VERIFY(OrvPlayerGetCurrentTime(player) > 200000);
    // On a busy machine there may be less at times.
    uint8_t *data = nullptr;
    const auto isWhole = [&] {
        OrvPlayerFreeAudioData(data);
        data = OrvPlayerGetAudioData(player, 1);
        return data && qFromLittleEndian<quint32>(data + 40) == 4410;
    };
    QTRY_VERIFY(isWhole());
    QCOMPARE(qFromLittleEndian<quint32>(data + 24), 44100u);
    int highest = 0;
    for (int i = 0; i < 2205; ++i)
        highest = qMax<int>(highest, qFromLittleEndian<quint16>(data + 44 + 2 * i));
    OrvPlayerFreeAudioData(data);
    QVERIFY2(qAbs(highest - 65535 / 8) < 200, qPrintable(QString::number(highest)));
}

void PlayerHandles::playsPushTracks()
{
    Canvas canvas;
    TestPlayer player;
    OrvPlayerAttachTracks(player, canvas.video, canvas.sound, nullptr, 0, 0, 0, 0);
    OrvPlayerSetFrameRate(player, 50, 1);
    OrvPlayerSetCheckCallback(
        player,
        [](void *context, OrvCheckItem *item) {
            return int(OrvCheckGetValue(item) == static_cast<Canvas *>(context)->video);
        },
        &canvas);
    QCOMPARE(OrvPlayerPrepare(player, 0), 1);
    QVERIFY(player.waitFor(1));
    QCOMPARE(player.last().size, QSize(63, 35));
    QVERIFY(player.last().bytes == QByteArray(63 * 35, char(81)) + QByteArray(32 * 18, char(90)) +
                                       QByteArray(32 * 18, char(240)));
    QCOMPARE(OrvPlayerHasAudio(player), 0);
    QCOMPARE(OrvPlayerGetDuration(player), canvas.end.load());

    QVERIFY(canvas.seeks > 0);
    // The still picture shows again and again; a busy machine leaves some out in one attempt.
    int most = 0;
    for (int attempt = 0; attempt < 10 && most < 20; ++attempt) {
        OrvPlayerPause(player);
        QVERIFY(!player.seek(1000000).bytes.isEmpty());
        player.clear();
        OrvPlayerPlay(player);
        QTRY_COMPARE(OrvPlayerIsAtEnd(player), 1);
        most = qMax(most, player.shown().size());
    }
    QVERIFY2(most >= 20, qPrintable(QString::number(most)));
    OrvPlayerCloseInput(player);
}

/// What the tracks hold may be another at each seek.
void PlayerHandles::followsPushTracks()
{
    Canvas canvas;
    TestPlayer player;
    OrvPlayerAttachTracks(player, canvas.video, canvas.sound, nullptr, 0, 0, 0, 0);
    QCOMPARE(OrvPlayerPrepare(player, 0), 1);
    QCOMPARE(OrvPlayerStepFrame(player, 1), 1);  // all that was there has been taken
    QVERIFY(player.waitForTime(canvas.end));
    canvas.end = 4000000;
    QCOMPARE(player.seek(1000000).time, qint64(1000000));
    QCOMPARE(OrvPlayerGetDuration(player), canvas.end.load());

    // Filling them takes too long for a drag, in either direction.
    const int seeks = canvas.seeks;
    OrvPlayerBeginAsyncSeek(player, 2000000);
    for (const int64_t time : {3000000, 500000})
        QVERIFY(!player.seek(time).bytes.isEmpty());
    QCOMPARE(canvas.seeks.load(), seeks);
    OrvPlayerEndAsyncSeek(player);
    QVERIFY(player.waitForTime(500000));
}

/// The program's end waits for a device that never answers, but not for each player.
void PlayerHandles::endsBesideAHangingDevice()
{
    constexpr int kPlayers = 50;
    constexpr char kPath[] = "FILE_TO_PLAY";
    constexpr char kPlayed[] = "all players have played\n";
    const QByteArray path = qgetenv(kPath);
    if (path.isEmpty()) {
        qputenv(kPath, m_media.make("tone.wav", "-f lavfi -i sine=d=5:r=44100"));
        QProcess program;
        program.start(QCoreApplication::applicationFilePath(),
                      {metaObject()->className(), QTest::currentTestFunction()});
        qunsetenv(kPath);
        QByteArray output;
        while (!output.contains(kPlayed) && program.waitForReadyRead(-1))
            output += program.readAllStandardOutput();
        QVERIFY2(output.contains(kPlayed), output);
        QVERIFY(program.waitForFinished(kPlayers * 1000));
        QCOMPARE(program.exitCode(), 0);
        return;
    }
    TestDevice &device = TestDevice::instance();
    device.answers = false;
    for (int number = 1; number <= kPlayers; ++number) {
        TestPlayer player;
        QVERIFY(player.open(path));
        OrvPlayerPlay(player);
        QTRY_COMPARE(device.openings.load(), number);
    }
    std::fputs(kPlayed, stdout);
    std::fflush(stdout);
}

static const RegisterTest<PlayerHandles> s_registered("asan tsan");

#include "PlayerHandles.moc"
