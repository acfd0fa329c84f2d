// Figures of the player beside those of ffmpeg for the same work on the same machine, one after the
// other. Run it on a quiet machine: tests/common/run-test build/dev/bin/PlayerBenchmark [WHAT...]
// with any of: memory decoding seeking dragging calling pausing playing.

#include "orvane.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QFileInfo>
#include <QProcess>
#include <QSize>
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
        if (!QFile::exists(folder.filePath(name))) {
            std::fprintf(stderr, "making %s\n", qPrintable(name));
            run(arguments.split(' ', Qt::SkipEmptyParts) << folder.filePath(name));
        }
        return folder.filePath(name).toUtf8();
    }

    /// Noisy pictures in H.264 with a key frame every `group` pictures, and sound. Without an upper
    /// limit the encoder spends ten times the rate on the first second and saves it in the next.
    QByteArray noisy(QSize size, int rate, int seconds, int megabits, int group) const
    {
        return make(QString("%1p%2-%3.mp4").arg(size.height()).arg(rate).arg(group),
                    QString("-f lavfi -i testsrc2=s=%1x%2:r=%3:d=%4,noise=alls=12:allf=t -f lavfi "
                            "-i sine=d=%4 -pix_fmt yuv420p -preset veryfast -b:v %5M -maxrate %5M "
                            "-bufsize %5M -g %6 "
                            "-keyint_min %6 -sc_threshold 0 -c:a aac")
                        .arg(size.width())
                        .arg(size.height())
                        .arg(rate)
                        .arg(seconds)
                        .arg(megabits)
                        .arg(group));
    }

    /// 20 s of 1080p25.
    QByteArray film(int group) const { return noisy({1920, 1080}, 25, 20, 16, group); }

    QByteArray repeated(const QByteArray &path, int times) const
    {
        const QString name = QFileInfo(path).fileName();
        return make("long-" + name,
                    QString("-stream_loop %1 -i %2 -c copy").arg(times - 1).arg(name));
    }

    /// How long ffmpeg takes for the picture of this time.
    double find(const QByteArray &path, int64_t time) const
    {
        return run(
            {"-ss", QString::number(time / 1e6), "-i", path, "-frames:v", "1", "-f", "null", "-"});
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
        if (shown[i].time == shown[i - 1].time)
            continue;  // the last one is shown again while the sound ends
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
    constexpr int kCount = 20;
    std::vector<int64_t> times(kCount);
    for (int64_t &time : times) {
        time = int64_t(random() % 19000000);
        std::this_thread::sleep_for(std::chrono::milliseconds(500));
        player.clear();
        const auto start = Clock::now();
        OrvPlayerSeek(player, time);
        longestCall = qMax(longestCall, milliseconds(Clock::now() - start));
        player.waitFor(1);
        const double passed = milliseconds(Clock::now() - start);
        longest = qMax(longest, passed);
        sum += passed;
    }
    double theirs = 0;
    for (const int64_t time : times)
        theirs += media.find(path, time);
    std::printf("exact picture after a seek, groups of %d: mean %.0f ms, longest %.0f ms, ffmpeg "
                "%.0f ms; the call itself %.3f ms at most\n",
                group, sum / kCount, longest, theirs / kCount, longestCall);
}

/// A way of the play head in 100 steps, in seconds.
struct Way
{
    const char *name;
    double from;
    double turn;  // after half of the steps
    double to;

    int64_t at(int step) const
    {
        const double time =
            step < 50 ? from + (turn - from) * step / 50 : turn + (to - turn) * (step - 50) / 50;
        return int64_t(time * 1e6) + 7000;
    }
};

// clang-format off
constexpr Way kWays[] = {
    {"there and back", 0, 15, 0},
    {"slowly onwards", 16, 17.5, 19},
    {"slowly back", 19, 17.5, 16},
    {"onwards", 9, 24, 39},
    {"back", 39, 24, 9},
    {"fast onwards", 9, 49, 89},
    {"fast back", 89, 49, 9},
    {"through all", 0, 119, 238},
    {"back through all", 238, 119, 0},
    {"back from a key", 10, 8.5, 7},  // nothing before it has been decoded: the worst beginning
};
// clang-format on

