// A new tag at the start of a large MP3 file, beside dd copying that file in blocks of 8 kB.
// TagBenchmark [FOLDER]: the folder needs 2 GB of room; else the temporary one is used.

#include "IAudioTagEditor.h"

#include <QDir>
#include <QElapsedTimer>
#include <QTemporaryDir>

#include <algorithm>
#include <cstdio>
#include <functional>

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

namespace {

constexpr int kRounds = 2;
constexpr int kLargeMegabytes = 1024;

struct Cost
{
    double seconds = 1e9;
    double processorSeconds = 1e9;
    long peakKilobytes = 0;
};

[[noreturn]] void fail(const char *what)
{
    std::fprintf(stderr, "%s failed\n", what);
    std::exit(1);
}

void writeSound(const QString &path, int megabytes)
{
    const QByteArray frame = QByteArray("\xFF\xFB\x90\x40").leftJustified(417, 'U');
    const QByteArray megabyte = frame.repeated((1 << 20) / frame.size() + 1);
    QFile file(path);
    file.open(QIODevice::WriteOnly);
    for (int i = 0; i < megabytes; ++i) {
        if (file.write(megabyte) != megabyte.size())
            fail("writing the sound");
    }
}

/// Each run begins without the unwritten pages of the one before it.
void settle(const QString &path, bool isCached)
{
    QFile file(path);
    file.open(QIODevice::ReadOnly);
    fdatasync(file.handle());
    if (!isCached)
        posix_fadvise(file.handle(), 0, 0, POSIX_FADV_DONTNEED);
}

/// In a process of its own, whose peak of memory is that of this work alone. Keeps the best times.
void measure(Cost &cost, const std::function<bool()> &work)
{
    QElapsedTimer timer;
    timer.start();
    const pid_t child = fork();
    if (child == 0)
        _exit(work() ? 0 : 1);
    int status = 0;
    rusage usage = {};
    if (wait4(child, &status, 0, &usage) != child || status != 0)
        fail("a run");
    const auto seconds = [](timeval time) {
        return time.tv_sec + time.tv_usec / 1e6;
    };
    cost.seconds = std::min(cost.seconds, timer.nsecsElapsed() / 1e9);
    cost.processorSeconds =
        std::min(cost.processorSeconds, seconds(usage.ru_utime) + seconds(usage.ru_stime));
    cost.peakKilobytes = std::max(cost.peakKilobytes, usage.ru_maxrss);
}

/// The cover is larger with each call, so that all the sound has to move.
void measureTagging(Cost &cost, const QString &path)
{
    static int s_coverSize = 100000;
    const QByteArray cover = QByteArray("\xFF\xD8").leftJustified(s_coverSize += 1001, 'c');
    measure(cost, [&] {
        IAudioTagEditor *editor = CreateAudioTagEditor();
        const bool isSaved = editor->Open(path.toStdWString().c_str()) == 0 &&
                             editor->ClearAllFields() == 0 &&
                             editor->AddField({kTagSourceAny, kTagPicture, kTagBinary, cover.size(),
                                               cover.data()}) == 0 &&
                             editor->Save() == 0;
        ReleaseAudioTagEditor(editor);
        return isSaved;
    });
}

void measureCopy(Cost &cost, const QString &path)
{
    const QByteArray from = "if=" + QFile::encodeName(path);
    const QByteArray to = "of=" + QFile::encodeName(path + ".copy");
    measure(cost, [&] {
        return execlp("dd", "dd", from.data(), to.data(), "bs=8k", "status=none", nullptr) == 0;
    });
    QFile::remove(path + ".copy");
}

}  // namespace

int main(int argc, char **argv)
{
    const QTemporaryDir folder(QDir(argc > 1 ? argv[1] : QDir::tempPath()).filePath("tags-XXXXXX"));
    const QString small = folder.filePath("small.mp3");
    const QString large = folder.filePath("large.mp3");
    writeSound(small, 1);
    writeSound(large, kLargeMegabytes);

    for (const bool isCached : {true, false}) {
        Cost smallTag, largeTag, copy;
        for (int round = 0; round < kRounds; ++round) {
            measureTagging(smallTag, small);
            settle(large, isCached);
            measureCopy(copy, large);
            settle(large, isCached);
            measureTagging(largeTag, large);
        }
        std::printf("new tag at the start of 1 GB, %s\n",
                    isCached ? "just written" : "from the disk");
        std::printf("  time       %6.2f s   dd bs=8k %6.2f s    ratio %.2f (at most 1.5)\n",
                    largeTag.seconds, copy.seconds, largeTag.seconds / copy.seconds);
        std::printf("  processor  %6.2f s   dd bs=8k %6.2f s    ratio %.2f\n",
                    largeTag.processorSeconds, copy.processorSeconds,
                    largeTag.processorSeconds / copy.processorSeconds);
        std::printf("  memory     %6ld kB  in 1 MB  %6ld kB   ratio %.2f (at most 1.1)\n",
                    largeTag.peakKilobytes, smallTag.peakKilobytes,
                    double(largeTag.peakKilobytes) / smallTag.peakKilobytes);
    }
}
