#include "QMediaSilenceDetectionThread.h"

#include "MediaHandles.h"
#include "SoundSections.h"
#include "Truncated.h"

#include <QFileInfo>

namespace {

constexpr uint32_t kSoundOnly = 2;
constexpr int kPulled = 1;
constexpr int kUnpaced = 0;
constexpr double kLoudestSilence = 0.001;  // of full scale
constexpr qint64 kWarmUpUs = 5000000;

using FrameHandle = std::unique_ptr<OrvFrame, FreedBy<OrvFrameRelease>>;

/// Null for a file without sound or length.
PlayerHandle openSound(const QString &path)
{
    if (!QFileInfo(path).isFile())
        return {};
    auto handle = PlayerHandle::adopt(OrvPlayerCreate(kSoundOnly));
    OrvPlayer *const player = handle.get();
    // The library only stores both options; the threshold that counts is kLoudestSilence.
    OrvPlayerSetDecodeOption(player, 1, 3);
    if (!OrvPlayerOpenFile(player, path.toUtf8().constData(), 0, 0, 0, kPulled) ||
        !OrvPlayerHasAudio(player) || OrvPlayerGetDuration(player) == 0)
        return {};
    OrvPlayerSetSpeed(player, kUnpaced);
    OrvPlayerSetAudioOption(player, 1, -50);
    return handle;
}

}  // namespace

bool QMediaSilenceDetectionThread::startDetect(QString filePath, qlonglong silenceLen,
                                               qlonglong validLen)
{
    if (!makeRoom())
        return false;
    m_path = std::move(filePath);
    m_silenceLength = silenceLen;
    m_validLength = validLen;
    setSections({});
    startTask();
    return true;
}

void QMediaSilenceDetectionThread::getValidSection(QList<qint64> &sections) const
{
    const std::lock_guard lock(m_mutex);
    sections = m_sections;
}

void QMediaSilenceDetectionThread::setSections(const QList<qint64> &sections)
{
    const std::lock_guard lock(m_mutex);
    m_sections = sections;
}

void QMediaSilenceDetectionThread::work()
{
    const PlayerHandle player = openSound(m_path);
    if (!player)
        return;
    warmUp(player.get());
    const QList<qint64> sections = scan(player.get());
    if (!isStopAsked())
        setSections(sections);
}

/// Decodes the first seconds and goes back to the start.
void QMediaSilenceDetectionThread::warmUp(OrvPlayer *player) const
{
    while (!isStopAsked()) {
        const FrameHandle frame(OrvPlayerReadAudioFrame(player));
        if (!frame || OrvFrameGetTime(frame.get()) > kWarmUpUs)
            break;
    }
    OrvPlayerStop(player);
}

QList<qint64> QMediaSilenceDetectionThread::scan(OrvPlayer *player)
{
    const auto duration = float(OrvPlayerGetDuration(player));
    SoundSections sections(m_silenceLength, m_validLength);
    qint64 end = 0;
    while (!isStopAsked()) {
        const FrameHandle frame(OrvPlayerReadAudioFrame(player));
        if (!frame)
            break;
        const qint64 time = OrvFrameGetTime(frame.get());
        end = time + OrvFrameGetDuration(frame.get());
        sections.addFrame(time, OrvFrameCheckSilence(frame.get(), kLoudestSilence));
        reportProgress(truncated<int>(float(time) * 100 / duration));
    }
    return sections.finish(end);
}
