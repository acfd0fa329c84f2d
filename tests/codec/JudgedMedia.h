#pragma once

#include "TestMedia.h"

#include <QDir>
#include <QImage>

#include <cmath>

/// Test media, and what the ffmpeg and ffprobe programs find in a file.
class JudgedMedia : public TestMedia
{
public:
    /// Black and silent at 25 pictures a second, but for a flash and a beep that begin together at
    /// 1 s and 3 s, and last 0.2 s.
    QByteArray makeSignals(const QString &name, const QString &arguments = {}) const
    {
        return make(name,
                    "-f lavfi -i color=black:s=160x90:r=25:d=4,"
                    "drawbox=c=white:t=fill:enable='between(mod(n,50),25,29)' -f lavfi -i "
                    "aevalsrc='0.5*sin(2*PI*1000*t)*between(mod(t,2),1,1.2)':s=48000:d=4 -g 20 " +
                        arguments);
    }

    /// The values of ffprobe's "-show_entries", joined by blanks.
    QString facts(const QString &file, const QString &entries, const QString &streams = {}) const
    {
        QStringList arguments = {"-show_entries", entries, "-of", "default=nk=1:nw=1", file};
        if (!streams.isEmpty())
            arguments << "-select_streams" << streams;
        return QString::fromUtf8(run("ffprobe", arguments)).simplified();
    }

    double duration(const QString &file) const { return facts(file, "format=duration").toDouble(); }

    /// A digest of the decoded pictures ("v") or sound ("a"), or with "-c copy" of their packets.
    QByteArray digest(const QString &file, const QString &kind, const QStringList &how = {}) const
    {
        return run(QStringList{"-i", file, "-map", "0:" + kind, "-fps_mode", "passthrough"} + how +
                   QStringList{"-f", "md5", "-"});
    }

    /// The first picture that leaves these filters.
    QImage picture(const QString &file, const QString &filters = "null") const
    {
        return QImage::fromData(
            run({"-i", file, "-vf", filters + ",scale=flags=accurate_rnd+full_chroma_int",
                 "-frames:v", "1", "-pix_fmt", "bgr24", "-c:v", "bmp", "-f", "image2pipe", "-"}));
    }

    /// The luma in the middle of each picture.
    QVector<int> brightnesses(const QString &file) const
    {
        const QByteArray all = run({"-i", file, "-fps_mode", "passthrough", "-vf",
                                    "crop=2:2,extractplanes=y,crop=1:1", "-f", "rawvideo", "-"});
        const auto first = reinterpret_cast<const uchar *>(all.constData());
        return QVector<int>(first, first + all.size());
    }

    /// The first channel at 48 kHz, from the start of the container.
    QVector<float> sound(const QString &file) const
    {
        const QByteArray all =
            run({"-i", file, "-af",
                 "pan=mono|c0=c0,aresample=48000:async=1:min_hard_comp=0.002:first_pts=0", "-f",
                 "f32le", "-"});
        const auto first = reinterpret_cast<const float *>(all.constData());
        return QVector<float>(first, first + all.size() / sizeof(float));
    }

    /// Milliseconds at which the picture turns white.
    QVector<int> flashes(const QString &file) const
    {
        const QVector<qint64> times = pictureTimes(file);
        const QVector<int> levels = brightnesses(file);
        QVector<int> found;
        for (int i = 0; i < std::min(times.size(), levels.size()); ++i) {
            if (levels[i] > 128 && (i == 0 || levels[i - 1] <= 128))
                found << int(times[i] / 1000);
        }
        return found;
    }

    /// Milliseconds at which the sound turns loud.
    QVector<int> beeps(const QString &file) const
    {
        const QVector<float> samples = sound(file);
        QVector<int> found;
        for (int i = 0, lastLoud = -48000; i < samples.size(); ++i) {
            if (std::abs(samples[i]) < 0.15f)
                continue;
            if (i - lastLoud > 4800)
                found << i / 48;
            lastLoud = i;
        }
        return found;
    }

    /// Hidden ones too.
    QStringList files() const { return QDir(path({})).entryList(QDir::Files | QDir::Hidden); }
};

/// The amplitude of one frequency in a stretch of sound at 48 kHz.
inline double toneIn(const QVector<float> &sound, double hertz, int fromMs, int toMs)
{
    double real = 0;
    double imaginary = 0;
    for (int i = fromMs * 48; i < std::min(toMs * 48, sound.size()); ++i) {
        real += sound[i] * std::cos(2 * M_PI * hertz * i / 48000);
        imaginary += sound[i] * std::sin(2 * M_PI * hertz * i / 48000);
    }
    return 2 * std::hypot(real, imaginary) / ((toMs - fromMs) * 48);
}

/// Empty when each time lies near the expected one; else what there is.
inline QString unless(const QVector<int> &times, const QVector<int> &expected, int tolerance)
{
    const auto isNear = [tolerance](int a, int b) {
        return std::abs(a - b) <= tolerance;
    };
    QString found;
    if (!std::equal(times.begin(), times.end(), expected.begin(), expected.end(), isNear))
        QDebug(&found) << times << "instead of" << expected;
    return found;
}
