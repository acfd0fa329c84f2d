// Shows 4K pictures as fast as they come: as they are, from another matrix, and turned. What the
// last two take more stands beside copying such a picture.
#include "PictureCounter.h"

#include <QFile>
#include <QProcess>
#include <QTemporaryDir>

#include <algorithm>
#include <cstdio>
#include <cstdlib>
#include <cstring>
#include <ctime>
#include <vector>

namespace {

constexpr int kPictures = 50;
constexpr int kRounds = 9;
constexpr size_t kPictureSize = 3840 * 2160 * 3 / 2;

void check(bool done, const char *what)
{
    if (!done) {
        std::fprintf(stderr, "failed: %s\n", what);
        std::exit(1);
    }
}

/// For each picture, the best time of the processor, which other programs disturb less than that of
/// the clock.
template <class Work>
double bestMilliseconds(Work work)
{
    double best = 1e9;
    for (int round = 0; round < kRounds; ++round) {
        const std::clock_t begin = std::clock();
        work();
        best = std::min(best, 1000.0 * double(std::clock() - begin) / CLOCKS_PER_SEC);
    }
    return best / kPictures;
}

double showing(const QString &film)
{
    PictureCounter counter;
    OrvPlayer *player = OrvPlayerCreate(1);
    check(OrvPlayerOpenFile(player, film.toUtf8(), 0, 0, 0, 0), "opening a film");
    OrvPlayerSetSpeed(player, 0);
    OrvPlayerSetFrameCallback(player, countPicture, &counter);
    const double time = bestMilliseconds([&] {
        OrvPlayerStop(player);
        {
            const std::lock_guard lock(counter.mutex);
            counter.count = 0;
        }
        OrvPlayerPlay(player);
        std::unique_lock lock(counter.mutex);
        counter.changed.wait(lock, [&] { return counter.count >= kPictures; });
    });
    OrvPlayerDestroy(player);
    return time;
}

double copying()
{
    const std::vector<char> from(kPictureSize, 1);
    std::vector<char> to(kPictureSize);
    return bestMilliseconds([&] {
        for (int i = 0; i < kPictures; ++i)
            std::memcpy(to.data(), from.data(), kPictureSize);
    });
}

void makeFilm(const QStringList &arguments)
{
    check(QProcess::execute("ffmpeg", QStringList{"-v", "error"} + arguments) == 0, "ffmpeg");
}

/// A copy to be shown turned by 90 degrees, as telephones note it.
void turnFilm(const QString &from, const QString &to)
{
    QFile source(from);
    QFile target(to);
    check(source.open(QIODevice::ReadOnly) && target.open(QIODevice::WriteOnly), "turning a film");
    QByteArray film = source.readAll();
    // 0, 1, 0, -1 and 0 with 16 bits behind the point.
    const char matrix[] = "\0\0\0\0\0\1\0\0\0\0\0\0\xFF\xFF\0\0\0\0\0";
    film.replace(film.indexOf("tkhd") + 44, sizeof matrix, matrix, sizeof matrix);
    target.write(film);
}

}  // namespace

int main()
{
    const QTemporaryDir folder;
    const QString plain = folder.filePath("plain.mp4");
    const QString bt2020 = folder.filePath("bt2020.mp4");
    const QString turned = folder.filePath("turned.mp4");
    makeFilm({"-f", "lavfi", "-i", "testsrc2=s=3840x2160:r=25:d=3", "-pix_fmt", "yuv420p",
              "-preset", "ultrafast", plain});
    makeFilm({"-i", plain, "-c", "copy", "-bsf:v", "h264_metadata=matrix_coefficients=9", bt2020});
    turnFilm(plain, turned);

    const double copy = copying();
    const double asItIs = showing(plain);
    std::printf("a 4K picture: copied %.2f ms, shown as it is %.2f ms\n", copy, asItIs);
    for (const auto &[name, film] :
         {std::pair("from BT.2020", bt2020), std::pair("turned", turned)}) {
        const double more = showing(film) - asItIs;
        std::printf("%s: %.2f ms more, %.1f times the copying\n", name, more, more / copy);
    }
    return 0;
}
