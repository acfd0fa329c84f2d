#include "ReversedSound.h"

namespace {

constexpr int kStretchSeconds = 10;

/// Last sample first, the channels of each in their order.
void turnAround(SoundRun &run)
{
    std::reverse(run.samples.begin(), run.samples.end());
    for (auto sample = run.samples.begin(); sample != run.samples.end(); sample += run.channels)
        std::reverse(sample, sample + run.channels);
}

}  // namespace

int64_t ReversedSound::endOf(SoundSource &source, int64_t guess, int64_t limit, JobControl &control)
{
    const int rate = source.facts().shape.rate;
    for (int64_t back = kSecond;; back *= 8) {
        source.aim(std::max<int64_t>(guess - back, 0));
        int64_t end = 0;
        SoundRun run;
        for (ReadStep step = ReadStep::Working;
             step != ReadStep::End && end < limit && control.proceed();) {
            step = source.next(run);
            if (step == ReadStep::Ready)
                end = av_rescale(run.end(), kSecond, rate);
        }
        if (end > 0 || back >= guess)
            return std::min(end, limit);
    }
}

ReversedSound::ReversedSound(std::unique_ptr<SoundSource> source, const TimeRange &range)
    : m_source(std::move(source))
    , m_start(av_rescale(range.start, m_source->facts().shape.rate, kSecond))
    , m_end(av_rescale(range.end, m_source->facts().shape.rate, kSecond))
    , m_border(m_end)
{
    m_facts = m_source->facts();
}

ReadStep ReversedSound::next(SoundRun &run)
{
    if (!m_isCollecting && m_kept.empty()) {
        if (m_border <= m_start || hasFailed())
            return ReadStep::End;
        beginStretch();
    }
    if (m_isCollecting) {
        collect();
        return ReadStep::Working;
    }
    run = std::move(m_kept.back());
    m_kept.pop_back();
    turnAround(run);
    run.position = m_start + m_end - run.end();
    return ReadStep::Ready;
}

void ReversedSound::beginStretch()
{
    const int rate = m_facts.shape.rate;
    m_aimed = std::max(m_border - int64_t(kStretchSeconds) * rate, m_start);
    m_source->aim(av_rescale(m_aimed, kSecond, rate));
    m_isCollecting = true;
}

// Each stretch counts its samples from one timestamp, which may be rounded. Cut by position, two
// would overlap or leave a hole, and click; so a stretch begins with a whole run, and the next ends
// with the run that ends about there.

void ReversedSound::collect()
{
    SoundRun run;
    const ReadStep step = m_source->next(run);
    if (step == ReadStep::Working)
        return;
    if (step != ReadStep::Ready || run.position >= m_border)
        return endStretch();
    const int64_t blur = m_border == m_end ? 0 : 2 * m_facts.blur;
    const bool isLast = run.end() >= m_border - blur;
    if (run.end() > m_border + blur)
        run.samples.resize(size_t(m_border - run.position) * size_t(run.channels));
    m_kept.push_back(std::move(run));
    if (isLast)
        endStretch();
}

void ReversedSound::endStretch()
{
    m_isCollecting = false;
    const int64_t before = m_border;
    m_border = m_aimed;
    if (m_aimed == m_start || m_kept.size() < 2)
        return;
    const int64_t second = m_kept[1].position;
    if (second > m_aimed && second < before) {
        m_kept.erase(m_kept.begin());  // the aim has cut it
        m_border = second;
    }
}
