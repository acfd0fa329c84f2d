// Figures of the player beside those of ffmpeg for the same work on the same machine, one after the
// other. Run it on a quiet machine: tests/common/run-test build/dev/bin/PlayerBenchmark

#include "orvane.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>
#include <QVector>

#include <condition_variable>
#include <cstdio>
#include <ctime>
#include <functional>
#include <mutex>
#include <random>
#include <thread>

namespace {

using Clock = std::chrono::steady_clock;

double milliseconds(Clock::duration duration)
{
    return std::chrono::duration<double, std::milli>(duration).count();
}

double measure(const std::function<void()> &work)
{
    const auto start = Clock::now();
    work();
    return milliseconds(Clock::now() - start);
}

struct Shown
{
    Clock::time_point when;
    int64_t time;
    int64_t clock;
};

/// Counts what the frame callback gets.
class Player
{
public:
    explicit Player(const QByteArray &path)
        : handle(OrvPlayerCreate(0xFFFFD7FF))
    {
        OrvPlayerSetFrameCallback(handle, take, this);
        if (OrvPlayerOpenFile(handle, path, 0, 0, 0, 0) != 1)
            qFatal("%s does not open", path.constData());
        waitFor(1);
    }
    ~Player() { OrvPlayerDestroy(handle); }
    Player(const Player &) = delete;
    Player &operator=(const Player &) = delete;

    operator OrvPlayer *() const { return handle; }

    void clear()
    {
        const std::lock_guard lock(mutex);
        shown.clear();
    }

    void waitFor(int count)
    {
        std::unique_lock lock(mutex);
        changed.wait(lock, [this, count] { return shown.size() >= count; });
    }

    /// Until the picture of this time has been shown.
    double waitForTime(int64_t time, int64_t length)
    {
        std::unique_lock lock(mutex);
        const auto start = Clock::now();
        changed.wait(lock, [=] {
            return !shown.isEmpty() && shown.last().time <= time &&
                   shown.last().time > time - length;
        });
        return milliseconds(Clock::now() - start);
    }

    QVector<Shown> pictures() const
    {
        const std::lock_guard lock(mutex);
        return shown;
    }

    void playToEnd()
    {
        OrvPlayerPlay(handle);
        while (!OrvPlayerIsAtEnd(handle))
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    /// Two lines on a box, all the time.
    void addTexts(int count, int64_t duration)
    {
        OrvOverlayBeginUpdate(handle);
        OrvOverlaySetCount(handle, count);
        for (int i = 0; i < count; ++i) {
            OrvOverlaySelect(handle, OrvOverlayGetAt(handle, i));
            OrvOverlaySetTimeRange(handle, 0, duration);
            OrvTextSetFontFamily(handle, "");
            OrvTextSetBaseSize(handle, 72);
            OrvTextSetScale(handle, 36000, 36000, 57600);
            OrvTextSetColor(handle, 0xFFFFFFFF);
            OrvTextSetOutlineColor(handle, 0xFF000000);
            OrvTextSetOutlineWidth(handle, 2);
            OrvTextSetAlignment(handle, 0);
            OrvTextSetMarginY(handle, 0.05);
            OrvTextSetString(handle, "The first line of the text\nand the second one");
        }
        OrvOverlayEndUpdate(handle);
    }

    OrvPlayer *const handle;

private:
    static int take(void *context, OrvFrame *frame)
    {
        const auto self = static_cast<Player *>(context);
        const int64_t clock = OrvPlayerGetCurrentTime(self->handle);
        const std::lock_guard lock(self->mutex);
        self->shown.append({Clock::now(), OrvFrameGetTime(frame), clock});
        self->changed.notify_all();
        return 1;
    }

    mutable std::mutex mutex;
    std::condition_variable changed;
    QVector<Shown> shown;
};

class Media
{
public:
    QByteArray make(const QString &name, const QString &arguments) const
    {
        std::fprintf(stderr, "making %s\n", qPrintable(name));
        run(arguments.split(' ', Qt::SkipEmptyParts) << folder.filePath(name));
        return folder.filePath(name).toUtf8();
    }

    double run(const QStringList &arguments) const
    {
        QProcess ffmpeg;
        ffmpeg.setWorkingDirectory(folder.path());
        return measure([&] {
            ffmpeg.start("ffmpeg", QStringList{"-v", "error", "-nostdin", "-y"} + arguments);
            ffmpeg.waitForFinished(-1);
        });
    }

