#include "SoundOutput.h"

#include <cubeb/cubeb.h>

#include <algorithm>
#include <cerrno>

using namespace std::chrono_literals;

namespace {

constexpr int kPortionsPerSecond = 20;  // what the system is asked to hold: 50 ms

constexpr auto kLongestStart = 3s;     // wireless devices take their time
constexpr auto kLongestPause = 300ms;  // between two calls of a device that plays

// Of a sound that joins the clock again.
constexpr int64_t kOutOfStep = 30000;
constexpr auto kSettled = 300ms;  // since the last correction

}  // namespace

SoundOutput::SoundOutput(const SoundBuffer &buffer, PlayClock &clock)
    : m_buffer(buffer)
    , m_clock(clock)
{
}

SoundOutput::~SoundOutput()
{
    close();
}

bool SoundOutput::open()
{
    close();
    m_lost = false;
    m_handedOver = m_held = 0;
    {
        const std::lock_guard lock(m_mutex);
        m_begun = false;
    }
    // The system's volume control shows the name.
    if (cubeb_init(&m_system, program_invocation_short_name, nullptr) != CUBEB_OK)
        m_system = nullptr;
    if (m_system && openStream())
        return true;
    close();
    return false;
}

bool SoundOutput::openStream()
{
    cubeb_stream_params wanted{};
    wanted.format = CUBEB_SAMPLE_FLOAT32NE;
    wanted.rate = uint32_t(m_buffer.rate());
    wanted.channels = uint32_t(m_buffer.channels());
    wanted.layout = CUBEB_LAYOUT_UNDEFINED;
    const auto data = [](cubeb_stream *stream, void *self, const void *, void *output,
                         long frames) {
        static_cast<SoundOutput *>(self)->fill(stream, static_cast<float *>(output), int(frames));
        return frames;
    };
    const auto state = [](cubeb_stream *, void *self, cubeb_state state) {
        if (state == CUBEB_STATE_ERROR)
            static_cast<SoundOutput *>(self)->m_lost = true;
    };
    if (cubeb_stream_init(m_system, &m_stream, "Player", nullptr, nullptr, nullptr, &wanted,
                          wanted.rate / kPortionsPerSecond, data, state, this) != CUBEB_OK)
        m_stream = nullptr;
    return m_stream && cubeb_stream_start(m_stream) == CUBEB_OK;
}

void SoundOutput::close()
{
    if (m_stream) {
        cubeb_stream_stop(m_stream);
        cubeb_stream_destroy(m_stream);
        m_stream = nullptr;
    }
    if (m_system) {
        cubeb_destroy(m_system);
        m_system = nullptr;
    }
}

void SoundOutput::start(int64_t time, double speed)
{
    const std::lock_guard lock(m_mutex);
    m_clock.hold(time);
    m_speed = m_earlierSpeed = speed;
    moveTo(m_buffer.positionOf(time));
    m_running = true;
    if (m_begun || !m_behind)  // else it has been waited for in vain
        m_lastSign = std::chrono::steady_clock::now();
    m_behind = false;
}

void SoundOutput::stop()
{
    const std::lock_guard lock(m_mutex);
    m_running = false;
}

void SoundOutput::changeSpeed(double speed)
{
    const std::lock_guard lock(m_mutex);
    m_earlierSpeed = m_speed;
    m_sinceChange = 0;
    m_speed = speed;
    moveTo(m_position);
    if (m_behind)
        m_clock.run(m_clock.now(), m_speed);
}

bool SoundOutput::overdue() const
{
    const std::lock_guard lock(m_mutex);
    const Instant::duration passed = std::chrono::steady_clock::now() - m_lastSign;
    return passed > (m_begun ? kLongestPause : kLongestStart);
}

void SoundOutput::leaveBehind()
{
    const std::lock_guard lock(m_mutex);
    if (!m_running || m_behind)
        return;
    m_behind = true;
    m_clock.run(m_clock.now(), m_speed);
}

int64_t SoundOutput::position() const
{
    const std::lock_guard lock(m_mutex);
    return m_position;
}

void SoundOutput::fill(cubeb_stream *stream, float *samples, int frames)
{
    uint64_t played = 0;
    cubeb_stream_get_position(stream, &played);
    if (int64_t(played) <= m_handedOver)  // one that has run dry may count on for a while
        m_held = m_handedOver - int64_t(played);
    m_handedOver += frames;
    const int filled = take(samples, frames) * m_buffer.channels();
    const float volume = m_volume;
    for (int i = 0; i < filled; ++i)
        samples[i] = std::clamp(samples[i] * volume, -1.0f, 1.0f);
    std::fill(samples + filled, samples + frames * m_buffer.channels(), 0.0f);
}

/// What is handed over now is heard when the device has played what it holds.
int SoundOutput::take(float *samples, int frames)
{
    const std::lock_guard lock(m_mutex);
    m_begun = true;
    m_lastSign = std::chrono::steady_clock::now();
    if (!m_running)
        return 0;
    const int64_t changed = std::min(m_held, m_sinceChange);
    const int64_t ahead =
        int64_t(double(changed) * m_speed + double(m_held - changed) * m_earlierSpeed);
    m_sinceChange += frames;
    if (m_behind)
        joinIn(ahead);
    const int64_t heard = m_buffer.timeOf(m_position - ahead);
    const int count = m_speed == 1 ? m_buffer.read(m_position, samples, frames)
                                   : m_tempo.read(m_buffer, samples, frames);
    m_fraction += count * m_speed;
    m_position += int64_t(m_fraction);
    m_fraction -= double(int64_t(m_fraction));
    if (!m_behind)
        m_clock.follow(heard, m_held > changed ? m_earlierSpeed : m_speed,
                       m_buffer.timeOf(m_position));
    return count;
}

void SoundOutput::moveTo(int64_t position)
{
    m_position = position;
    m_fraction = 0;
    if (m_speed != 1 && !m_tempo.start(m_buffer, m_position, m_speed))
        m_speed = 1;
}

/// A device that comes back counts wrong at first, so the clock leads until both agree.
void SoundOutput::joinIn(int64_t ahead)
{
    const int64_t wanted = m_buffer.positionOf(m_clock.now()) + ahead;
    if (std::abs(m_buffer.timeOf(m_position - wanted)) > kOutOfStep) {
        moveTo(wanted);
        m_lastMove = m_lastSign;
    } else if (m_lastSign - m_lastMove > kSettled) {
        m_behind = false;
    }
}
