// Adds the lines of a long film as the editor does, each with its measuring, beside libass laying
// out the same texts; then types in a line of a 1080p picture, alone and among 500 others, and
// shows such pictures as fast as they come, with a line and without.
#include "PictureCounter.h"

#include <QProcess>
#include <QTemporaryDir>

#include <algorithm>
#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <cstring>

extern "C" {
#include <ass/ass.h>
}

namespace {

constexpr int kLines = 2000;
constexpr int kPictures = 1000;
constexpr int64_t kSecond = 1000000;

QByteArray textOf(int line)
{
    return "This is the subtitle number " + QByteArray::number(line * 7919) +
           ",\nand it has a second line " + QByteArray::number(line);
}

template <class Work>
double milliseconds(Work work)
{
    const auto begin = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - begin)
        .count();
}

void applyText(OrvPlayer *player, const QByteArray &text)
{
    OrvOverlayBeginUpdate(player);
    OrvTextSetAlignment(player, 0);
    OrvTextSetMarginX(player, 0.02);
    OrvTextSetMarginY(player, 0.05);
    OrvTextApplyPlacement(player);
    OrvTextSetFontFamily(player, "DejaVu Sans");
    OrvTextSetBaseSize(player, 72);
    OrvTextSetOutlineWidth(player, 2.0);
    OrvTextSetString(player, text);
    OrvTextSetScale(player, 36000, 36000, 57600);
    OrvOverlayEndUpdate(player);
}

void addLine(OrvPlayer *player, int line)
{
    OrvOverlayBeginUpdate(player);
    OrvOverlaySetCount(player, line + 1);
    OrvOverlay *object = OrvOverlayGetAt(player, line);
    OrvOverlayMoveToFront(player, object, nullptr);
    OrvOverlaySelect(player, object);
    OrvOverlaySetTimeRange(player, line * 2 * kSecond, 2 * kSecond);
    const QByteArray text = textOf(line);
    applyText(player, text);
    double x[4];
    double y[4];
    OrvTextGetCorners(player, x, y);
    applyText(player, text);
    OrvOverlayEndUpdate(player);
}

/// The same texts in the same size, drawn one after the other by libass alone.
double libassAlone()
{
    ASS_Library *library = ass_library_init();
    ass_set_message_cb(
        library, [](int, const char *, va_list, void *) {}, nullptr);
    ASS_Renderer *renderer = ass_renderer_init(library);
    ass_set_frame_size(renderer, 1280, 720);
    ass_set_fonts(renderer, nullptr, "sans-serif", ASS_FONTPROVIDER_FONTCONFIG, nullptr, 1);
    QByteArray script = "[Script Info]\nPlayResX: 1280\nPlayResY: 720\n[V4+ Styles]\nFormat: Name, "
                        "Fontname, Fontsize, Outline, Alignment, MarginV\nStyle: Default,DejaVu "
                        "Sans,56.25,2.5,2,36\n[Events]\nFormat: Start, End, Style, Text\n";
    for (int line = 0; line < kLines; ++line) {
        const auto time = [](int second) {
            char text[20];
            snprintf(text, sizeof text, "%d:%02d:%02d.00", second / 3600, second / 60 % 60,
                     second % 60);
            return QByteArray(text);
        };
        script += "Dialogue: " + time(line * 2) + ',' + time(line * 2 + 2) + ",Default," +
                  textOf(line).replace('\n', "\\N") + '\n';
    }
    ASS_Track *track = ass_read_memory(library, script.data(), size_t(script.size()), nullptr);
    ass_render_frame(renderer, track, 0, nullptr);
    const double time = milliseconds([&] {
        for (int line = 0; line < kLines; ++line)
            ass_render_frame(renderer, track, line * 2000LL + 1000, nullptr);
    });
    ass_free_track(track);
    ass_renderer_done(renderer);
    ass_library_done(library);
    return time;
}

