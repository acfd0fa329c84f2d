#pragma once

#include "FrameSource.h"
#include "PictureMaker.h"
#include "TrackQueue.h"

/// Push tracks as a medium. Each picture stands until the time of the next one.
class TrackSource : public FrameSource
{
public:
    /// Either track may be null, not both. `repeat`: see Facts.
    TrackSource(std::shared_ptr<TrackQueue> video, std::shared_ptr<TrackQueue> sound,
                int64_t repeat);

    bool aim(int64_t time, bool anew) override;
    bool refills() const override { return m_refills; }
    int64_t duration() const override { return m_duration; }
    void aimSound(int64_t time) override;
    ReadStep nextPicture(Picture &picture) override;
    ReadStep nextSound(SoundRun &run) override;
    int64_t findEnd(bool ofSound, int64_t lastPicture,
                    const std::function<bool()> &stopped) override;
    bool settingOut() const override { return !m_found; }
    void wantSound(bool) override {}
    void setHurry(int, int64_t) override {}
    void abort() override;

private:
    bool takePicture(Picture &picture);

    const std::shared_ptr<TrackQueue> m_video;
    const std::shared_ptr<TrackQueue> m_sound;
    PictureMaker m_maker;
    bool m_refills = false;
    int64_t m_duration = 0;
    int64_t m_target = 0;
    int64_t m_soundTarget = 0;  // position
    Picture m_last;             // best for the target so far
    Picture m_following;        // taken, not yet handed out
    bool m_found = false;

    std::mutex m_callMutex;  // held while the caller fills the tracks
    bool m_aborted = false;
};
