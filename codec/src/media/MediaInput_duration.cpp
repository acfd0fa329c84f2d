#include "MediaInput.h"

#include <algorithm>

extern "C" {
#include <libavutil/parseutils.h>
}

namespace {

constexpr AVRational kMicroseconds{1, 1000000};
constexpr int64_t kLateStart = 250000;  // an earlier one hardly makes the duration wrong
constexpr int64_t kFarApart = 5000000;  // the ends of picture and sound seldom meet exactly

/// What the container says of one stream; 0 when nothing.
int64_t statedLength(const AVStream &stream)
{
    if (stream.duration > 0)
        return av_rescale_q(stream.duration, stream.time_base, kMicroseconds);
    const AVDictionaryEntry *tag =
        av_dict_get(stream.metadata, "DURATION", nullptr, AV_DICT_IGNORE_SUFFIX);
    int64_t length = 0;
    return tag && av_parse_time(&length, tag->value, 1) >= 0 ? std::max<int64_t>(length, 0) : 0;
}

}  // namespace

int64_t MediaInput::duration() const
{
    if (m_measured > 0)
        return m_measured;
    return m_format && m_format->duration > 0 ? m_format->duration : 0;
}

/// Whether the duration that the container states may be too long. Many containers state the latest
/// end of any packet, so a subtitle that stays for hours or a single damaged timestamp makes a
/// short film long. They also count from time 0, where nothing may be yet: times here count from
/// the first packet.
bool MediaInput::durationInDoubt() const
{
    if (duration() == 0 || (m_format->iformat->flags & AVFMT_TS_DISCONT) ||
        m_format->duration_estimation_method == AVFMT_DURATION_FROM_BITRATE)
        return false;
    const bool subtitled =
        std::any_of(m_format->streams, m_format->streams + m_format->nb_streams, [](AVStream *one) {
            return one->codecpar->codec_type == AVMEDIA_TYPE_SUBTITLE;
        });
    // The stream ends long before the stated end. When it does not say where it ends, subtitles are
    // the usual reason for a wrong duration.
    const auto disagrees = [this, subtitled](int index) {
        if (index < 0)
            return false;
        const int64_t length = statedLength(stream(index));
        return length > 0 ? duration() - length > kFarApart : subtitled;
    };
    return m_origin > kLateStart || disagrees(m_video) || disagrees(m_audio);
}

/// Where picture and sound really end, from the packets after the last key frame; 0 when that is
/// not before the stated end, which then holds.
int64_t MediaInput::measureDuration()
{
    const PacketPointer packet(av_packet_alloc());
    if (!packet || !seek(-1, duration()))
        return 0;
    int64_t ends[2] = {};  // of picture and sound
    for (; read(packet.get()); av_packet_unref(packet.get())) {
        const int index = packet->stream_index;
        if (packet->pts == AV_NOPTS_VALUE || (index != m_video && index != m_audio))
            continue;
        const int64_t time = timeOf(index, av_sat_add64(packet->pts, packet->duration));
        int64_t &end = ends[index == m_audio];
        // When a damaged timestamp has made the stated duration, `read` cannot tell it here, close
        // to that end. It shows by a next packet that ends much earlier: then the end so far was
        // wrong. Reordered pictures, too, end before others that were read first, but only by a few
        // times their length, which is much in a slide show.
        const double length = double(packet->duration) * av_q2d(stream(index).time_base) * 1e6;
        const bool wasDamaged =
            double(end) - double(time) > kFarApart + StrayTimes::kMostReordered * length;
        end = wasDamaged ? time : std::max(end, time);
    }
    const int64_t end = std::max(ends[0], ends[1]);
    return end < duration() ? end : 0;
}

int64_t MediaInput::findDuration()
{
    constexpr int64_t kOnePicture = 40000;
    if (duration() > 0 && m_format->duration_estimation_method != AVFMT_DURATION_FROM_BITRATE)
        return duration();
    const int counted = m_video >= 0 ? m_video : m_audio;
    PacketPointer packet(av_packet_alloc());
    int64_t end = 0;
    int64_t lengths = 0;  // of packets that do not say when they are
    while (packet && read(packet.get())) {
        const int index = packet->stream_index;
        const int64_t timestamp = packet->pts != AV_NOPTS_VALUE ? packet->pts : packet->dts;
        if (timestamp == AV_NOPTS_VALUE && index == counted)
            lengths += packet->duration;
        else if (timestamp != AV_NOPTS_VALUE && (index == m_video || index == m_audio))
            end = std::max(end, timeOf(index, timestamp + packet->duration));
        av_packet_unref(packet.get());
    }
    end = std::max(end, av_rescale_q(lengths, stream(counted).time_base, kMicroseconds));
    seek(-1, 0);
    return end > 0 ? end : std::max(duration(), kOnePicture);
}
