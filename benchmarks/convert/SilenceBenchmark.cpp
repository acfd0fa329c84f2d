// The scan of AAC sound for silence, beside ffmpeg's silencedetect on the same file.
// SilenceBenchmark [MINUTES]: an hour unless given.

#include "QMediaSilenceDetectionThread.h"

#include <QCoreApplication>
#include <QElapsedTimer>
#include <QProcess>
#include <QTemporaryDir>

#include <cstdio>
#include <functional>

#include <sys/resource.h>

namespace {

constexpr int kRounds = 3;
constexpr int kSectionsAMinute = 6;

struct Cost
{
    double seconds = 1e9;
    double processorSeconds = 1e9;
};

bool ffmpeg(const QString &arguments, const QString &folder)
{
    QProcess process;
    process.setWorkingDirectory(folder);
    process.start("ffmpeg", ("-nostdin -v error " + arguments).split(' '));
    return process.waitForFinished(-1) && process.exitCode() == 0;
}

/// Of this program and of those that it has waited for.
double processorSeconds()
{
    double seconds = 0;
    for (const auto who : {RUSAGE_SELF, RUSAGE_CHILDREN}) {
        rusage usage = {};
        getrusage(who, &usage);
        for (const timeval time : {usage.ru_utime, usage.ru_stime})
            seconds += time.tv_sec + time.tv_usec / 1e6;
    }
    return seconds;
}

/// Keeps the best times.
bool keepBest(Cost &cost, const std::function<bool()> &work)
{
    const double before = processorSeconds();
    QElapsedTimer timer;
    timer.start();
    const bool succeeded = work();
    cost.seconds = std::min(cost.seconds, timer.nsecsElapsed() / 1e9);
    cost.processorSeconds = std::min(cost.processorSeconds, processorSeconds() - before);
    return succeeded;
}

int sectionCount(const QString &path)
{
    QMediaSilenceDetectionThread scan;
    scan.startDetect(path, 500000, 1000000);
    scan.wait();
    QList<qint64> times;
    scan.getValidSection(times);
    return times.size() / 2;
}

}  // namespace

int main(int argc, char **argv)
{
    const QCoreApplication application(argc, argv);
    const int minutes = argc > 1 ? std::max(atoi(argv[1]), 1) : 60;
    const QTemporaryDir folder;
    // Eight seconds of noise and two of silence, again and again.
    bool isGood = ffmpeg("-f lavfi -i anoisesrc=d=8:c=pink -af apad=pad_dur=2 -ac 2 part.m4a",
                         folder.path()) &&
                  ffmpeg(QString("-stream_loop %1 -i part.m4a -c copy long.m4a")
                             .arg(minutes * kSectionsAMinute - 1),
                         folder.path());
    Cost ours;
    Cost theirs;
    for (int round = 0; isGood && round < kRounds; ++round) {
        const auto scan = [&] {
            return sectionCount(folder.filePath("long.m4a")) == minutes * kSectionsAMinute;
        };
        const auto detect = [&] {
            return ffmpeg("-i long.m4a -af silencedetect=0.001:d=0.5 -f null -", folder.path());
        };
        isGood = keepBest(ours, scan) && keepBest(theirs, detect);
    }
    if (!isGood) {
        std::fprintf(stderr, "a run failed\n");
        return 1;
    }
    std::printf("%d minutes of AAC, best of %d      time   processor\n", minutes, kRounds);
    std::printf("silence scan                  %7.2f s %7.2f s\n", ours.seconds,
                ours.processorSeconds);
    std::printf("ffmpeg with silencedetect     %7.2f s %7.2f s\n", theirs.seconds,
                theirs.processorSeconds);
    std::printf("ratio (aim: at most 1)        %7.2f   %7.2f\n", ours.seconds / theirs.seconds,
                ours.processorSeconds / theirs.processorSeconds);
}
