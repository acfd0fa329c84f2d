#include "SoundFeed.h"

#include <cmath>
#include <cstring>

namespace {

constexpr int kJitter = 100;  // 1/100 s: a run that near its place follows on directly

}  // namespace

SoundFeed::SoundFeed(SoundSource &source, const TimeRange &range)
    : m_source(source)
    , m_input(source.facts().shape)
    , m_start(av_rescale(range.start, m_input.rate, kSecond))
    , m_end(av_rescale(range.end, m_input.rate, kSecond))
    , m_position(m_start)
{
    source.aim(range.start);
}

bool SoundFeed::open(const SoundEffects &effects, const SoundShape &output)
{
    m_output = output;
    m_speed = effects.speed;
    const double pitch = effects.pitch / 100.0 * (effects.speedKeepsPitch ? 1 : m_speed / 100.0);
    m_playedRate = int(std::max(std::lround(m_input.rate * std::clamp(pitch, 0.1, 10.0)), 1L));
    m_filters.beginSound(m_playedRate, m_input.layout);
    const std::vector<FilterChain::Option> format = {
        {"sample_fmts", "flt"},
        {"sample_rates", output.rate},
        {"channel_layouts", layoutName(output.layout).c_str()}};
    if (m_playedRate != output.rate ||
        av_channel_layout_compare(&m_input.layout, &output.layout) != 0) {
        // Float samples are otherwise mixed down without regard to how loud the sum gets.
        m_filters.add("aresample", {{"rematrix_maxval", 1}});
        m_filters.add("aformat", format);
    }
    addTempo(int64_t(m_speed) * m_input.rate, int64_t(100) * m_playedRate);
    for (const SoundEffects::Band &band : effects.bands) {
        if (band.gain == 0 || band.frequency < 1 || band.frequency >= output.rate / 2)
            continue;
        m_filters.add("equalizer", {{"frequency", std::lround(band.frequency * 100), 100},
                                    {"gain", std::lround(band.gain * 100), 100},
                                    {"width_type", "o"},
                                    {"width", 1}});
    }
    if (effects.volume != 100)
        m_filters.add("volume", {{"volume", effects.volume, 100}});
    if (!m_filters.isEmpty())
        m_filters.add("aformat", format);
    return m_filters.open();
}

/// One filter does well from half to double speed.
void SoundFeed::addTempo(int64_t numerator, int64_t denominator)
{
    for (; numerator > 2 * denominator; denominator *= 2)
        m_filters.add("atempo", {{"tempo", 2}});
    for (; 2 * numerator < denominator; numerator *= 2)
        m_filters.add("atempo", {{"tempo", 1, 2}});
    if (numerator != denominator)
        m_filters.add("atempo", {{"tempo", numerator, denominator}});
}

ReadStep SoundFeed::next(std::vector<float> &samples)
{
    ReadStep step = m_position < m_end && !m_filters.hasFailed() ? ReadStep::Ready : ReadStep::End;
    if (step == ReadStep::Ready && m_run.samples.empty())
        step = m_source.next(m_run);
    if (step == ReadStep::Ready)
        feedRun(samples);
    else if (step == ReadStep::End)
        finish(samples);
    return step;
}

void SoundFeed::feedRun(std::vector<float> &samples)
{
    int64_t gap = m_run.position - m_position;
    if (m_followsOn && std::abs(gap) <= m_input.rate / kJitter)
        gap = 0;
    if (gap > 0) {
        feed(nullptr, std::min({gap, kSilenceStep, m_end - m_position}), samples);
        m_followsOn = false;
        return;
    }
    const int64_t count = std::min(m_run.length() + gap, m_end - m_position);
    if (count > 0) {
        feed(m_run.samples.data() - gap * m_run.channels, count, samples);
        m_followsOn = true;
    }
    m_run.samples.clear();
}

/// Null feeds silence.
void SoundFeed::feed(const float *input, int64_t count, std::vector<float> &samples)
{
    FramePointer frame(av_frame_alloc());
    if (!frame)
        throw std::bad_alloc();
    frame->format = AV_SAMPLE_FMT_FLT;
    frame->ch_layout = m_input.layout;
    frame->sample_rate = m_playedRate;
    frame->nb_samples = int(count);
    frame->pts = m_position - m_start;
    if (av_frame_get_buffer(frame.get(), 0) < 0)
        throw std::bad_alloc();
    const size_t size = size_t(count) * size_t(m_input.channels()) * sizeof(float);
    if (input)
        std::memcpy(frame->data[0], input, size);
    else
        std::memset(frame->data[0], 0, size);
    m_position += count;
    if (m_filters.push(std::move(frame)))
        collect(samples);
}

void SoundFeed::collect(std::vector<float> &samples)
{
    while (const FramePointer frame = m_filters.pull()) {
        const auto first = reinterpret_cast<const float *>(frame->data[0]);
        samples.insert(samples.end(), first, first + frame->nb_samples * m_output.channels());
        m_given += frame->nb_samples;
    }
}

/// Filters that change the speed end some milliseconds early or late.
void SoundFeed::finish(std::vector<float> &samples)
{
    const auto before = int64_t(samples.size());
    if (hasSound() && m_filters.push(nullptr))
        collect(samples);
    if (m_filters.hasFailed())
        return;
    const int64_t due = av_rescale(m_position - m_start, int64_t(m_output.rate) * 100,
                                   int64_t(m_input.rate) * m_speed);
    const int64_t size = int64_t(samples.size()) + (due - m_given) * m_output.channels();
    samples.resize(size_t(std::max(size, before)));
}
