#include "StreamDecoder.h"

namespace {

/// Not the empty ones of some old films; and decoders take enciphered noise for a damaged picture
/// now and then.
bool isDecodable(const AVPacket &packet)
{
    return (packet.size > 0 || packet.side_data_elems > 0) &&
           !av_packet_get_side_data(&packet, AV_PKT_DATA_ENCRYPTION_INFO, nullptr);
}

}  // namespace

StreamDecoder::StreamDecoder(PacketReader &packets)
    : m_packets(packets)
{
}

bool StreamDecoder::open(int index, int threads)
{
    const AVStream &stream = m_packets.input().stream(index);
    const AVCodec *decoder = avcodec_find_decoder(stream.codecpar->codec_id);
    m_codec.reset(avcodec_alloc_context3(decoder));
    m_frame.reset(av_frame_alloc());
    if (!decoder || !m_codec || !m_frame ||
        avcodec_parameters_to_context(m_codec.get(), stream.codecpar) < 0)
        return false;
    m_codec->pkt_timebase = stream.time_base;
    m_codec->thread_count = threads;
    if (avcodec_open2(m_codec.get(), decoder, nullptr) < 0)
        return false;
    m_stream = index;
    m_packets.want(index, true);
    return true;
}

ReadStep StreamDecoder::step(const std::function<bool(const AVPacket &)> &admits)
{
    if (outdated()) {
        avcodec_flush_buffers(m_codec.get());
        m_generation = m_packets.generation();
        m_ended = false;
    }
    const int result = avcodec_receive_frame(m_codec.get(), m_frame.get());
    if (result >= 0)
        return ReadStep::Ready;
    if (result == AVERROR_EOF || m_ended)
        return ReadStep::End;
    if (result != AVERROR(EAGAIN))
        return ReadStep::Working;  // damaged; the next packets may be whole again

    PacketPointer packet;
    const ReadStep read = m_packets.next(m_stream, packet);
    if (read == ReadStep::Full)
        return ReadStep::Full;
    m_ended = read == ReadStep::End;
    if (m_ended)
        avcodec_send_packet(m_codec.get(), nullptr);
    else if (read == ReadStep::Ready && isDecodable(*packet) && admits(*packet))
        avcodec_send_packet(m_codec.get(), packet.get());
    return ReadStep::Working;
}