    QTemporaryDir folder;
};

void decoding(const Media &media, const QByteArray &path, double length, int threads)
{
    OrvSetThreadCount(threads);
    const double ours = measure([&] {
        Player player(path);
        player.addTexts(1, INT64_MAX / 2);
        OrvPlayerSetSpeed(player, 0);
        player.playToEnd();
    });
    OrvSetThreadCount(0);
    const double theirs =
        media.run({"-threads", QString::number(threads), "-i", path, "-an", "-f", "null", "-"});
    std::printf("decode and show 1080p with a text, %s: %.1f times real time, ffmpeg %.1f, "
                "ratio %.2f\n",
                threads == 1 ? "one thread" : "all threads", length * 1000 / ours,
                length * 1000 / theirs, theirs / ours);
}

void playing(const QByteArray &path)
{
    Player player(path);
    player.addTexts(3, INT64_MAX / 2);
    player.clear();
    player.playToEnd();
    const QVector<Shown> shown = player.pictures();
    int64_t latest = 0;
    int missing = 0;
    for (int i = 1; i < shown.size(); ++i) {
        latest = qMax(latest, shown[i].clock - shown[i].time);
        missing += int((shown[i].time - shown[i - 1].time) / 20000) - 1;
    }
    std::printf("play %d s of 1080p50 with 3 texts: latest picture %.1f ms behind the sound, "
                "%d of %d left out\n",
                int(OrvPlayerGetDuration(player) / 1000000), latest / 1000.0, missing,
                int(shown.size()));
}

void seeking(const Media &media, const QByteArray &path, int group)
{
    Player player(path);
    std::mt19937 random(5);
    double longestCall = 0;
    double longest = 0;
    double sum = 0;
    double theirs = 0;
    constexpr int Count = 20;
    for (int i = 0; i < Count; ++i) {
        const int64_t time = int64_t(random() % 19000000);
        player.clear();
        const auto start = Clock::now();
        OrvPlayerSeek(player, time);
        longestCall = qMax(longestCall, milliseconds(Clock::now() - start));
        player.waitFor(1);
        const double passed = milliseconds(Clock::now() - start);
        longest = qMax(longest, passed);
        sum += passed;
        theirs += media.run(
            {"-ss", QString::number(time / 1e6), "-i", path, "-frames:v", "1", "-f", "null", "-"});
    }
    std::printf("exact picture after a seek, groups of %d: mean %.0f ms, longest %.0f ms, ffmpeg "
                "%.0f ms; the call itself %.3f ms at most\n",
                group, sum / Count, longest, theirs / Count, longestCall);
}

void dragging(const QByteArray &path, int group)
{
    Player player(path);
    player.clear();
    const auto start = Clock::now();
    OrvPlayerBeginAsyncSeek(player, 2000000);
    int64_t target = 0;
    for (int i = 0; i < 100; ++i) {
        target = i < 50 ? i * 300000 : (100 - i) * 300000 + 7000;
        OrvPlayerSeek(player, target);
        std::this_thread::sleep_until(start + std::chrono::milliseconds(20 * (i + 1)));
    }
    OrvPlayerEndAsyncSeek(player);
    const auto end = Clock::now();
    const double exact = player.waitForTime(target, 40000);
    double gap = 0;
    auto last = start;
    int count = 0;
    for (const Shown &shown : player.pictures()) {
        if (shown.when > end)
            break;
        gap = qMax(gap, milliseconds(shown.when - last));
        last = shown.when;
        ++count;
    }
    std::printf("drag of 100 seeks in 2 s, groups of %d: %d pictures, longest gap %.0f ms, exact "
                "%.0f ms after the end\n",
                group, count, gap, exact);
}

void pausing(const QByteArray &path)
{
    Player player(path);
    player.addTexts(1, INT64_MAX / 2);
    OrvPlayerRefreshFrame(player);
    player.waitFor(2);
    double longest = 0;
    for (int i = 0; i < 20; ++i) {
        OrvTextSetString(player, QByteArray("Edited ") + QByteArray::number(i));
        player.clear();
        longest = qMax(longest, measure([&] {
                           OrvPlayerRefreshFrame(player);
                           player.waitFor(1);
                       }));
    }
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    const std::clock_t before = std::clock();
    const double passed = measure([&] {
        for (int i = 0; i < 60; ++i) {
            OrvPlayerRefreshFrame(player);
            std::this_thread::sleep_for(std::chrono::milliseconds(50));
        }
    });
    std::printf(
        "edited text while paused: shown after %.1f ms at most; refreshed every 50 ms: %.1f "
        "%% of a processor\n",
        longest, (std::clock() - before) * 100.0 / CLOCKS_PER_SEC / (passed / 1000));
}

int64_t memoryInUse()
{
    QFile file("/proc/self/statm");
    return file.open(QIODevice::ReadOnly) ? file.readAll().split(' ').value(1).toLongLong() * 4096
                                          : 0;
}

void memory(const QByteArray &path)
{
    const int64_t before = memoryInUse();
    Player player(path);
    const int64_t open = memoryInUse() - before;
    OrvPlayerPlay(player);
    int64_t most = 0;
    for (int i = 0; i < 30; ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(50));
        most = qMax(most, memoryInUse() - before);
    }
    const double closing = measure([&] { OrvPlayerCloseInput(player); });
    std::printf("4K: %d MB when opened, %d MB while it plays; closed within %.1f ms\n",
                int(open >> 20), int(most >> 20), closing);
}

}  // namespace

int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    const Media media;
    const QString noisy = "-f lavfi -i testsrc2=s=%1:r=%2:d=%3,noise=alls=12:allf=t -f lavfi -i "
                          "sine=d=%3 -pix_fmt yuv420p -preset veryfast -b:v %4M -g %5 "
                          "-keyint_min %5 -sc_threshold 0 -c:a aac";
    const QByteArray plain =
        media.make("plain.mp4", noisy.arg("1920x1080").arg(25).arg(20).arg(16).arg(50));
    const QByteArray large =
        media.make("uhd.mp4", noisy.arg("3840x2160").arg(25).arg(4).arg(40).arg(50));
    memory(large);
    decoding(media, plain, 20, 0);
    decoding(media, plain, 20, 1);
    seeking(media, plain, 50);
    dragging(plain, 50);
    const QByteArray wide =
        media.make("wide.mp4", noisy.arg("1920x1080").arg(25).arg(20).arg(16).arg(250));
    seeking(media, wide, 250);
    dragging(wide, 250);
    pausing(plain);
    media.make("short.mp4", noisy.arg("1920x1080").arg(50).arg(10).arg(16).arg(50));
    playing(media.make("fast.mp4", "-stream_loop 5 -i short.mp4 -c copy"));
    return 0;
}
