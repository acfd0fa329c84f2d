#pragma once

#include "QMediaFormatInfo.h"
#include "orv_media.h"

#include <memory>
#include <mutex>

/// A medium without a file: a picture in one colour, and silence. The player asks for it on a
/// thread of its own whenever it seeks, so this outlives every player that it was opened in.
class PlainMedia
{
public:
    PlainMedia();
    PlainMedia(const PlainMedia &) = delete;
    PlainMedia &operator=(const PlainMedia &) = delete;

    // Any thread

    /// For what is filled from now on.
    void setMedia(const QMediaFormatInfo &format, qint64 duration);
    void fillVideo(qint64 time);
    void fillAudio(qint64 time);

    /// GUI thread.
    void openIn(OrvPlayer *player);

private:
    using Track = std::unique_ptr<OrvTrack, decltype(&OrvTrackRelease)>;

    const Track m_video{OrvTrackCreate(OrvTrackVideo), OrvTrackRelease};
    const Track m_audio{OrvTrackCreate(OrvTrackAudio), OrvTrackRelease};

    std::mutex m_mutex;  // also held while a track is filled
    QMediaFormatInfo m_format;
    qint64 m_duration = 0;
};
