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

    /// Plays push tracks.
    bool play(std::unique_ptr<FrameSource> source);

    /// Every handle counts itself. Without one left the medium closes, and nothing opens any more.
    void addHandle() { ++m_handles; }
    void removeHandle();

    /// A running open call fails, and every later one.
    void abort();

    /// Also a medium that another thread is still opening. No frame comes afterwards.
    void closeInput() { replaceMedium(nullptr); }

    /// Null without a medium; at most one of the two is there.
    std::shared_ptr<Playback> playback() const;
    std::shared_ptr<SoundPuller> puller() const;

    void setSpeed(int percent);
    void setVolume(uint32_t percent);

private:
    /// At most one of the two pointers is set.
    struct Medium
    {
        std::shared_ptr<Playback> playback;
        std::shared_ptr<SoundPuller> puller;
        MediaAddress address;
    };

    std::shared_ptr<Playback> newPlayback(std::unique_ptr<FrameSource> source) const;
    void replaceMedium(const std::shared_ptr<MediaInput> &opening);
    bool finishOpen(const std::shared_ptr<MediaInput> &opening, Medium medium);

    const uint32_t m_flags;
    std::atomic<int> m_handles{0};
    mutable std::mutex m_mutex;              // for what follows
    Medium m_medium;                         // that is open
    std::weak_ptr<Playback> m_lastPlayback;  // another thread may still be closing it
    std::weak_ptr<MediaInput> m_opening;     // of the open call that counts
    bool m_aborted = false;
    int m_speed = 100;
    float m_volume = 1;
};
