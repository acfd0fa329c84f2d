#pragma once

#include "JobControl.h"
#include "MediumSound.h"
#include "SoundFeed.h"

/// A further sound that plays from the start of the output, once or again and again.
class BackgroundSound
{
public:
    explicit BackgroundSound(const BackgroundSettings &settings)
        : m_settings(settings)
    {
    }

    /// False when the source has no sound that can be decoded.
    [[nodiscard]] bool open(const JobControl &control);

    const SoundSource::Facts &facts() const { return m_source->facts(); }
    bool replacesMedium() const { return !m_settings.isMixed; }

    /// Adds its next samples to these.
    [[nodiscard]] bool addTo(std::vector<float> &samples, const SoundShape &shape);

private:
    bool readOn(const SoundShape &shape);

    const BackgroundSettings m_settings;
    std::unique_ptr<MediumSound> m_source;
    std::optional<SoundFeed> m_feed;  // of one round
    std::vector<float> m_waiting;
    bool m_roundGaveSamples = false;
    bool m_hasEnded = false;
};
