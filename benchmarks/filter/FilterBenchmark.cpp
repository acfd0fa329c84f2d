// Filters a 1080p frame as one band at half strength, beside the nearest filter of FFmpeg on one
// thread, or beside a copy of the frame. An argument picks the filters whose names contain it.
#include "FrameHead.h"
#include "ImageFilter.h"

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <functional>
#include <memory>
#include <random>
#include <string>

extern "C" {
#include <libavfilter/avfilter.h>
#include <libavfilter/buffersink.h>
#include <libavfilter/buffersrc.h>
#include <libavutil/frame.h>
}

namespace {

constexpr int kWidth = 1920;
constexpr int kHeight = 1080;
constexpr int kLevel = 5000;
constexpr int kRuns = 9;

/// A filter graph on frames of `format`; without a graph, a copy of such a frame.
struct Reference
{
    const char *graph;
    AVPixelFormat format;
};

constexpr Reference kRotate{"rotate=a=0.5:bilinear=0", AV_PIX_FMT_YUV420P};
constexpr Reference kBoxBlur{"boxblur=4:1", AV_PIX_FMT_YUV420P};
constexpr Reference kVignette{"vignette=dither=0:eval=frame", AV_PIX_FMT_YUV420P};
constexpr Reference kConvolution{
    "convolution=-2 -1 0 -1 1 1 0 1 2:-2 -1 0 -1 1 1 0 1 2:-2 -1 0 -1 1 1 0 1 2",
    AV_PIX_FMT_YUV420P};
constexpr Reference kMixer{"colorchannelmixer=.3:.4:.3:0:.3:.4:.3:0:.3:.4:.3", AV_PIX_FMT_BGRA};
constexpr Reference kCopy{nullptr, AV_PIX_FMT_BGRA};

struct Row
{
    const char *filter;
    PixelFormat format;
    Reference reference;
    double aim;  // a multiple of the reference's time
};

constexpr Row kRows[] = {
    {"Swirl", PixelBgra, kRotate, 2},
    {"Pinch", PixelYuv420, kRotate, 1.3},
    {"Pinch", PixelBgra, kRotate, 1.3},
    {"Bulge", PixelYuv420, kRotate, 1.3},
    {"Bulge", PixelBgra, kRotate, 1.3},
    {"Ripple", PixelBgra, kRotate, 0.8},
    {"Ground Glass", PixelBgra, kRotate, 0.8},
    {"Zoom Blur", PixelYuv420, kBoxBlur, 1.3},
    {"Zoom Blur", PixelBgra, kBoxBlur, 1.3},
    {"Motion Blur", PixelYuv420, kBoxBlur, 0.25},
    {"Motion Blur", PixelBgra, kBoxBlur, 0.65},
    {"Vignette", PixelYuv420, kVignette, 0.2},
    {"Vignette", PixelBgra, kVignette, 0.2},
    {"Emboss", PixelYuv420, kConvolution, 0.8},
    {"Sketch", PixelYuv420, kConvolution, 0.15},
    {"Focus Color", PixelBgra, kMixer, 1.1},
    {"Comicbook", PixelBgra, kMixer, 0.4},
    {"Mirror Move X", PixelBgra, kCopy, 2},
    {"Mirror Move Y", PixelBgra, kCopy, 2},
    {"Tile Scale", PixelBgra, kCopy, 3},
};

void check(bool done, const char *what)
{
    if (!done) {
        std::fprintf(stderr, "failed: %s\n", what);
        std::exit(1);
    }
}

using Frame = std::shared_ptr<AVFrame>;

Frame emptyFrame()
{
    return {av_frame_alloc(), [](AVFrame *frame) {
                av_frame_free(&frame);
            }};
}

Frame noise(AVPixelFormat format)
{
    const Frame frame = emptyFrame();
    frame->width = kWidth;
    frame->height = kHeight;
    frame->format = format;
    check(av_frame_get_buffer(frame.get(), 0) == 0, "a frame");
    std::generate_n(frame->buf[0]->data, frame->buf[0]->size, std::minstd_rand());
    return frame;
}

std::function<void()> graphRun(const Reference &reference)
{
    const std::shared_ptr<AVFilterGraph> graph(
        avfilter_graph_alloc(), [](AVFilterGraph *made) { avfilter_graph_free(&made); });
    graph->nb_threads = 1;
    const std::string text = "buffer@in=width=" + std::to_string(kWidth) +
                             ":height=" + std::to_string(kHeight) +
                             ":time_base=1/25:pix_fmt=" + std::to_string(reference.format) + "," +
                             reference.graph + ",buffersink@out";
    check(avfilter_graph_parse_ptr(graph.get(), text.c_str(), nullptr, nullptr, nullptr) >= 0 &&
              avfilter_graph_config(graph.get(), nullptr) >= 0,
          reference.graph);
    return [graph, in = noise(reference.format)] {
        AVFilterContext *source = avfilter_graph_get_filter(graph.get(), "buffer@in");
        AVFilterContext *sink = avfilter_graph_get_filter(graph.get(), "buffersink@out");
        check(av_buffersrc_write_frame(source, in.get()) >= 0 &&
                  av_buffersink_get_frame(sink, emptyFrame().get()) >= 0,
              "the reference");
    };
}

std::function<void()> referenceRun(const Reference &reference)
{
    if (reference.graph)
        return graphRun(reference);
    return [from = noise(reference.format), to = noise(reference.format)] {
        std::memcpy(to->data[0], from->data[0], size_t(from->linesize[0]) * kHeight);
    };
}

std::function<void()> filterRun(const Row &row)
{
    const AVPixelFormat format = row.format == PixelBgra ? AV_PIX_FMT_BGRA : AV_PIX_FMT_YUV420P;
    const Frame src = noise(format);
    const Frame dst = noise(format);
    src->format = dst->format = row.format;
    FilterParams *made = nullptr;
    unsigned int size = 0;
    GetParamBuffer(row.filter, kLevel, &made, &size);
    return [=, block = std::shared_ptr<FilterParams>(made, ReleaseParamBuffer)] {
        check(filter_video_frame(dst.get(), src.get(), row.filter, block.get(), nullptr, 0,
                                 kHeight) == 0,
              row.filter);
    };
}

/// The best time of the processor, which other programs disturb less than that of the clock.
double bestMilliseconds(const std::function<void()> &work)
{
    double best = 1e9;
    for (int run = 0; run < kRuns; ++run) {
        const std::clock_t begin = std::clock();
        work();
        best = std::min(best, 1000.0 * double(std::clock() - begin) / CLOCKS_PER_SEC);
    }
    return best;
}

}  // namespace

int main(int argc, char **argv)
{
    std::printf("%-14s %6s %7s   %-17s %7s %6s %5s\n", "filter", "format", "ms", "reference", "ms",
                "ratio", "aim");
    for (const Row &row : kRows) {
        if (argc > 1 && !std::strstr(row.filter, argv[1]))
            continue;
        const double ours = bestMilliseconds(filterRun(row));
        const double theirs = bestMilliseconds(referenceRun(row.reference));
        const std::string graph = row.reference.graph ? row.reference.graph : "memcpy";
        std::printf("%-14s %6s %7.2f   %-17s %7.2f %6.2f %5.2f%s\n", row.filter,
                    row.format == PixelBgra ? "BGRA" : "4:2:0", ours,
                    graph.substr(0, graph.find('=')).c_str(), theirs, ours / theirs, row.aim,
                    ours / theirs > row.aim ? "  missed" : "");
    }
}
