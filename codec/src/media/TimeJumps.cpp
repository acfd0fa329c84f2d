#include "TimeJumps.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

namespace {

constexpr AVRational kMicroseconds{1, 1000000};
constexpr int64_t kSecond = 1000000;
constexpr int64_t kLeapAhead = 10 * kSecond;  // a shorter gap may be one
constexpr int64_t kFallBack = kSecond / 10;   // timestamps of one stream never run backwards
constexpr int kPlaces = 24;                   // looked at first
constexpr int kMostPackets = 500;             // until one of the right stream comes

int64_t timeOf(const AVPacket &packet, const AVStream &stream)
{
    const int64_t timestamp = packet.dts != AV_NOPTS_VALUE ? packet.dts : packet.pts;
    return timestamp == AV_NOPTS_VALUE ? AV_NOPTS_VALUE
                                       : av_rescale_q(timestamp, stream.time_base, kMicroseconds);
}

bool isJump(int64_t difference)
{
    return difference > kLeapAhead || difference < -kFallBack;
}

}  // namespace

bool TimeJumps::isLikely(AVFormatContext &format, int reference, const Read &read)
{
    if (!format.pb || !(format.pb->seekable & AVIO_SEEKABLE_NORMAL))
        return false;
    const int64_t size = avio_size(format.pb);
    const PacketPointer packet(av_packet_alloc());
    std::vector<int64_t> times;
    for (int i = 0; i < kPlaces && packet; ++i) {
        if (av_seek_frame(&format, -1, size / kPlaces * i, AVSEEK_FLAG_BYTE) < 0)
            return false;
        int64_t time = AV_NOPTS_VALUE;
        for (int count = 0; count < kMostPackets && time == AV_NOPTS_VALUE; ++count) {
            if (!read(packet.get()))
                break;
            if (packet->stream_index == reference)
                time = timeOf(*packet, *format.streams[reference]);
            av_packet_unref(packet.get());
        }
        if (time != AV_NOPTS_VALUE)
            times.push_back(time);
    }
    if (times.size() < 3)
        return false;
    std::vector<int64_t> ways;
    for (size_t i = 1; i < times.size(); ++i)
        ways.push_back(times[i] - times[i - 1]);
    std::sort(ways.begin(), ways.end());
    // The places lie equally far apart, so the bit rate alone does not make such a difference.
    return ways.front() < -kFallBack || times.back() - times.front() <= kFallBack ||
           ways.back() > 4 * ways[ways.size() / 2] + kLeapAhead;
}

void TimeJumps::find(const AVFormatContext &format, int reference, const Read &read)
{
    *this = {};
    m_shifts = {0};
    m_now = format.start_time;
    m_lines.resize(format.nb_streams);
    const PacketPointer packet(av_packet_alloc());
    while (packet && read(packet.get())) {
        const int index = packet->stream_index;
        if (index < int(m_lines.size()))
            add(*packet, *format.streams[index], index == reference);
        av_packet_unref(packet.get());
    }
    for (Line &line : m_lines) {
        line.piece = 0;
        m_end = std::max(m_end, line.expected);
    }
}

void TimeJumps::add(const AVPacket &packet, const AVStream &stream, bool reference)
{
    const int64_t raw = timeOf(packet, stream);
    const bool measured = stream.codecpar->codec_type == AVMEDIA_TYPE_VIDEO ||
                          stream.codecpar->codec_type == AVMEDIA_TYPE_AUDIO;
    if (raw == AV_NOPTS_VALUE || !measured)
        return;
    Line &line = m_lines[size_t(packet.stream_index)];
    line.place = std::max(line.place, packet.pos);
    if (!line.begun)
        line.expected = m_now == AV_NOPTS_VALUE ? raw : m_now;
    const int64_t difference = raw + m_shifts[line.piece] - line.expected;
    // A stream begins near the others, but not in step with them.
    if (difference > kSecond || difference < (line.begun ? -kFallBack : -kLeapAhead)) {
        line.piece = pieceAfterBreak(line, raw);
        line.borders.push_back({line.place, line.piece});
    }
    const int64_t time = raw + m_shifts[line.piece];
    const int64_t length = av_rescale_q(packet.duration, stream.time_base, kMicroseconds);
    line.expected = time + length;
    if (line.left)
        line.left->expected += length;
    line.begun = true;
    m_now = time;
    if (reference && (packet.flags & AV_PKT_FLAG_KEY) && packet.pos >= 0 &&
        (m_keys.empty() || time > m_keys.back().time + kSecond / 2))
        m_keys.push_back({time, packet.pos});
}

size_t TimeJumps::pieceAfterBreak(Line &line, int64_t raw)
{
    // After a damaged stamp the stream is back on its course; nothing was cut there.
    const std::optional<Course> left = std::exchange(line.left, std::nullopt);
    if (left && std::abs(raw + m_shifts[left->piece] - left->expected) < kSecond / 2)
        return left->piece;
    line.left = Course{line.piece, line.expected};
    if (!isJump(raw + m_shifts[line.piece] - line.expected))
        return line.piece;
    // Another stream may have come to the new piece before; they must keep in step.
    for (size_t piece = line.piece + 1; piece < m_shifts.size(); ++piece) {
        if (std::abs(raw + m_shifts[piece] - line.expected) < kLeapAhead)
            return piece;
    }
    m_shifts.push_back(line.expected - raw);
    return m_shifts.size() - 1;
}

void TimeJumps::mend(AVPacket &packet, const AVStream &stream)
{
    if (!any() || packet.stream_index >= int(m_lines.size()))
        return;
    Line &line = m_lines[size_t(packet.stream_index)];
    if (packet.pos >= 0) {
        const auto next = std::upper_bound(
            line.borders.begin(), line.borders.end(), packet.pos,
            [](int64_t place, const Border &border) { return place < border.place; });
        line.piece = next == line.borders.begin() ? 0 : std::prev(next)->piece;
    }
    const int64_t shift = av_rescale_q(m_shifts[line.piece], kMicroseconds, stream.time_base);
    if (packet.pts != AV_NOPTS_VALUE)
        packet.pts += shift;
    if (packet.dts != AV_NOPTS_VALUE)
        packet.dts += shift;
}

int64_t TimeJumps::placeOf(int64_t time) const
{
    const auto next =
        std::upper_bound(m_keys.begin(), m_keys.end(), time,
                         [](int64_t time, const Key &key) { return time < key.time; });
    return next == m_keys.begin() ? 0 : std::prev(next)->place;
}
