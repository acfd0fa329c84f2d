#pragma once

#include "SoundReader.h"

#include <deque>
#include <mutex>

/// Decoded sound around the time being played. Gaps in the medium are silence. Keeps what was
/// played last, so that small steps back need no reading. Any thread; positions count samples from
/// time 0.
class SoundBuffer
{
public:
    explicit SoundBuffer(int rate, int channels);

    int rate() const { return m_rate; }
    int channels() const { return m_channels; }
    int64_t positionOf(int64_t time) const;
    int64_t timeOf(int64_t position) const;

    /// Drops everything; sound from this position on will come.
    void clear(int64_t position);
    void append(SoundRun run);

    /// Nothing more will come: silence from here on. Further runs take that back.
    void setEnded();
    bool ended() const;

    /// True when the position can be played without reading back.
    bool holds(int64_t position) const;
    int64_t start() const;  // of what is still there
    int64_t end() const;    // of what has come

    /// Reads `frames` samples of each channel from the position on. Answers how many there were.
    int read(int64_t position, float *samples, int frames) const;

    /// Forgets what lies long before the position.
    void trim(int64_t position);

private:
    const int m_rate;
    const int m_channels;
    mutable std::mutex m_mutex;
    std::deque<SoundRun> m_runs;
    int64_t m_start = 0;  // what lies before is gone
    int64_t m_end = 0;
    bool m_ended = false;
};
