#pragma once

#include "FileSource.h"
#include "MediaAddress.h"
#include "Playback.h"
#include "SoundPuller.h"

/// What all handles on one player share. Its lock is never held while something waits.
class PlayerCore
{
public:
    explicit PlayerCore(uint32_t flags);

    const std::shared_ptr<OverlayScene> scene;
    const std::shared_ptr<FrameReceivers> receivers;
    std::atomic<int64_t> soundInterval{50000};  // length of the level data

    /// Opens the medium, which may take long, and plays it.
    bool open(const MediaAddress &address, uint32_t width, uint32_t height, bool pull);

    /// Of the medium that is open; an empty one without, and for push tracks.
    MediaAddress address() const;

    /// Push tracks as medium. Set by one thread, which then prepares the player.
    struct AttachedTracks
    {
        std::shared_ptr<OrvTrack> video;
        std::shared_ptr<OrvTrack> sound;
        int64_t repeat = 40000;  // a picture that stands is shown again after this time
        OrvCheckCallback check = nullptr;
        void *checkContext = nullptr;
    };
    AttachedTracks tracks;

    bool play(std::unique_ptr<FrameSource> source);

    /// Every handle counts itself. Without one left the medium closes, and nothing opens any more.
    void addHandle() { ++m_handles; }
    void removeHandle();

    /// A running open call fails, and every later one.
    void abort();
    void closeInput();

    /// Null without a medium; at most one of the two is there.
    std::shared_ptr<Playback> playback() const;
    std::shared_ptr<SoundPuller> puller() const;

    void setSpeed(int percent);
    void setVolume(uint32_t percent);

private:
    bool beginOpen(const std::shared_ptr<MediaInput> &input);

    const uint32_t m_flags;
    std::atomic<int> m_handles{0};
    mutable std::mutex m_mutex;  // for what follows
    std::shared_ptr<Playback> m_playback;
    std::shared_ptr<SoundPuller> m_puller;
    std::shared_ptr<MediaInput> m_opening;
    MediaAddress m_address;
    bool m_aborted = false;
    int m_speed = 100;
    float m_volume = 1;
};
