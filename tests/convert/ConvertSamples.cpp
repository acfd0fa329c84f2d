#include "ConvertSamples.h"

#include <QDir>

#include <complex>

namespace {

constexpr int kSampleRate = 48000;
constexpr double kTurn = 6.283185307179586;

}  // namespace

ConvertLog::ConvertLog(QVXConverter &converter)
    : m_converter(converter)
{
    const auto noteState = [this](int state) {
        const std::lock_guard lock(m_mutex);
        m_states << QString::number(state);
        m_progressAtLastState = m_progress.value(m_progress.size() - 1);
    };
    const auto noteProgress = [this](uint progress) {
        const std::lock_guard lock(m_mutex);
        m_progress << progress;
    };
    connect(&converter, &QVXConverter::emitConvertState, this, noteState, Qt::DirectConnection);
    connect(&converter, &QVXConverter::emitConvertProgress, this, noteProgress,
            Qt::DirectConnection);
}

QString ConvertLog::states() const
{
    const std::lock_guard lock(m_mutex);
    return m_states.join(' ');
}

bool ConvertLog::hasRisenToTheEnd() const
{
    const std::lock_guard lock(m_mutex);
    return std::is_sorted(m_progress.begin(), m_progress.end()) && m_progressAtLastState == 10000;
}

QString ConvertSamples::film() const
{
    return make("film.mkv", "-f lavfi -i testsrc2=320x180:25:2 -f lavfi -i sine=440:r=48000:d=2 "
                            "-c:v libx264 -qp 0 -preset ultrafast -g 25 -c:a pcm_s16le");
}

QBaseConverterInfo ConvertSamples::job(const QString &output) const
{
    QBaseConverterInfo info;
    info.inputPath = film();
    info.outputPath = path(output);
    QFile::remove(info.outputPath);
    return info;
}

QString ConvertSamples::convert(QBaseConverterInfo info)
{
    QBaseConvertController controller;
    controller.setConverterInfo(&info);
    QVXConverter converter;
    const ConvertLog log(converter);
    if (!converter.startConvert(&controller) || !converter.wait(120000))
        converter.stopConvert();
    return log.hasRisenToTheEnd() ? log.states() : "progress did not rise to the end";
}

QString ConvertSamples::probe(const QString &file, const QString &entries,
                              const QString &streams) const
{
    QStringList arguments = {"-v", "error", "-show_entries", entries, "-of", "default=nk=1:nw=1"};
    if (!streams.isEmpty())
        arguments << "-select_streams" << streams;
    QProcess process;
    process.setWorkingDirectory(path({}));
    process.start("ffprobe", arguments << file);
    process.waitForFinished(120000);
    return QString(process.readAllStandardOutput() + process.readAllStandardError()).simplified();
}

double ConvertSamples::seconds(const QString &file) const
{
    return probe(file, "format=duration").toDouble();
}

QImage ConvertSamples::picture(const QString &file, double second, const QString &filters) const
{
    return QImage::fromData(
        run({"-threads", "1", "-filter_complex_threads", "1", "-i", file, "-threads", "1", "-ss",
             QString::number(second), "-filter_complex", filters, "-frames:v", "1", "-c:v", "ppm",
             "-f", "image2pipe", "-"}));
}

QVector<float> ConvertSamples::sound(const QString &file) const
{
    const QByteArray bytes =
        run({"-i", file, "-af", "pan=mono|c0=c0", "-ar", "48000", "-f", "f32le", "-"});
    const auto *const samples = reinterpret_cast<const float *>(bytes.constData());
    return QVector<float>(samples, samples + bytes.size() / 4);
}

QByteArray ConvertSamples::contentSum(const QString &file) const
{
    const QByteArray sum = run({"-i", file, "-f", "streamhash", "-hash", "md5", "-"});
    return sum.isEmpty() ? "nothing in " + file.toUtf8() : sum;
}

QStringList ConvertSamples::filesBeside(const QString &file)
{
    return QFileInfo(file).dir().entryList(QDir::Files | QDir::Hidden | QDir::System);
}

double worstDifference(const QImage &one, const QImage &other)
{
    if (one.isNull() || one.size() != other.size())
        return 999;
    QMap<int, int> sums;
    for (int y = 0; y < one.height(); ++y) {
        for (int x = 0; x < one.width(); ++x) {
            const QRgb a = one.pixel(x, y);
            const QRgb b = other.pixel(x, y);
            sums[y / 10 * 1000 + x / 10] +=
                qAbs(qRed(a) - qRed(b)) + qAbs(qGreen(a) - qGreen(b)) + qAbs(qBlue(a) - qBlue(b));
        }
    }
    return *std::max_element(sums.begin(), sums.end()) / 300.0;
}

double amplitude(const QVector<float> &sound, double hertz, double from, double to)
{
    const int first = qRound(from * kSampleRate);
    const int end = qRound(to * kSampleRate);
    std::complex<double> sum;
    for (int i = first; i < end; ++i)
        sum += double(sound.value(i)) * std::polar(1.0, kTurn * hertz * i / kSampleRate);
    return 2 * std::abs(sum) / (end - first);
}

TrackHandle newSoundTrack()
{
    auto track = TrackHandle::adopt(OrvTrackCreate(OrvTrackAudio));
    OrvTrackSetSampleRate(track.get(), kSampleRate);
    OrvTrackSetChannels(track.get(), 1);
    OrvTrackSetFormat(track.get(), OrvSampleS16);
    return track;
}

void pushTone(const TrackHandle &track, int tenth)
{
    std::vector<qint16> samples(kSampleRate / 10);
    for (size_t i = 0; i < samples.size(); ++i)
        samples[i] = qint16(16384 * std::sin(kTurn * 1000 * i / kSampleRate));
    OrvFrame *const frame = OrvFrameCreate();
    OrvFrameSetSampleRate(frame, kSampleRate);
    OrvFrameSetChannels(frame, 1);
    OrvFrameSetSampleFormat(frame, OrvSampleS16);
    OrvFrameSetSamples(frame, samples.data(), int(samples.size()));
    OrvFrameSetTime(frame, tenth * 100000);
    OrvTrackPushFrame(track.get(), frame);
    OrvFrameRelease(frame);
}

void pushEnd(const TrackHandle &track)
{
    OrvFrame *const frame = OrvFrameCreate();
    OrvTrackPushFrame(track.get(), frame);
    OrvFrameRelease(frame);
}

void lingerAfter(std::atomic<bool> &hasCome)
{
    if (!hasCome.exchange(true))
        QThread::msleep(300);
}
