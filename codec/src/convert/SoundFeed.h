#pragma once

#include "ConvertSettings.h"
#include "FilterChain.h"
#include "SoundSource.h"
#include "TimeRange.h"

/// A stretch of a source as sound for the output: from the exact start on, gaps filled with
/// silence, with the effects, and as long as stretch and speed say to the sample. That is what
/// keeps it in step with the pictures, whose times are worked out on their own.
class SoundFeed
{
public:
    /// The source outlives the feed.
    SoundFeed(SoundSource &source, const TimeRange &range);

    [[nodiscard]] bool open(const SoundEffects &effects, const SoundShape &output);

    /// Appends some samples, or none; also with `End`.
    ReadStep next(std::vector<float> &samples);

    bool hasFailed() const { return m_filters.hasFailed() || m_source.hasFailed(); }

    /// The source had something in the stretch or after it.
    bool hasSound() const { return m_position > m_start; }

private:
    void addTempo(int64_t numerator, int64_t denominator);
    void feedRun(std::vector<float> &samples);
    void feed(const float *input, int64_t count, std::vector<float> &samples);
    void collect(std::vector<float> &samples);
    void finish(std::vector<float> &samples);

    SoundSource &m_source;
    const SoundShape m_input;
    SoundShape m_output;
    FilterChain m_filters;
    int m_speed = 100;
    int m_playedRate = 0;  // at which the filters take the input to be; the pitch goes with it

    // In samples of the input.
    const int64_t m_start;
    const int64_t m_end;
    int64_t m_position;  // up to which the filters were fed

    SoundRun m_run;            // taken and not yet fed
    bool m_followsOn = false;  // the last thing fed was a run, not silence
    int64_t m_given = 0;       // samples of the output
};
