#pragma once

#include "PlayClock.h"
#include "Tempo.h"

#include <atomic>

struct cubeb;
struct cubeb_stream;

/// Plays a sound buffer on the system's sound device and keeps a clock in step with what is heard.
/// Devices begin late, hang or go away: then the clock can run without them, and the sound joins in
/// as soon as the device asks for it again.
class SoundOutput
{
public:
    /// Buffer and clock outlive the output.
    SoundOutput(const SoundBuffer &buffer, PlayClock &clock);
    ~SoundOutput();
    SoundOutput(const SoundOutput &) = delete;
    SoundOutput &operator=(const SoundOutput &) = delete;

    /// False without a device. Both calls last as long as the system's sound server hangs, and
    /// belong on one thread; the others may come from any.
    [[nodiscard]] bool open();
    void close();

    /// The device is gone for good: only another one will play.
    bool lost() const { return m_lost; }

    /// The clock moves as soon as the sound is heard.
    void start(int64_t time, double speed);
    void stop();

    /// While it plays; what the device holds is still heard at the speed before.
    void changeSpeed(double speed);

    /// The device should have asked for sound by now.
    bool overdue() const;

    /// Lets the clock run without the device until that asks for sound again.
    void leaveBehind();

    /// Of the next sample to hand over since the last start.
    int64_t position() const;

    /// 1: unchanged.
    void setVolume(float volume) { m_volume = volume; }

private:
    using Instant = PlayClock::Instant;

    bool openStream();
    void fill(cubeb_stream *stream, float *samples, int frames);
    int take(float *samples, int frames);
    void moveTo(int64_t position);
    void joinIn(int64_t ahead);

    const SoundBuffer &m_buffer;
    PlayClock &m_clock;
    std::atomic<float> m_volume{1};
    std::atomic<bool> m_lost{false};

    cubeb *m_system = nullptr;  // owned, as is the stream; both only for the opening thread
    cubeb_stream *m_stream = nullptr;
    int64_t m_handedOver = 0;  // frames since the opening; this and the next are the device's own
    int64_t m_held = 0;        // of these, those not yet heard

    mutable std::mutex m_mutex;  // for what follows
    bool m_running = false;
    bool m_begun = false;    // the device has asked for sound since it was opened
    bool m_behind = false;   // the clock runs without the device
    Instant m_lastSign;      // of the device, or when it was started
    Instant m_lastMove;      // of the sound to where the clock is
    int64_t m_position = 0;  // of the next sample to hand over
    double m_fraction = 0;   // the part of a sample that m_position leaves out
    double m_speed = 1;
    double m_earlierSpeed = 1;  // of what was handed over before
    int64_t m_sinceChange = 0;  // frames handed over at m_speed
    Tempo m_tempo;
};
