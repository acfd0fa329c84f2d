#pragma once

#include <chrono>
#include <cstdint>
#include <mutex>

/// The time in the medium. Runs by the system's clock or follows what the sound device plays, and
/// never goes back unless it is set. Any thread.
class PlayClock
{
public:
    using Instant = std::chrono::steady_clock::time_point;

    /// Stands at this time from now on.
    void hold(int64_t time);

    /// Runs from this time by the system's clock.
    void run(int64_t time, double speed);

    /// This is what is heard now; no sound beyond `limit` has been handed over yet.
    void follow(int64_t time, double speed, int64_t limit);

    int64_t now() const;

    /// When it will show the time; far away while it stands.
    Instant whenAt(int64_t time) const;

private:
    int64_t estimate(Instant instant) const;

    mutable std::mutex m_mutex;
    Instant m_since;  // when it was m_time
    int64_t m_time = 0;
    double m_speed = 0;
    int64_t m_limit = 0;
    mutable int64_t m_latest = 0;  // shown so far
};
