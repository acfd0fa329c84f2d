#include "StreamEncoder.h"

#include <utility>

AVCodecContext *StreamEncoder::prepare(const AVCodec *encoder)
{
    m_packet.reset(av_packet_alloc());
    m_codec.reset(encoder && m_packet ? avcodec_alloc_context3(encoder) : nullptr);
    if (!m_codec)
        return nullptr;
    m_codec->thread_count = 0;
    if (m_muxer.container().keepsHeadersApart())
        m_codec->flags |= AV_CODEC_FLAG_GLOBAL_HEADER;
    return m_codec.get();
}

bool StreamEncoder::open(uint32_t tag)
{
    if (avcodec_open2(m_codec.get(), nullptr, nullptr) < 0)
        return false;
    AVStream *stream = m_muxer.addStream();
    if (!stream || avcodec_parameters_from_context(stream->codecpar, m_codec.get()) < 0 ||
        !m_muxer.container().holds(*stream->codecpar))
        return false;
    m_stream = stream->index;
    stream->time_base = m_codec->time_base;
    stream->avg_frame_rate = m_codec->framerate;
    stream->sample_aspect_ratio = m_codec->sample_aspect_ratio;
    if (m_muxer.container().knowsTag(tag, m_codec->codec_id))
        stream->codecpar->codec_tag = tag;
    return true;
}

bool StreamEncoder::write(const AVFrame &frame, int64_t duration)
{
    if (duration > 0)
        m_durations[frame.pts] = duration;
    int result = avcodec_send_frame(m_codec.get(), &frame);
    if (result < 0)
        return false;
    while (result >= 0)
        result = passPacket();
    return result == AVERROR(EAGAIN);
}

StreamEncoder::Drained StreamEncoder::drain()
{
    if (!std::exchange(m_isDraining, true) && avcodec_send_frame(m_codec.get(), nullptr) < 0)
        return Drained::Failed;
    const int result = passPacket();
    return result >= 0             ? Drained::Partly
           : result == AVERROR_EOF ? Drained::Wholly
                                   : Drained::Failed;
}

/// Answers as avcodec_receive_packet does.
int StreamEncoder::passPacket()
{
    const int result = avcodec_receive_packet(m_codec.get(), m_packet.get());
    if (result < 0)
        return result;
    if (const auto known = m_durations.extract(m_packet->pts))
        m_packet->duration = known.mapped();
    return m_muxer.write(*m_packet, m_stream, m_codec->time_base) ? 0 : AVERROR(EIO);
}
