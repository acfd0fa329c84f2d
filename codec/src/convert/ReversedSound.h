#pragma once

#include "JobControl.h"
#include "SoundSource.h"
#include "TimeRange.h"

/// The sound of a range backwards, with positions mirrored within it. Works from the end, in
/// stretches of some seconds.
class ReversedSound : public SoundSource
{
public:
    /// When the sound of a source ends, or `limit` when that comes first; 0 without any.
    static int64_t endOf(SoundSource &source, int64_t guess, int64_t limit, JobControl &control);

    ReversedSound(std::unique_ptr<SoundSource> source, const TimeRange &range);

    void aim(int64_t) override {}
    ReadStep next(SoundRun &run) override;
    bool hasFailed() const override { return m_source->hasFailed(); }

private:
    void beginStretch();
    void collect();
    void endStretch();

    const std::unique_ptr<SoundSource> m_source;

    // In samples of the input.
    const int64_t m_start;
    const int64_t m_end;
    int64_t m_border;     // the stretch ends here; all that is later has been taken
    int64_t m_aimed = 0;  // where it was begun

    std::vector<SoundRun> m_kept;  // in the order of the input
    bool m_isCollecting = false;
};
