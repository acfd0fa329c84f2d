#pragma once

#include "PlayClock.h"
#include "Tempo.h"

#include <atomic>

/// Plays a sound buffer on the system's sound device and keeps a clock in step with what is heard.
class SoundOutput
{
public:
    /// Buffer and clock outlive the output.
    SoundOutput(const SoundBuffer &buffer, PlayClock &clock);
    ~SoundOutput();
    SoundOutput(const SoundOutput &) = delete;
    SoundOutput &operator=(const SoundOutput &) = delete;

    /// False without a device. Both calls may take a while and belong on one thread.
    [[nodiscard]] bool open();
    void close();

    /// Any thread. The clock moves as soon as the sound does.
    void start(int64_t time, double speed);
    void stop();

    /// The device asks for no more sound, for instance because it was unplugged.
    bool stalled() const;

    /// 1: unchanged.
    void setVolume(float volume) { m_volume = volume; }

private:
    static void fill(void *output, uint8_t *bytes, int length);
    void fill(float *samples, int frames);

    const SoundBuffer &m_buffer;
    PlayClock &m_clock;
    uint32_t m_device = 0;
    int m_latency = 0;  // frames that the device holds
    std::atomic<float> m_volume{1};
    std::atomic<int64_t> m_lastCall{0};  // steady clock, microseconds

    std::mutex m_mutex;  // for what follows
    bool m_running = false;
    int64_t m_position = 0;  // of the next sample to hand over
    double m_fraction = 0;   // the part of a sample that m_position leaves out
    double m_speed = 1;
    Tempo m_tempo;
};
