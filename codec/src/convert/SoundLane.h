#pragma once

#include "Clip.h"
#include "Lane.h"

/// The sound of a clip, after whatever the output has got so far.
class SoundLane : public Lane
{
public:
    /// The clip begins at `offset` in the output. It need not have sound.
    SoundLane(Clip &clip, OutputWriter &writer, int64_t offset);

    ReadStep step() override;
    int64_t time() const override { return m_time; }
    ReadStep fill(int64_t until) override;
    bool hasFailed() const override { return m_hasFailed; }
    bool hasContent() const override { return m_feed && m_feed->hasSound(); }

private:
    OutputWriter &m_writer;
    const SoundEncoder &m_encoder;
    std::optional<SoundFeed> m_feed;
    std::vector<float> m_samples;  // kept for its memory
    int64_t m_time;
    bool m_hasFailed = false;
};
