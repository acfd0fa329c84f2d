#include "SoundLane.h"

SoundLane::SoundLane(Clip &clip, OutputWriter &writer, int64_t offset)
    : m_writer(writer)
    , m_encoder(*writer.sound())
    , m_time(offset)
{
    m_hasFailed = clip.sound && !m_feed.emplace(*clip.sound, clip.range)
                                     .open(clip.settings.soundEffects, m_encoder.shape());
}

ReadStep SoundLane::step()
{
    if (m_hasFailed || !m_feed)
        return ReadStep::End;
    m_samples.clear();
    const ReadStep step = m_feed->next(m_samples);
    m_hasFailed = m_feed->hasFailed() || !m_writer.writeSound(m_samples);
    if (!m_samples.empty())
        m_time = av_rescale(m_encoder.position(), kSecond, m_encoder.shape().rate);
    return m_hasFailed ? ReadStep::End : step;
}

ReadStep SoundLane::fill(int64_t until)
{
    const SoundShape &shape = m_encoder.shape();
    const int64_t missing = av_rescale(until, shape.rate, kSecond) - m_encoder.position();
    if (m_hasFailed || missing <= 0)
        return ReadStep::End;
    m_samples.assign(size_t(std::min(missing, kSilenceStep) * shape.channels()), 0.0f);
    m_hasFailed = !m_writer.writeSound(m_samples);
    return m_hasFailed ? ReadStep::End : ReadStep::Ready;
}
