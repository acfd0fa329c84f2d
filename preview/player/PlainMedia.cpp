#include "PlainMedia.h"

#include "orv_player.h"

namespace {

int seekTracks(void *context, int64_t time)
{
    constexpr int kRefilled = 2;
    if (auto *media = static_cast<PlainMedia *>(context)) {
        media->fillVideo(time);
        media->fillAudio(time);
    }
    return kRefilled;
}

int checkTrack(void *, OrvCheckItem *item)
{
    return OrvCheckGetValue(item) ? 1 : 0;
}

}  // namespace

PlainMedia::PlainMedia()
{
    OrvTrackSetSeekCallback(m_video.get(), seekTracks, this);
    OrvTrackSetSeekCallback(m_audio.get(), seekTracks, this);
}

void PlainMedia::setMedia(const QMediaFormatInfo &format, qint64 duration)
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    m_format = format;
    m_duration = duration;
}

void PlainMedia::fillVideo(qint64 time)
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    QMediaFormatInfo::seekVideoTrack(m_video.get(), m_format, time, m_duration, true);
}

void PlainMedia::fillAudio(qint64 time)
{
    const std::lock_guard<std::mutex> lock(m_mutex);
    QMediaFormatInfo::seekAudioTrack(m_audio.get(), m_format, time, m_duration, true);
}

void PlainMedia::openIn(OrvPlayer *player)
{
    QMediaFormatInfo format;
    {
        const std::lock_guard<std::mutex> lock(m_mutex);
        format = m_format;
    }
    QMediaFormatInfo::InitVideoTrack(m_video.get(), format, 1);
    QMediaFormatInfo::InitAudioTrack(m_audio.get(), format, 1);
    OrvPlayerAttachTracks(player, m_video.get(), m_audio.get(), nullptr, 0, 0, 0, 0);
    OrvPlayerSetOpenFlag(player, format.openFlag);
    OrvPlayerSetTrackFlag(player, format.trackFlag);
    OrvPlayerSetFrameRate(player, format.frameRateNum, format.frameRateDen);
    OrvPlayerSetCheckCallback(player, checkTrack, this);
    OrvPlayerPrepare(player, 0);
}