/// One step of typing in the backmost of the lines that show together, until its picture is there.
double typeAmong(const QByteArray &video, int lines)
{
    constexpr int kSteps = 40;
    PictureCounter counter;
    OrvPlayer *player = OrvPlayerCreate(1);
    OrvPlayerSetFrameCallback(player, countPicture, &counter);
    if (!OrvPlayerOpenFile(player, video, 0, 0, 0, 0))
        std::exit(1);
    for (int line = 0; line < lines; ++line) {
        addLine(player, line);
        OrvOverlaySetTimeRange(player, 0, 1000 * kSecond);
    }
    OrvOverlay *backmost = OrvOverlayGetAt(player, lines - 1);
    OrvOverlaySelect(player, backmost);
    const auto type = [&](int step) {
        OrvTextSetString(player, textOf(-step));
        double shift = 0.0;
        OrvOverlayGetShift(player, backmost, &shift);
        std::unique_lock lock(counter.mutex);
        const int before = counter.count;
        lock.unlock();
        OrvPlayerRefreshFrame(player);
        lock.lock();
        counter.changed.wait_for(lock, std::chrono::seconds(60),
                                 [&] { return counter.count > before; });
    };
    type(0);  // draws all lines
    const double time = milliseconds([&] {
        for (int step = 1; step <= kSteps; ++step)
            type(step);
    });
    OrvPlayerDestroy(player);
    return time / kSteps;
}

double playAll(const QByteArray &video, bool hasText)
{
    PictureCounter counter;
    OrvPlayer *player = OrvPlayerCreate(1);
    if (!OrvPlayerOpenFile(player, video, 0, 0, 0, 0))
        std::exit(1);
    if (hasText) {
        addLine(player, 0);
        OrvOverlaySetTimeRange(player, 0, 1000 * kSecond);
    }
    OrvPlayerSetFrameCallback(player, countPicture, &counter);
    OrvPlayerSetSpeed(player, 0);
    const double time = milliseconds([&] {
        OrvPlayerPlay(player);
        std::unique_lock lock(counter.mutex);
        counter.changed.wait_for(lock, std::chrono::seconds(60),
                                 [&] { return counter.count >= kPictures; });
    });
    OrvPlayerDestroy(player);
    return time / kPictures;
}

}  // namespace

int main()
{
    OrvPlayer *player = OrvPlayerCreate(1);
    addLine(player, 0);  // opens the font
    const double adding = milliseconds([player] {
        for (int line = 1; line <= kLines; ++line)
            addLine(player, line);
    });
    double shift = 0.0;
    const double editing = milliseconds([&] {
        for (int i = 0; i < 100; ++i) {
            OrvTextSetPosition(player, 0.1, 0.1 + i * 0.001);
            OrvOverlayGetShift(player, OrvOverlayGetAt(player, i), &shift);
        }
    });
    OrvPlayerDestroy(player);
    std::printf("%d lines added and measured: %.0f ms; libass alone draws them in %.0f ms\n",
                kLines, adding, libassAlone());
    std::printf("one step of a drag among them: %.3f ms\n", editing / 100);

    QTemporaryDir folder;
    const QString video = folder.filePath("gray.mkv");
    QProcess::execute("ffmpeg",
                      {"-v", "error", "-f", "lavfi", "-i", "color=gray:s=1920x1080:r=25:d=42",
                       "-c:v", "libx264", "-preset", "ultrafast", "-pix_fmt", "yuv420p", video});
    std::printf("a step of typing with its picture: %.1f ms, with 500 lines in it: %.1f ms\n",
                typeAmong(video.toUtf8(), 1), typeAmong(video.toUtf8(), 500));
    double plain = 1e9;
    double text = 1e9;
    for (int round = 0; round < 5; ++round) {
        plain = std::min(plain, playAll(video.toUtf8(), false));
        text = std::min(text, playAll(video.toUtf8(), true));
    }
    std::printf("a 1080p picture: %.2f ms, with a line of text: %.2f ms\n", plain, text);
    return 0;
}
