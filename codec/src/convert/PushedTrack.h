#pragma once

#include "JobControl.h"
#include "PictureSource.h"
#include "SoundSource.h"
#include "TrackQueue.h"

/// A job's hold on a push track: every push is news for the job.
class PushedTrack
{
public:
    PushedTrack(const OrvTrack &track, JobControl &control);
    ~PushedTrack();
    PushedTrack(const PushedTrack &) = delete;
    PushedTrack &operator=(const PushedTrack &) = delete;

    /// Null when the track does not say what its frames are like.
    static std::unique_ptr<PictureSource> pictures(const OrvTrack &track, JobControl &control);
    static std::unique_ptr<SoundSource> sound(const OrvTrack &track, JobControl &control);

    template <class Frame>
    ReadStep take(Frame &frame)
    {
        if (m_queue->take(frame))
            return ReadStep::Ready;
        return m_queue->hasEnded() ? ReadStep::End : ReadStep::Full;
    }

private:
    const std::shared_ptr<TrackQueue> m_queue;
};
