#include "SoundReader.h"

#include <algorithm>
#include <utility>

namespace {

constexpr int kSecond = 1000000;
constexpr int64_t kPreroll = 300000;  // what decoders may need before their sound is right
constexpr int kJitter = 33;           // 1/33 s: timestamps are off by less when nothing is wrong
constexpr int kGap = 10;              // 1/10 s: they swing by less when no sound is missing
constexpr int kRounding = 500;        // 1/500 s: even ones swing by less
constexpr int kShortest = 100;        // 1/100 s: no less than a packet is lost

/// Each piece of a joined Ogg file brings the headers that its sound is decoded by.
bool isHeader(const AVPacket &packet, AVCodecID codec)
{
    return codec == AV_CODEC_ID_VORBIS && packet.size > 0 && packet.data[0] % 2 == 1;
}

}  // namespace

SoundReader::SoundReader(PacketReader &packets)
    : m_packets(packets)
    , m_decoder(packets)
{
}

bool SoundReader::open(int index, int mostChannels, int highestRate)
{
    if (!m_decoder.open(index, 1))
        return false;
    const AVStream &stream = m_packets.input().stream(index);
    m_rate = std::clamp(stream.codecpar->sample_rate, 4000, highestRate);
    m_channels = std::clamp(stream.codecpar->ch_layout.nb_channels, 1, mostChannels);
    return true;
}

void SoundReader::aim(int64_t time)
{
    m_target = av_rescale(time, m_rate, kSecond);
}

ReadStep SoundReader::step(SoundRun &run)
{
    if (m_decoder.outdated()) {
        m_expected = -1;
        m_lag = m_error = m_even = 0;
        m_packetTime = m_packetEnd = 0;
        m_resampler.reset();
    }
    const ReadStep step = m_decoder.step([this](const AVPacket &packet) { return needed(packet); });
    if (step != ReadStep::Ready)
        return step;
    receive(run);
    return run.samples.empty() ? ReadStep::Working : ReadStep::Ready;
}

bool SoundReader::decodes()
{
    constexpr int kConvincing = 8;  // frames in a row
    int sent = 0;
    int lost = 0;  // packets that have given no frame
    int inRow = 0;
    int frames = 0;
    const auto count = [&](const AVPacket &) {
        ++sent;
        if (++lost > 1)
            inRow = 0;
        return true;
    };
    for (ReadStep step = ReadStep::Working; step != ReadStep::End && step != ReadStep::Full;) {
        step = m_decoder.step(count);
        if (step != ReadStep::Ready)
            continue;
        ++frames;
        lost = 0;
        if (++inRow == kConvincing)
            return true;
    }
    return frames > sent / kConvincing;
}

bool SoundReader::needed(const AVPacket &packet)
{
    const MediaInput &input = m_packets.input();
    const int stream = m_decoder.stream();
    m_packetTime = packet.pts != AV_NOPTS_VALUE ? input.timeOf(stream, packet.pts) : m_packetEnd;
    m_packetEnd = av_sat_add64(
        m_packetTime, av_rescale_q(packet.duration, input.stream(stream).time_base, {1, kSecond}));
    return av_sat_add64(m_packetEnd, kPreroll) >= av_rescale(m_target, kSecond, m_rate) ||
           isHeader(packet, input.stream(stream).codecpar->codec_id);
}

bool SoundReader::prepareConversion()
{
    const AVFrame &frame = m_decoder.frame();
    const int channels = frame.ch_layout.nb_channels;
    if (m_resampler && frame.format == m_fromFormat && frame.sample_rate == m_fromRate &&
        channels == m_fromChannels)
        return true;
    m_fromFormat = frame.format;
    m_fromRate = frame.sample_rate;
    m_fromChannels = channels;

    AVChannelLayout from{};
    if (frame.ch_layout.order == AV_CHANNEL_ORDER_UNSPEC)
        av_channel_layout_default(&from, channels);
    else
        av_channel_layout_copy(&from, &frame.ch_layout);
    AVChannelLayout to{};
    if (m_channels == channels)
        av_channel_layout_copy(&to, &from);
    else
        av_channel_layout_default(&to, m_channels);
    SwrContext *resampler = nullptr;
    const bool made =
        swr_alloc_set_opts2(&resampler, &to, AV_SAMPLE_FMT_FLT, m_rate, &from,
                            AVSampleFormat(frame.format), frame.sample_rate, 0, nullptr) >= 0 &&
        swr_init(resampler) >= 0;
    m_resampler.reset(resampler);
    av_channel_layout_uninit(&from);
    av_channel_layout_uninit(&to);
    if (!made)
        m_resampler.reset();
    return made;
}

void SoundReader::receive(SoundRun &run)
{
    const AVFrame &frame = m_decoder.frame();
    run.samples.clear();
    run.channels = m_channels;
    if (frame.nb_samples <= 0 || frame.sample_rate <= 0 || !prepareConversion())
        return;
    const int room = swr_get_out_samples(m_resampler.get(), frame.nb_samples);
    run.samples.resize(size_t(std::max(room, 0)) * size_t(m_channels));
    auto target = reinterpret_cast<uint8_t *>(run.samples.data());
    const int count =
        swr_convert(m_resampler.get(), &target, room,
                    const_cast<const uint8_t **>(frame.extended_data), frame.nb_samples);
    run.samples.resize(size_t(std::max(count, 0)) * size_t(m_channels));

    const int64_t time = m_packets.input().timeOf(m_decoder.stream(), frame.best_effort_timestamp);
    const bool isStamped = time != MediaInput::kNoTime;
    const int64_t stamped = av_rescale(isStamped ? time : m_packetTime, m_rate, kSecond);
    if (m_expected < 0)
        run.position = stamped;
    else
        run.position = isStamped ? placeOf(stamped) : m_expected;
    m_expected = run.end();
    m_even = isStamped ? m_even + run.length() : 0;
    if (isStamped)
        m_error = stamped - run.position;

    const int64_t early = std::clamp<int64_t>(m_target - run.position, 0, run.length());
    run.samples.erase(run.samples.begin(), run.samples.begin() + early * m_channels);
    run.position += early;
}

/// Many recorders stamp sound when it arrives, which swings around the time when it was heard. Its
/// samples follow on each other until the timestamps show that some are missing, or that the clocks
/// of sound and picture run apart. Even timestamps do not swing: a step in them is a gap at once.
int64_t SoundReader::placeOf(int64_t stamped)
{
    const int64_t error = stamped - m_expected;
    const int64_t size = std::abs(error);
    const bool isExact = size <= m_rate / kJitter;
    const int64_t step = std::abs(error - m_error);
    const bool isGap =
        size > m_rate / kGap || (m_even >= m_rate && step > m_rate / kShortest && !isExact);
    if (step > m_rate / kRounding && !isGap)
        m_even = 0;
    // Nobody hears a break before the target, and after a seek the first timestamp may be wrong.
    if (isExact || isGap || m_expected < m_target) {
        m_lag = 0;
        return isExact ? m_expected : stamped;
    }
    if (m_lag == 0 || (error > 0) != (m_lag > 0)) {
        m_lag = error;
        m_lagStart = m_expected;
    } else if (size < std::abs(m_lag)) {
        m_lag = error;
    }
    const bool isLasting = m_expected - m_lagStart >= m_rate / 2;
    return isLasting ? m_expected + std::exchange(m_lag, 0) : m_expected;
}
