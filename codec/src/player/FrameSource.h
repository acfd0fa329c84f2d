#pragma once

#include "PictureTrail.h"
#include "SoundReader.h"

#include <functional>

/// Where a player's pictures and sound come from. One thread at a time, except for `trail` and
/// `abort`.
class FrameSource
{
public:
    struct Facts
    {
        int width = 0;  // of the pictures handed out; 0 x 0 without video
        int height = 0;
        double pixelAspect = 1;
        int soundRate = 0;  // 0 without sound
        int soundChannels = 2;
        int64_t duration = 0;  // above 0; what is known before anything is read
        int64_t repeat = 0;    // a picture that stands for longer is shown again after this time

        bool hasVideo() const { return width > 0; }
        bool hasSound() const { return soundRate > 0; }
    };

    virtual ~FrameSource() = default;

    const Facts &facts() const { return m_facts; }

    /// The next picture will be the one shown at the time. True when the sound is elsewhere, too,
    /// and has to be aimed anew; always with `anew`.
    virtual bool aim(int64_t time, bool anew) = 0;

    /// Each `aim` has someone fill the medium anew, which takes too long for a drag.
    virtual bool refills() const { return false; }

    /// May have become known better by `aim`.
    virtual int64_t duration() const { return m_facts.duration; }

    /// The next sound will begin at the time. Only onwards, or after `aim` has answered true.
    virtual void aimSound(int64_t time) = 0;

    /// Little pieces of work, so that the caller can change its mind in between.
    virtual ReadStep nextPicture(Picture &picture) = 0;
    virtual ReadStep nextSound(SoundRun &run) = 0;

    /// Where the sound or the pictures really end, though not all of them were decoded. Only after
    /// the last picture, of which this is the time: nothing more comes before the next `aim`. May
    /// take long, and ends early when `stopped` says so.
    virtual int64_t findEnd(bool ofSound, int64_t lastPicture,
                            const std::function<bool()> &stopped) = 0;

    /// The latest end was not that of the medium: there is more, which could not be read.
    virtual bool isBrokenOff() const { return false; }

    /// The search that `aim` began has not come to any picture yet.
    virtual bool settingOut() const = 0;

    /// Any thread. Stays empty where no picture takes long to find.
    PictureTrail &trail() { return m_trail; }

    /// Sound that is not wanted is not read. Takes effect with the next `aim`.
    virtual void wantSound(bool on) = 0;

    /// See VideoReader::setHurry.
    virtual void setHurry(int level, int64_t now) = 0;

    /// Any thread: whatever it does ends at once, for good.
    virtual void abort() = 0;

protected:
    Facts m_facts;
    PictureTrail m_trail;
};
