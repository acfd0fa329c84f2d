#include "AnalySubtitleInfo.h"
#include "QBaseSubtitleFileCtrl.h"
#include "SubTiTleInfoTransform.h"
#include "SubtitleFileReader.h"

#include <QCoreApplication>
#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

#include <algorithm>
#include <cstdio>
#include <functional>

#include <sys/resource.h>

namespace {

constexpr int kLines = 100000;
constexpr int kRounds = 5;

/// Two text lines, now and then in italics, some overlapping the next one.
QByteArray srtFile()
{
    QByteArray file;
    for (int i = 0; i < kLines; ++i) {
        const bool isItalic = i % 10 == 0;
        file += QByteArray::number(i + 1) + "\r\n" +
                SubTiTleInfoTransform::formatSrtTime(i * 2000LL).toUtf8() + " --> " +
                SubTiTleInfoTransform::formatSrtTime(i * 2000LL + 1500 + i % 7 * 200).toUtf8() +
                (isItalic ? "\r\n<i>" : "\r\n") + "This is the subtitle number " +
                QByteArray::number(i) + ",\r\nand it has a second line." +
                (isItalic ? "</i>\r\n\r\n" : "\r\n\r\n");
    }
    return file;
}

/// Processor time of this program and of those it ran, in seconds: other work on the machine does
/// not count.
double processorTime()
{
    double seconds = 0.0;
    for (int who : {RUSAGE_SELF, RUSAGE_CHILDREN}) {
        rusage usage = {};
        getrusage(who, &usage);
        seconds += usage.ru_utime.tv_sec + usage.ru_stime.tv_sec +
                   (usage.ru_utime.tv_usec + usage.ru_stime.tv_usec) / 1e6;
    }
    return seconds;
}

/// Prints the best of some rounds.
void measure(const char *name, const std::function<bool()> &work)
{
    double best = 1e9;
    for (int round = 0; round < kRounds; ++round) {
        const double begin = processorTime();
        if (!work()) {
            std::printf("%-28s failed\n", name);
            return;
        }
        best = std::min(best, processorTime() - begin);
    }
    std::printf("%-28s %8.1f ms %12.0f lines/s\n", name, best * 1e3, kLines / best);
}

}  // namespace

/// Processor time of reading, giving rows and writing, beside the same conversion by FFmpeg.
int main(int argc, char **argv)
{
    QCoreApplication application(argc, argv);
    QTemporaryDir folder;
    const QString source = folder.filePath("source.srt");
    QFile file(source);
    if (!file.open(QIODevice::WriteOnly) || file.write(srtFile()) < 0)
        return 1;
    file.close();
    std::printf("%d lines of SRT, best of %d\n", kLines, kRounds);

    SubtitleFileData data;
    measure("read SRT", [&] {
        return SubtitleFileReader::readFile(source, SUBTITLE_SRT, data) ==
               SubtitleFileReader::ReadOk;
    });
    std::vector<QBaseSubtitleInfo> lines;
    measure("copy and give rows", [&] {
        lines = data.lines;
        AnalySubtitleInfo::sortSrtItemList(lines);
        return lines.size() == std::size_t(kLines);
    });
    QBaseSubtitleFileCtrl writer;
    const auto save = [&](const char *name, SubtitleFileType type) {
        return writer.subtitleFileSave(lines, folder.filePath(name), type);
    };
    measure("write SRT", [&] { return save("own", SUBTITLE_SRT); });
    measure("write ASS", [&] { return save("own", SUBTITLE_ASS); });
    measure("read ASS", [&] {
        return SubtitleFileReader::readFile(folder.filePath("own.ass"), SUBTITLE_ASS, data) ==
               SubtitleFileReader::ReadOk;
    });
    const auto convert = [&](const char *name, bool isOwn) {
        measure(name, [&] {
            const QString target = folder.filePath(isOwn ? "whole" : "ffmpeg.ass");
            if (!isOwn)
                return QProcess::execute("ffmpeg", {"-v", "error", "-y", "-threads", "1", "-i",
                                                    source, target}) == 0;
            if (SubtitleFileReader::readFile(source, SUBTITLE_SRT, data) !=
                SubtitleFileReader::ReadOk)
                return false;
            AnalySubtitleInfo::sortSrtItemList(data.lines);
            return writer.subtitleFileSave(std::move(data.lines), target, SUBTITLE_ASS);
        });
    };
    convert("SRT to ASS, here", true);
    convert("SRT to ASS, FFmpeg", false);
    return 0;
}
