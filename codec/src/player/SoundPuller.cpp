#include "SoundPuller.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr int64_t kLongestFrame = 1024;  // samples; decides how exactly silence can be found
constexpr int64_t kSecond = 1000000;

}  // namespace

std::unique_ptr<SoundPuller> SoundPuller::create(std::shared_ptr<MediaInput> input)
{
    if (input->audio() < 0)
        return nullptr;
    std::unique_ptr<SoundPuller> puller(new SoundPuller(std::move(input)));
    constexpr int kMostChannels = 64;
    if (!puller->m_reader.open(puller->m_input->audio(), kMostChannels))
        return nullptr;
    puller->m_duration = puller->m_input->findDuration();
    if (!puller->m_reader.decodes())
        return nullptr;
    puller->seek(0);
    return puller->m_input->aborted() ? nullptr : std::move(puller);
}

SoundPuller::SoundPuller(std::shared_ptr<MediaInput> input)
    : m_input(std::move(input))
    , m_packets(*m_input)
    , m_reader(m_packets)
{
}

int64_t SoundPuller::time() const
{
    const std::lock_guard lock(m_mutex);
    return std::min(av_rescale(m_position, kSecond, m_reader.rate()), m_duration);
}

void SoundPuller::seek(int64_t time)
{
    const std::lock_guard lock(m_mutex);
    time = std::clamp<int64_t>(time, 0, m_duration);
    m_packets.seek(m_input->audio(), time);
    m_reader.aim(time);
    m_run = {};
    m_taken = 0;
    m_position = av_rescale(time, m_reader.rate(), kSecond);
}

std::unique_ptr<OrvFrame> SoundPuller::next()
{
    const std::lock_guard lock(m_mutex);
    while (m_run.samples.empty() || m_taken >= m_run.length()) {
        m_taken = 0;
        const ReadStep step = m_reader.step(m_run);
        if (step == ReadStep::End || step == ReadStep::Full)
            return nullptr;
        if (step != ReadStep::Ready)
            m_run.samples.clear();
    }
    const int64_t count = std::min(m_run.length() - m_taken, kLongestFrame);
    const size_t bytes = size_t(count * m_run.channels) * sizeof(float);
    auto frame = std::make_unique<OrvFrame>();
    frame->owned.resize(bytes);
    std::memcpy(frame->owned.data(), m_run.samples.data() + m_taken * m_run.channels, bytes);
    frame->samples = frame->owned.data();
    frame->sampleRate = m_reader.rate();
    frame->channels = m_run.channels;
    frame->sampleFormat = OrvSampleFloat;
    frame->sampleCount = int(count);
    frame->time = av_rescale(m_run.position + m_taken, kSecond, m_reader.rate());
    m_taken += count;
    m_position = m_run.position + m_taken;
    frame->duration = av_rescale(m_position, kSecond, m_reader.rate()) - frame->time;
    return frame;
}
