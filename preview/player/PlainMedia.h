#pragma once

#include "QMediaFormatInfo.h"

#include <mutex>

struct OrvPlayer;
struct OrvTrack;

/// A medium without a file: a picture in one colour, and silence. The player asks for it on a
/// thread of its own whenever it seeks.
class PlainMedia
{
public:
    PlainMedia();
    ~PlainMedia();  // only after the last player that it was opened in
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
    OrvTrack *const m_video;
    OrvTrack *const m_audio;

    std::mutex m_mutex;  // also held while a track is filled
    QMediaFormatInfo m_format;
    qint64 m_duration = 0;
};
