#include "SoundBuffer.h"

#include <algorithm>

namespace {

constexpr int64_t kSecond = 1000000;
constexpr int kLongestOverlap = 10;  // seconds

}  // namespace

SoundBuffer::SoundBuffer(int rate, int channels)
    : m_rate(rate)
    , m_channels(channels)
{
}

int64_t SoundBuffer::positionOf(int64_t time) const
{
    return av_rescale(time, m_rate, kSecond);
}

int64_t SoundBuffer::timeOf(int64_t position) const
{
    return av_rescale(position, kSecond, m_rate);
}

void SoundBuffer::clear(int64_t position)
{
    const std::lock_guard lock(m_mutex);
    m_runs.clear();
    m_start = m_end = position;
    m_ended = false;
}

void SoundBuffer::append(SoundRun run)
{
    const std::lock_guard lock(m_mutex);
    m_ended = false;
    if (run.position < m_end - kLongestOverlap * int64_t(m_rate)) {
        // The timestamps have begun anew, and nothing tells where the pictures are.
        run.position = m_end;
    } else if (run.position < m_end) {
        // Where recordings were joined, the sound of one may reach into the next.
        const int64_t covered = std::min(m_end - run.position, run.length());
        run.samples.erase(run.samples.begin(), run.samples.begin() + covered * run.channels);
        run.position += covered;
    }
    if (run.samples.empty())
        return;
    m_end = run.end();
    m_runs.push_back(std::move(run));
}

void SoundBuffer::setEnded()
{
    const std::lock_guard lock(m_mutex);
    m_ended = true;
}

bool SoundBuffer::ended() const
{
    const std::lock_guard lock(m_mutex);
    return m_ended;
}

bool SoundBuffer::holds(int64_t position) const
{
    const std::lock_guard lock(m_mutex);
    return position >= m_start && (position <= m_end || m_ended);
}

int64_t SoundBuffer::start() const
{
    const std::lock_guard lock(m_mutex);
    return m_start;
}

int64_t SoundBuffer::end() const
{
    const std::lock_guard lock(m_mutex);
    return m_end;
}

int SoundBuffer::read(int64_t position, float *samples, int frames) const
{
    const std::lock_guard lock(m_mutex);
    const int64_t available = m_ended ? frames : std::clamp<int64_t>(m_end - position, 0, frames);
    const int64_t end = position + available;
    std::fill(samples, samples + available * m_channels, 0.0f);
    auto run = std::partition_point(m_runs.begin(), m_runs.end(), [position](const SoundRun &run) {
        return run.end() <= position;
    });
    for (; run != m_runs.end() && run->position < end; ++run) {
        const int64_t from = std::max(position, run->position);
        const int64_t to = std::min(end, run->end());
        std::copy(run->samples.begin() + (from - run->position) * m_channels,
                  run->samples.begin() + (to - run->position) * m_channels,
                  samples + (from - position) * m_channels);
    }
    return int(available);
}

void SoundBuffer::trim(int64_t position)
{
    const std::lock_guard lock(m_mutex);
    while (!m_runs.empty() && m_runs.front().end() < position - m_rate) {
        m_start = m_runs.front().end();
        m_runs.pop_front();
    }
}
