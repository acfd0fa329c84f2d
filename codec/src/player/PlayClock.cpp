#include "PlayClock.h"

#include <algorithm>
#include <cstdlib>

namespace {

constexpr int64_t kJitter = 30000;  // of a device's calls; more is a change to follow at once
constexpr int kSmoothing = 8;

}  // namespace

void PlayClock::hold(int64_t time)
{
    const std::lock_guard lock(m_mutex);
    m_time = m_latest = m_limit = time;
    m_speed = 0;
}

void PlayClock::run(int64_t time, double speed)
{
    const std::lock_guard lock(m_mutex);
    m_since = std::chrono::steady_clock::now();
    m_time = m_latest = time;
    m_speed = speed;
    m_limit = INT64_MAX;
}

void PlayClock::follow(int64_t time, double speed, int64_t limit)
{
    const std::lock_guard lock(m_mutex);
    const Instant instant = std::chrono::steady_clock::now();
    const int64_t error = time - estimate(instant);
    const bool steady = m_speed == speed && std::abs(error) < kJitter;
    m_time = steady ? time - error + error / kSmoothing : time;
    m_since = instant;
    m_speed = speed;
    m_limit = std::max(limit, m_latest);
}

int64_t PlayClock::estimate(Instant instant) const
{
    const std::chrono::duration<double, std::micro> passed = instant - m_since;
    return m_speed > 0 ? m_time + int64_t(passed.count() * m_speed) : m_time;
}

int64_t PlayClock::now() const
{
    const std::lock_guard lock(m_mutex);
    m_latest = std::max(m_latest, std::min(estimate(std::chrono::steady_clock::now()), m_limit));
    return m_latest;
}

PlayClock::Instant PlayClock::whenAt(int64_t time) const
{
    constexpr std::chrono::hours kFarAway(1);
    const std::lock_guard lock(m_mutex);
    if (m_speed <= 0)
        return std::chrono::steady_clock::now() + kFarAway;
    const std::chrono::duration<double, std::micro> way((time - m_time) / m_speed);
    return m_since + std::chrono::duration_cast<Instant::duration>(way);
}
