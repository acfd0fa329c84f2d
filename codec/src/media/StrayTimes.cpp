#include "StrayTimes.h"

namespace {

constexpr int64_t kSecond = 1000000;
constexpr int64_t kLeap = kSecond;            // a shorter wait does little harm
constexpr int64_t kLongestRun = 6 * kSecond;  // one stamp may count for a whole Matroska cluster
constexpr int kMostReordered = 16;            // pictures coded after one that shows later
constexpr int64_t kMostBytes = 32 << 20;

/// AV_NOPTS_VALUE for subtitles and data, too, which come at any distance.
int64_t timeOf(const AVFormatContext &format, const AVPacket &packet)
{
    const AVStream &stream = *format.streams[packet.stream_index];
    const AVMediaType type = stream.codecpar->codec_type;
    const int64_t timestamp = packet.pts != AV_NOPTS_VALUE ? packet.pts : packet.dts;
    if (timestamp == AV_NOPTS_VALUE || (type != AVMEDIA_TYPE_VIDEO && type != AVMEDIA_TYPE_AUDIO))
        return AV_NOPTS_VALUE;
    return av_rescale_q(timestamp, stream.time_base, {1, int(kSecond)});
}

/// Damaged times may be so far apart that their difference does not fit.
bool isLater(int64_t time, int64_t than, int64_t by)
{
    return av_sat_sub64(time, than) > by;
}

/// Of a slide show, the opening sees too few pictures to know.
bool isCodedInOrder(const AVStream &stream)
{
    const bool isSlideShow = stream.avg_frame_rate.num > 0 && av_q2d(stream.avg_frame_rate) < 1;
    return stream.codecpar->video_delay == 0 && !isSlideShow;
}

bool isBeyondTheEnd(const AVFormatContext &format, int64_t time)
{
    const int64_t start = format.start_time == AV_NOPTS_VALUE ? 0 : format.start_time;
    return format.duration > 0 &&
           format.duration_estimation_method != AVFMT_DURATION_FROM_BITRATE &&
           isLater(time, av_sat_add64(start, format.duration), kLeap);
}

}  // namespace

void StrayTimes::restart(int64_t time)
{
    *this = {};
    m_start = time;
}

bool StrayTimes::read(const AVFormatContext &format, const Read &source, AVPacket *packet)
{
    if (m_ahead.empty() && !readAhead(source))
        return false;
    m_latest.resize(format.nb_streams, m_start);
    const int stream = m_ahead.front()->stream_index;
    const int64_t time = timeOf(format, *m_ahead.front());
    if (time != AV_NOPTS_VALUE) {
        int64_t &latest = m_latest[size_t(stream)];
        const size_t count = isLater(time, latest, kLeap) ? strayCount(format, source, time) : 0;
        for (size_t i = 0; i < count; ++i) {
            if (m_ahead[i]->stream_index == stream)
                m_ahead[i]->pts = m_ahead[i]->dts = AV_NOPTS_VALUE;
        }
        if (count == 0)
            latest = time;
    }
    m_aheadBytes -= m_ahead.front()->size;
    av_packet_move_ref(packet, m_ahead.front().get());
    m_ahead.pop_front();
    return true;
}

/// How far into the waiting packets the stream of the first one is astray; 0 when its leap is real.
size_t StrayTimes::strayCount(const AVFormatContext &format, const Read &source, int64_t leap)
{
    const int stream = m_ahead.front()->stream_index;
    size_t run = 1;
    int returned = 0;  // packets since the run that lie before it
    for (size_t i = 1; i < m_ahead.size() || (m_aheadBytes < kMostBytes && readAhead(source));
         ++i) {
        const int64_t time = timeOf(format, *m_ahead[i]);
        if (m_ahead[i]->stream_index != stream || time == AV_NOPTS_VALUE)
            continue;
        if (isLater(leap, time, kLeap / 2)) {
            if (++returned > kMostReordered)
                return run;
        } else if (returned > 0 || isLater(time, leap, kLongestRun)) {
            return 0;
        } else {
            run = i + 1;
        }
    }
    const bool inOrder = isCodedInOrder(*format.streams[stream]);
    return (returned > 0 && inOrder) || isBeyondTheEnd(format, leap) ? run : 0;
}

bool StrayTimes::readAhead(const Read &source)
{
    PacketPointer packet(av_packet_alloc());
    if (!packet || !source(packet.get()))
        return false;
    m_aheadBytes += packet->size;
    m_ahead.push_back(std::move(packet));
    return true;
}