void dragging(const Media &media, const QByteArray &path, int group, const Way &way)
{
    constexpr std::chrono::milliseconds kStep(20);
    Player player(path);
    OrvPlayerSeek(player, way.at(0));
    player.waitForTime(way.at(0), 40000);
    std::this_thread::sleep_for(std::chrono::milliseconds(200));
    player.clear();

    const auto start = Clock::now();
    OrvPlayerBeginAsyncSeek(player, 2000000);
    for (int step = 1; step <= 100; ++step) {
        OrvPlayerSeek(player, way.at(step));
        std::this_thread::sleep_until(start + kStep * step);
    }
    OrvPlayerEndAsyncSeek(player);
    const auto end = Clock::now();
    const double exact = player.waitForTime(way.at(100), 40000);

    double gap = 0;
    double distance = 0;
    int count = 0;
    Shown last{start, way.at(0) / 40000 * 40000, 0};
    for (const Shown &shown : player.pictures()) {
        if (shown.when > end || shown.time == last.time)
            continue;
        gap = qMax(gap, milliseconds(shown.when - last.when));
        distance += std::abs(shown.clock - shown.time) / 1e6;
        last = shown;
        ++count;
    }
    gap = qMax(gap, milliseconds(end - last.when));
    std::printf("drag of 100 seeks in 2 s, groups of %3d, %-16s: %3d new pictures, %.2f s off, "
                "longest gap %3.0f ms, exact %3.0f ms after the end, ffmpeg %.0f ms\n",
                group, way.name, count, distance / qMax(count, 1), gap, exact,
                media.find(path, way.at(100)));
}

/// Calls that wake a thread of the player, each after a while without work.
void calling(const QByteArray &path)
{
    Player player(path);
    player.addTexts(1, INT64_MAX / 2);
    std::mt19937 random(5);
    int edits = 0;
    const std::pair<const char *, std::function<void()>> calls[] = {
        {"seek",
         [&] {
             OrvPlayerSeek(player, int64_t(random() % 19000000));
         }},
        {"text",
         [&] {
             OrvTextSetString(player, QByteArray::number(++edits));
         }},
        {"refresh",
         [&] {
             OrvPlayerRefreshFrame(player);
         }},
        {"play",
         [&] {
             OrvPlayerPlay(player);
         }},
        {"pause",
         [&] {
             OrvPlayerPause(player);
         }},
    };
    double longest[std::size(calls)] = {};
    for (int round = 0; round < 40; ++round) {
        for (size_t i = 0; i < std::size(calls); ++i) {
            longest[i] = qMax(longest[i], measure(calls[i].second));
            std::this_thread::sleep_for(std::chrono::milliseconds(i == 0 ? 400 : 50));
        }
    }
    std::printf("longest of 40 calls:");
    for (size_t i = 0; i < std::size(calls); ++i)
        std::printf(" %s %.3f ms%s", calls[i].first, longest[i],
                    i + 1 < std::size(calls) ? "," : "\n");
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
    OrvPlayerStop(player);
    for (int i = 0; i < 90; ++i)
        OrvPlayerStepFrame(player, 1);
    const int64_t stepped = memoryInUse() - before;
    const double closing = measure([&] { OrvPlayerCloseInput(player); });
    std::printf("4K: %d MB when opened, %d MB while it plays, %d MB after 90 single steps; closed "
                "within %.1f ms\n",
                int(open >> 20), int(most >> 20), int(stepped >> 20), closing);
}

}  // namespace

int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    std::setvbuf(stdout, nullptr, _IOLBF, 0);
    const Media media;
    const QStringList names = application.arguments().mid(1);
    const auto wanted = [&names](const char *name) {
        return names.isEmpty() || names.contains(name);
    };
    if (wanted("memory"))
        memory(media.noisy({3840, 2160}, 25, 4, 40, 50));
    if (wanted("decoding")) {
        for (const int threads : {0, 1})
            decoding(media, media.film(50), 20, threads);
    }
    for (const int group : {50, 250}) {
        if (wanted("seeking"))
            seeking(media, media.film(group), group);
        if (wanted("dragging")) {
            for (const Way &way : kWays)
                dragging(media, media.repeated(media.film(group), 12), group, way);
        }
    }
    if (wanted("calling"))
        calling(media.film(50));
    if (wanted("pausing"))
        pausing(media.film(50));
    if (wanted("playing"))
        playing(media.repeated(media.noisy({1920, 1080}, 50, 10, 16, 50), 6));
    return 0;
}
