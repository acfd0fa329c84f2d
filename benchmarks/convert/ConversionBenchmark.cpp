// Conversion, stream copy and reverse clip beside the ffmpeg program. Every run is a process of its
// own, so that its time and memory can be told; the best of some runs counts.
//
//   ConversionBenchmark [--long]    --long: reverse clips of one and ten minutes, not 10 and 40 s

#include "orvane.h"

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <filesystem>
#include <fstream>
#include <iterator>
#include <spawn.h>
#include <sstream>
#include <string>
#include <sys/resource.h>
#include <sys/wait.h>
#include <thread>
#include <unistd.h>
#include <vector>

namespace {

constexpr int kRuns = 2;
const std::string kFfmpeg = "ffmpeg -v error -nostdin -y ";
const std::string kOurs = "/proc/self/exe --job ";

struct Cost
{
    double seconds = 1e9;
    double processorSeconds = 1e9;
    double megabytes = 1e9;
};

void addDrawings(OrvConvParams *params)
{
    OrvConvSetSubtitleFile(params, "lines.srt");
    OrvConvSetWatermarkCount(params, 1);
    OrvStream *logo = OrvStreamOpenFile("logo.png", 0);
    OrvConvSetImageWmStream(params, logo);
    OrvStreamRelease(logo);
    OrvConvSetImageWmOpacity(params, 160);
    OrvConvSetTextWmText(params, "A watermark");
    OrvConvSetTextWmModeValue(params, 18);
}

/// The process that is measured.
bool runJob(const std::string &kind, const char *input, int height)
{
    OrvConv *job = kind == "copy" ? OrvConvCreateCopy(-1) : OrvConvCreate(-1);
    OrvConvParams *params = OrvConvCreateParams();
    OrvConvSetVideoSize(params, height * 16 / 9, height);
    if (kind == "drawn")
        addDrawings(params);
    if (kind == "forward")
        OrvConvSetAudioCodec(params, OrvCodecFlac);
    const char *format = kind == "reverse" ? "framedump" : kind == "forward" ? "matroska" : "mp4";
    const bool runs = OrvConvOpenFileToFile(job, input, "out", format, params) && OrvConvStart(job);
    while (runs && !OrvConvIsFinished(job))
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    const bool succeeded = runs && !OrvConvHasFailed(job);
    OrvConvDestroyParams(params);
    OrvConvDestroy(job);
    return succeeded;
}

/// Arguments are separated by blanks.
Cost run(const std::string &command)
{
    std::istringstream line(command);
    std::vector<std::string> words(std::istream_iterator<std::string>(line), {});
    std::vector<char *> arguments;
    for (std::string &word : words)
        arguments.push_back(word.data());
    arguments.push_back(nullptr);

    std::filesystem::remove("out");
    const auto start = std::chrono::steady_clock::now();
    pid_t process = 0;
    int status = 0;
    rusage usage{};
    if (posix_spawnp(&process, arguments[0], nullptr, nullptr, arguments.data(), environ) != 0 ||
        wait4(process, &status, 0, &usage) < 0 || status != 0)
        throw std::runtime_error("failed: " + command);
    const auto seconds = [](const timeval &time) {
        return time.tv_sec + time.tv_usec / 1e6;
    };
    return {std::chrono::duration<double>(std::chrono::steady_clock::now() - start).count(),
            seconds(usage.ru_utime) + seconds(usage.ru_stime), usage.ru_maxrss * 1024 / 1e6};
}

/// In turns, so that all meet the same disturbances.
std::vector<Cost> best(const std::vector<std::string> &commands, int runs = kRuns)
{
    std::vector<Cost> costs(commands.size());
    for (size_t i = 0; i < runs * commands.size(); ++i) {
        Cost &least = costs[i % commands.size()];
        const Cost cost = run(commands[i % commands.size()]);
        least = {std::min(least.seconds, cost.seconds),
                 std::min(least.processorSeconds, cost.processorSeconds),
                 std::min(least.megabytes, cost.megabytes)};
    }
    return costs;
}

void print(const char *what, const Cost &ours, const char *against, const Cost &other,
           const char *aim)
{
    std::printf("%s (aim: %s)\n", what, aim);
    for (const auto &[name, cost] : {std::pair("ours", ours), std::pair(against, other)}) {
        std::printf("  %-18s %7.2f s %7.2f s of processors %6.0f MB\n", name, cost.seconds,
                    cost.processorSeconds, cost.megabytes);
    }
    std::printf("  %-18s %7.2f   %7.2f %22.2f (%+.0f MB)\n", "ratio", ours.seconds / other.seconds,
                ours.processorSeconds / other.processorSeconds, ours.megabytes / other.megabytes,
                ours.megabytes - other.megabytes);
    std::fflush(stdout);
}

void makeInputs()
{
    // One group of 250 pictures, with some grain, as films have it.
    run(kFfmpeg + "-f lavfi -i testsrc2=s=1920x1080:r=25:d=10,noise=alls=6:allf=t -f lavfi -i "
                  "anoisesrc=d=10:r=48000:c=pink -ac 2 -pix_fmt yuv420p -preset veryfast -g 250 "
                  "-sc_threshold 0 -b:v 10M film.mp4");
    run(kFfmpeg + "-f lavfi -i testsrc=s=320x160 -frames:v 1 logo.png");
    std::ofstream lines("lines.srt");
    for (int i = 0; i < 10; ++i) {
        lines << i + 1 << "\n00:00:0" << i << ",000 --> 00:00:0" << i << ",900\nThis is line " << i
              << " of the film,\nand it goes on <i>below</i>.\n\n";
    }
}

void repeatFilm(uintmax_t times, const std::string &name)
{
    run(kFfmpeg + "-stream_loop " + std::to_string(times - 1) + " -i film.mp4 -c copy " + name);
}

void measure(bool isLong)
{
    makeInputs();
    std::vector<Cost> costs = best({kOurs + "plain film.mp4 720", kOurs + "drawn film.mp4 720",
                                    kFfmpeg + "-i film.mp4 -s 1280x720 -crf 24 -f mp4 out"});
    print("1080p to 720p, H.264 and AAC", costs[0], "ffmpeg", costs[2],
          "1.15 of the time, 1.5 of the memory");
    print("The same with a subtitle and two watermarks", costs[1], "plain", costs[0],
          "1.2 of the time");

    repeatFilm(1000000000 / std::filesystem::file_size("film.mp4") + 1, "large.mp4");
    costs = best({kOurs + "copy large.mp4 0", kFfmpeg + "-i large.mp4 -c copy -f mp4 out"}, 3);
    std::filesystem::remove("large.mp4");
    print("Stream copy of 1 GB", costs[0], "ffmpeg", costs[1], "1.25 of the time");

    costs = best({kOurs + "reverse film.mp4 1080", kOurs + "forward film.mp4 1080"}, 1);
    print("Reverse clip, 1080p in groups of 250", costs[0], "forward", costs[1],
          "2.5 of the time, 256 MB more");

    repeatFilm(isLong ? 60 : 4, "long.mp4");
    if (isLong) {
        repeatFilm(6, "minute.mp4");
        costs[0] = run(kOurs + "reverse minute.mp4 1080");
    }
    print(isLong ? "Reverse clip of ten minutes" : "Reverse clip of 40 s",
          run(kOurs + "reverse long.mp4 1080"), isLong ? "one minute" : "10 s", costs[0],
          "1.1 of the memory");
}

}  // namespace

int main(int count, char **arguments)
{
    const std::string option = count > 1 ? arguments[1] : "";
    if (option == "--job" && count == 5)
        return runJob(arguments[2], arguments[3], std::stoi(arguments[4])) ? 0 : 1;

    std::string folder = std::filesystem::temp_directory_path() / "conversion-XXXXXX";
    if (!mkdtemp(folder.data()))
        return 1;
    int result = 0;
    try {
        std::filesystem::current_path(folder);
        measure(option == "--long");
    } catch (const std::exception &error) {
        std::fprintf(stderr, "%s\n", error.what());
        result = 1;
    }
    std::filesystem::remove_all(folder);
    return result;
}
