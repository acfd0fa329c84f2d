#include "SoundOutput.h"

#include "WakePolicy.h"

#include <SDL.h>

#include <algorithm>

namespace {

constexpr int64_t kStallTime = 500000;
constexpr int kDeviceFrames = 1024;

/// Opening and closing devices is the one thing that SDL does not lock itself.
std::mutex &deviceMutex()
{
    static std::mutex *const kMutex = new std::mutex;  // devices may close while the program ends
    return *kMutex;
}

int64_t steadyTime()
{
    using namespace std::chrono;
    return duration_cast<microseconds>(steady_clock::now().time_since_epoch()).count();
}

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
    const std::lock_guard lock(deviceMutex());
    const WakePolicy ofItsThreads(WakePolicy::Woken::RunsAtOnce);  // late sound is heard as a gap
    SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
    SDL_SetMainReady();
    if (SDL_InitSubSystem(SDL_INIT_AUDIO) != 0) {
        SDL_TLSCleanup();
        return false;
    }
    SDL_AudioSpec wanted{};
    wanted.freq = m_buffer.rate();
    wanted.format = AUDIO_F32SYS;
    wanted.channels = uint8_t(m_buffer.channels());
    wanted.samples = kDeviceFrames;
    wanted.callback = fill;
    wanted.userdata = this;
    SDL_AudioSpec given{};
    m_device = SDL_OpenAudioDevice(nullptr, 0, &wanted, &given, 0);
    if (m_device == 0) {
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        SDL_TLSCleanup();
        return false;
    }
    m_latency = given.samples;
    m_lastCall = steadyTime();
    SDL_PauseAudioDevice(m_device, 0);
    return true;
}

void SoundOutput::close()
{
    if (m_device == 0)
        return;
    const std::lock_guard lock(deviceMutex());
    SDL_CloseAudioDevice(m_device);
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
    SDL_TLSCleanup();  // what SDL keeps for each thread that it did not make
    m_device = 0;
}

void SoundOutput::start(int64_t time, double speed)
{
    const std::lock_guard lock(m_mutex);
    m_position = m_buffer.positionOf(time);
    m_fraction = 0;
    m_speed = speed;
    if (speed != 1 && !m_tempo.start(m_buffer, m_position, speed))
        m_speed = 1;
    m_running = true;
}

void SoundOutput::stop()
{
    const std::lock_guard lock(m_mutex);
    m_running = false;
}

bool SoundOutput::stalled() const
{
    return steadyTime() - m_lastCall > kStallTime;
}

void SoundOutput::fill(void *output, uint8_t *bytes, int length)
{
    const auto self = static_cast<SoundOutput *>(output);
    self->fill(reinterpret_cast<float *>(bytes),
               length / int(sizeof(float)) / self->m_buffer.channels());
}

void SoundOutput::fill(float *samples, int frames)
{
    m_lastCall = steadyTime();
    int count = 0;
    {
        const std::lock_guard lock(m_mutex);
        if (m_running) {
            count = m_speed == 1 ? m_buffer.read(m_position, samples, frames)
                                 : m_tempo.read(m_buffer, samples, frames);
            // What is handed over now is heard when the device has played what it holds.
            const int64_t heard = m_buffer.timeOf(m_position - int64_t(m_latency * m_speed));
            m_fraction += count * m_speed;
            m_position += int64_t(m_fraction);
            m_fraction -= double(int64_t(m_fraction));
            m_clock.follow(heard, m_speed, m_buffer.timeOf(m_position));
        }
    }
    const float volume = m_volume;
    const int filled = count * m_buffer.channels();
    for (int i = 0; i < filled; ++i)
        samples[i] = std::clamp(samples[i] * volume, -1.0f, 1.0f);
    std::fill(samples + filled, samples + frames * m_buffer.channels(), 0.0f);
}
