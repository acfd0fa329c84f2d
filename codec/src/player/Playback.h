#pragma once

#include "Drag.h"
#include "FramePool.h"
#include "FrameReceivers.h"
#include "FrameSource.h"
#include "OverlayScene.h"
#include "SoundOutput.h"

#include <deque>

/// Plays one opened medium. One thread decodes ahead, another shows each picture at its time with
/// the overlays drawn on it, a third opens and closes the sound device. All calls may come from any
/// thread, and only `step` and `snapshot` wait for pictures. Every seek gets a new number, the aim:
/// what belongs to an older one is not shown. In a drag, aims come faster than their pictures: the
/// nearest one of the source's trail stands in, and the decoder sees to it that the trail has one
/// wherever the drag is heading.
class Playback : public std::enable_shared_from_this<Playback>
{
public:
    Playback(std::unique_ptr<FrameSource> source, std::shared_ptr<FrameReceivers> receivers,
             std::shared_ptr<OverlayScene> scene);

    /// False when it lacks a thread; then it is to be closed.
    [[nodiscard]] bool start();

    /// No callback runs afterwards, also when it comes before the start. The threads end on their
    /// own.
    void close();

    const FrameSource::Facts &facts() const { return m_source->facts(); }

    void play();
    void pause();
    void stop();
    void seek(int64_t time);
    void beginDrag(int64_t tolerance);
    void endDrag();
    bool step(int direction);
    void setSpeed(int percent);  // 0: as fast as possible, without sound
    void setVolume(float volume);

    bool playing() const;
    bool atEnd() const;
    int64_t time() const;
    int64_t duration() const;

    /// Someone asked for the current picture.
    void refresh();

    /// Null when there is no picture within half a second.
    std::shared_ptr<const AVFrame> snapshot(bool withOverlays);

    /// The sound being heard, all channels mixed into one; empty unless it plays.
    std::vector<float> heardSound(int64_t length) const;

private:
    using Lock = std::unique_lock<std::mutex>;
    using Instant = PlayClock::Instant;

    static constexpr uint64_t kNoAim = 0;
    static constexpr int kMostAttempts = 10;  // to read on after a failure, in 2 s or more

    enum class Device { Closed, Open, Failed };
    enum class Work { Nothing, Picture, Sound, End, Again };

    // Playback.cpp; m_mutex is locked.
    int64_t currentTime() const;
    void aimAt(int64_t time);
    void aimAnew();
    void stopClock();
    void pauseLocked();
    bool comesToTarget() const;
    bool isLate() const;
    bool canStep(int direction) const;
    bool aimAtNeighbour(int direction);
    void takeLateStep();
    bool usesSound() const { return facts().hasSound() && m_speed != 0; }
    bool leavesSoundOut() const { return facts().hasSound() && !usesSound(); }
    bool endInDoubt() const { return !m_end && !m_brokenOff && (m_hurried || leavesSoundOut()); }
    bool allDecoded() const { return m_picturesEnded && (m_soundEnded || !usesSound()); }
    bool missesTarget() const;
    bool awaitsMore() const;
    void hopeAnew();

    // Playback_show.cpp: the thread that shows.
    void show();
    void showPictures();
    bool takePicture(Lock &lock);
    bool takeDuePicture();
    void showNext();
    bool takeStandIn(Lock &lock);
    void runClock();
    void checkSound();
    void searchLeftOut();
    void checkEnd();
    int64_t overlayTime();
    Instant nextEvent() const;
    void present(Lock &lock, bool toEveryone);
    void compose(const Picture &picture, int64_t time);

    // Playback.cpp: the thread of the sound device, which hangs when the system's sound server
    // does.
    void keepDevice();

    // Playback_decode.cpp: the thread that decodes.
    void decode();
    bool followAim(Lock &lock);
    std::optional<int64_t> gapOnTheWay() const;
    void takeAim(Lock &lock, uint64_t aim, int64_t target);
    bool reusePictures(int64_t time);
    bool finishesFirst() const;
    Work nextWork() const;
    void decodePicture(Lock &lock);
    void decodeSound(Lock &lock);
    void findEnd(Lock &lock);
    void readAgain(Lock &lock);
    int hurry() const;

    const std::unique_ptr<FrameSource> m_source;  // the decoding thread's, but for `trail`, `abort`
    const std::shared_ptr<FrameReceivers> m_receivers;
    const std::shared_ptr<OverlayScene> m_scene;
    PlayClock m_clock;
    SoundBuffer m_sound;
    SoundOutput m_output;

    mutable std::mutex m_mutex;  // for all that follows but the showing thread's own
    std::condition_variable m_decodeWake;
    std::condition_variable m_showWake;
    std::condition_variable m_deviceWake;
    std::condition_variable m_changed;  // for those who wait for a picture or for the end
    bool m_closing = false;
    bool m_showing = false;  // its thread may call back
    std::thread::id m_showThread;

    // What is wanted.
    bool m_playing = false;
    int m_speed = 100;     // percent
    int64_t m_target = 0;  // time asked for last; where playing began, or where it paused
    uint64_t m_aim = 1;
    bool m_anew = false;     // what is decoded is of no use for the new aim
    Instant m_waitingSince;  // for the picture of an aim, this or an earlier one
    std::optional<Drag> m_drag;
    int m_lateSteps = 0;  // still to go from the picture aimed for; negative: backwards
    bool m_takesTimeOfPicture = false;  // a step back: the target is only just before the last one

    // What is decoded: one picture after the other. Those before m_next were shown.
    std::deque<Picture> m_pictures;
    size_t m_next = 0;
    uint64_t m_picturesAim = kNoAim;
    bool m_standingIn = false;  // those of another aim, until the drag ends
    bool m_picturesEnded = false;
    int64_t m_leftOutAtEnd = 0;  // as in Picture
    bool m_soundEnded = false;
    bool m_soundTaken = false;    // since the source last went to another place
    uint64_t m_workAim = kNoAim;  // none: the work is for the trail
    int64_t m_workTarget = 0;
    bool m_searching = false;
    bool m_foundAnother = false;  // reading failed before the picture looked for
    Instant m_searchStart;
    bool m_hurried = false;        // pictures were left out
    std::optional<int64_t> m_end;  // of the medium; looked for when something was left out
    bool m_brokenOff = false;      // there is more, but reading has failed
    int m_attempts = 0;            // to read that, since any of it came
    bool m_needsRoom = false;  // sound packets have to be taken before the next picture can be read
    bool m_soundWaits = false;  // the same the other way round
    Device m_device = Device::Closed;

    // What is shown.
    Picture m_shown;
    uint64_t m_shownAim = kNoAim;
    Instant m_shownAt;
    int64_t m_overlayTime = 0;
    bool m_running = false;  // the clock
    bool m_atEnd = false;
    int64_t m_duration = 0;
    bool m_snapshotAsked = false;
    std::shared_ptr<const AVFrame> m_snapshot;

    // The showing thread's own: the last picture with its overlays.
    FramePool m_pool;
    std::shared_ptr<const AVFrame> m_composed;
    std::shared_ptr<const AVFrame> m_composedFrom;
    int64_t m_composedTime = 0;
    uint64_t m_composedRevision = 0;
};
