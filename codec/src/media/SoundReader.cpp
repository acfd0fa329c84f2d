#include "SoundReader.h"

#include <algorithm>

namespace {

constexpr int64_t Second = 1000000;
constexpr int64_t Preroll = 300000;  // what decoders may need before their sound is right
constexpr int Jitter = 33;           // 1/33 s: smaller gaps are rounded timestamps, not silence

}  // namespace

SoundReader::SoundReader(PacketReader &packets)
    : m_packets(packets)
{
}

bool SoundReader::open(int index, int mostChannels)
{
    const AVStream &stream = m_packets.input().stream(index);
    const AVCodec *decoder = avcodec_find_decoder(stream.codecpar->codec_id);
    m_codec.reset(avcodec_alloc_context3(decoder));
    m_frame.reset(av_frame_alloc());
    if (!decoder || !m_codec || !m_frame ||
        avcodec_parameters_to_context(m_codec.get(), stream.codecpar) < 0)
        return false;
    m_codec->pkt_timebase = stream.time_base;
    if (avcodec_open2(m_codec.get(), decoder, nullptr) < 0)
        return false;
    m_rate = std::clamp(stream.codecpar->sample_rate, 4000, 384000);
    m_channels = std::clamp(stream.codecpar->ch_layout.nb_channels, 1, mostChannels);
    m_stream = index;
    m_packets.want(index, true);
    return true;
}

void SoundReader::aim(int64_t time)
{
    m_target = av_rescale(time, m_rate, Second);
}

void SoundReader::begin()
{
    avcodec_flush_buffers(m_codec.get());
    m_generation = m_packets.generation();
    m_ended = false;
    m_expected = -1;
    m_resampler.reset();
}

ReadStep SoundReader::step(SoundRun &run)
{
    if (m_generation != m_packets.generation())
        begin();
    const int result = avcodec_receive_frame(m_codec.get(), m_frame.get());
    if (result >= 0) {
        receive(run);
        av_frame_unref(m_frame.get());
        return run.samples.empty() ? ReadStep::Working : ReadStep::Ready;
    }
    if (result == AVERROR_EOF || (m_ended && result != AVERROR(EAGAIN)))
        return ReadStep::End;
    if (result != AVERROR(EAGAIN))
        return ReadStep::Working;  // damaged; the next packets may be whole again

    PacketPointer packet;
    switch (m_packets.next(m_stream, packet)) {
    case ReadStep::Working:
        return ReadStep::Working;
    case ReadStep::Full:
        return ReadStep::Full;
    case ReadStep::End:
        if (m_ended)
            return ReadStep::End;
        m_ended = true;
        avcodec_send_packet(m_codec.get(), nullptr);
        return ReadStep::Working;
    case ReadStep::Ready:
        break;
    }
    const MediaInput &input = m_packets.input();
    const bool early = packet->pts != AV_NOPTS_VALUE &&
                       input.timeOf(m_stream, packet->pts + packet->duration) + Preroll <
                           av_rescale(m_target, Second, m_rate);
    if (!early)
        avcodec_send_packet(m_codec.get(), packet.get());
    return ReadStep::Working;
}

bool SoundReader::prepareConversion()
{
    const AVFrame &frame = *m_frame;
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
    run.samples.clear();
    run.channels = m_channels;
    if (m_frame->nb_samples <= 0 || m_frame->sample_rate <= 0 || !prepareConversion())
        return;
    const int room = swr_get_out_samples(m_resampler.get(), m_frame->nb_samples);
    run.samples.resize(size_t(std::max(room, 0)) * size_t(m_channels));
    auto target = reinterpret_cast<uint8_t *>(run.samples.data());
    const int count =
        swr_convert(m_resampler.get(), &target, room,
                    const_cast<const uint8_t **>(m_frame->extended_data), m_frame->nb_samples);
    run.samples.resize(size_t(std::max(count, 0)) * size_t(m_channels));

    const int64_t time = m_packets.input().timeOf(m_stream, m_frame->best_effort_timestamp);
    run.position = time == MediaInput::NoTime ? std::max<int64_t>(m_expected, 0)
                                              : av_rescale(time, m_rate, Second);
    if (m_expected >= 0 && std::abs(run.position - m_expected) < m_rate / Jitter)
        run.position = m_expected;
    m_expected = run.end();

    const int64_t early = std::clamp<int64_t>(m_target - run.position, 0, run.length());
    run.samples.erase(run.samples.begin(), run.samples.begin() + early * m_channels);
    run.position += early;
}
