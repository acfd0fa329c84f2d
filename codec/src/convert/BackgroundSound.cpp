#include "BackgroundSound.h"

#include "InputAddress.h"

bool BackgroundSound::open(const JobControl &control)
{
    const auto openSource = [&] {
        m_source = MediumSound::open(InputAddress{*m_settings.source, {}}.open(control));
        return m_source != nullptr;
    };
    // Anew after the trial: not every container finds its very first sample again.
    return openSource() && m_source->decodes() && openSource();
}

bool BackgroundSound::readOn(const SoundShape &shape)
{
    if (!m_feed && !m_feed.emplace(*m_source, TimeRange()).open(m_settings.effects, shape))
        return false;
    const size_t waiting = m_waiting.size();
    const ReadStep step = m_feed->next(m_waiting);
    m_roundGaveSamples = m_roundGaveSamples || m_waiting.size() > waiting;
    if (step != ReadStep::End)
        return true;
    if (m_feed->hasFailed())
        return false;
    m_hasEnded = !m_settings.repeats || !m_roundGaveSamples;
    m_roundGaveSamples = false;
    m_feed.reset();
    return true;
}

bool BackgroundSound::addTo(std::vector<float> &samples, const SoundShape &shape)
{
    while (m_waiting.size() < samples.size() && !m_hasEnded) {
        if (!readOn(shape))
            return false;
    }
    const auto end = m_waiting.begin() + ptrdiff_t(std::min(m_waiting.size(), samples.size()));
    std::transform(m_waiting.begin(), end, samples.begin(), samples.begin(), std::plus<>());
    m_waiting.erase(m_waiting.begin(), end);
    return true;
}
