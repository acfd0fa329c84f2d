#include "MediaInput.h"

#include <algorithm>

extern "C" {
#include <libavutil/parseutils.h>
}

namespace {

constexpr AVRational kMicroseconds{1, 1000000};
constexpr int64_t kLateStart = 250000;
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
    if (m_jumps.any())
        return m_jumps.end() - m_origin;
    if (m_measured > 0)
        return m_measured;
    return m_format && m_format->duration > 0 ? m_format->duration : 0;
}

/// Many containers state the time at which the last of their packets ends, be it that of an endless
/// subtitle or one with a damaged stamp, and count from 0 even when the first comes much later.
bool MediaInput::durationInDoubt() const
{
    if (duration() == 0 || (m_format->iformat->flags & AVFMT_TS_DISCONT) ||
        m_format->duration_estimation_method == AVFMT_DURATION_FROM_BITRATE)
        return false;
    const bool subtitled =
        std::any_of(m_format->streams, m_format->streams + m_format->nb_streams, [](AVStream *one) {
            return one->codecpar->codec_type == AVMEDIA_TYPE_SUBTITLE;
        });
    const auto disagrees = [this, subtitled](int index) {
        if (index < 0)
            return false;
        const int64_t length = statedLength(stream(index));
        return length > 0 ? duration() - length > kFarApart : subtitled;
    };
    return m_origin > kLateStart || disagrees(m_video) || disagrees(m_audio);
}

/// By the packets from the last key frame on; 0 when they tell nothing better than the container.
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
        // So near the stated end a damaged stamp is no leap; it shows by what comes after it.
        // But pictures are coded out of order, and those of a slide show lie far apart.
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
