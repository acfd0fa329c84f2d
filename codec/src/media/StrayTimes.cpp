#include "StrayTimes.h"

#include <algorithm>
#include <cstring>

namespace {

constexpr int64_t kSecond = 1000000;
constexpr int64_t kLeap = kSecond;            // of pictures; a shorter wait does little harm
constexpr int64_t kSoundLeap = 30000;         // smaller ones are rounded timestamps
constexpr int64_t kLongestRun = 6 * kSecond;  // one stamp may count for a whole Matroska cluster
constexpr int64_t kLongestSlip = kSecond * 3 / 2;  // of sound by less than a leap: it may be a cut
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

bool isSound(const AVFormatContext &format, const AVPacket &packet)
{
    return format.streams[packet.stream_index]->codecpar->codec_type == AVMEDIA_TYPE_AUDIO;
}

int64_t lengthOf(const AVFormatContext &format, const AVPacket &packet)
{
    const int64_t length = av_rescale_q(
        packet.duration, format.streams[packet.stream_index]->time_base, {1, int(kSecond)});
    return std::clamp<int64_t>(length, 0, kLongestRun);  // it may be damaged, too
}

/// Damaged times may be so far apart that their difference does not fit.
bool isLater(int64_t time, int64_t than, int64_t by)
{
    return av_sat_sub64(time, than) > by;
}

int64_t distance(int64_t one, int64_t other)
{
    return av_sat_sub64(std::max(one, other), std::min(one, other));
}

int64_t startOf(const AVFormatContext &format)
{
    return format.start_time == AV_NOPTS_VALUE ? 0 : format.start_time;
}

/// Of a slide show, the opening sees too few pictures to know.
bool isCodedInOrder(const AVStream &stream)
{
    const bool isSlideShow = stream.avg_frame_rate.num > 0 && av_q2d(stream.avg_frame_rate) < 1;
    return stream.codecpar->video_delay == 0 && !isSlideShow;
}

bool isBeyondTheEnd(const AVFormatContext &format, int64_t time)
{
    return format.duration > 0 &&
           format.duration_estimation_method != AVFMT_DURATION_FROM_BITRATE &&
           isLater(time, av_sat_add64(startOf(format), format.duration), kLeap);
}

}  // namespace

void StrayTimes::restart(int64_t time)
{
    *this = {};
    m_start = time;
}

int64_t StrayTimes::findStart(const AVFormatContext &format, const Read &source)
{
    int64_t earliest = m_start;
    for (size_t i = 0; i <= kMostReordered && reaches(i, source); ++i) {
        const int64_t time = timeOf(format, *m_ahead[i]);
        if (time != AV_NOPTS_VALUE)
            earliest = std::min(earliest, time);
    }
    // The damaged packet comes right before the others.
    if (isLater(m_start, earliest, kLeap))
        m_start = av_sat_sub64(earliest, lengthOf(format, *m_ahead.front()));
    return m_start;
}

bool StrayTimes::read(const AVFormatContext &format, const Read &source, AVPacket *packet)
{
    if (!reaches(0, source))
        return false;
    // Only at the start of the medium is it known where the first sound belongs: a seek may lead to
    // any place near the time.
    m_courses.resize(format.nb_streams, {m_start, m_start <= startOf(format)});
    AVPacket &first = *m_ahead.front();
    Course &course = m_courses[size_t(first.stream_index)];
    if (course.isMiscounted)
        countSamples(format, course, first);
    else
        mendFirst(format, source, course);
    m_aheadBytes -= first.size;
    av_packet_move_ref(packet, m_ahead.front().get());
    m_ahead.pop_front();
    return true;
}

void StrayTimes::mendFirst(const AVFormatContext &format, const Read &source, Course &course)
{
    AVPacket &first = *m_ahead.front();
    const bool sound = isSound(format, first);
    if (sound)
        fillPatch(format, course, first);
    const int64_t time = timeOf(format, first);
    size_t strays = 0;
    if (time != AV_NOPTS_VALUE)
        strays = sound && course.isKnown ? straySound(format, source, course)
                                         : strayPictures(format, source, course.time);
    for (size_t i = 0; i < strays; ++i) {
        if (m_ahead[i]->stream_index == first.stream_index)
            m_ahead[i]->pts = m_ahead[i]->dts = AV_NOPTS_VALUE;
    }
    if (time != AV_NOPTS_VALUE && strays == 0) {
        course.time = time;
        course.isKnown = lengthOf(format, first) > 0;
    }
    if (sound) {
        course.time = av_sat_add64(course.time, lengthOf(format, first));
        course.isMiscounted = countsUnevenBytes(format, source);
    }
}

/// Old AVI files have sound of variable rate under a header that states a constant one. Their times
/// count bytes and run seconds away from the samples, which are in step with the pictures.
bool StrayTimes::countsUnevenBytes(const AVFormatContext &format, const Read &source)
{
    const int stream = m_ahead.front()->stream_index;
    const auto isOdd = [](const AVPacket &packet) {
        return std::abs(packet.size - packet.duration) > 2;  // both are rounded
    };
    const bool countsBytes = std::strcmp(format.iformat->name, "avi") == 0 &&
                             format.streams[stream]->codecpar->block_align == 1;
    if (!countsBytes || !isOdd(*m_ahead.front()))
        return false;
    // Damage, too, makes odd packets, but only a few.
    constexpr int kLookedAt = 64;
    int count = 0;
    int odd = 0;
    for (size_t i = 0; count < kLookedAt && reaches(i, source); ++i) {
        if (m_ahead[i]->stream_index != stream)
            continue;
        ++count;
        odd += isOdd(*m_ahead[i]);
    }
    return odd > count / 8;
}

void StrayTimes::countSamples(const AVFormatContext &format, Course &course, AVPacket &packet)
{
    const AVStream &stream = *format.streams[packet.stream_index];
    const AVCodecParameters &codec = *stream.codecpar;
    packet.pts = packet.dts = av_rescale_q(course.time, {1, int(kSecond)}, stream.time_base);
    // The duration of a packet is rounded down, by seconds in an hour.
    course.time += codec.frame_size > 0 && codec.sample_rate > 0
                       ? av_rescale(codec.frame_size, kSecond, codec.sample_rate)
                       : lengthOf(format, packet);
}

/// Some old films have empty sound packets. The demuxer of Ogg takes one for as long as the packet
/// before and counts back from the end of a page, so only the first time in a page is not too
/// early.
void StrayTimes::fillPatch(const AVFormatContext &format, Course &course, AVPacket &packet)
{
    const bool isEmpty = packet.size == 0;
    course.isPatchy = course.isPatchy || isEmpty;
    const int64_t time = timeOf(format, packet);
    if (!course.isPatchy || time == AV_NOPTS_VALUE)
        return;
    if (!course.isKnown || isLater(time, course.time, kSoundLeap)) {
        course.hasMoved = isEmpty;  // the next sound has to be told
        return;
    }
    packet.pts = packet.dts = AV_NOPTS_VALUE;
    if (course.hasMoved && !isEmpty) {
        packet.pts = packet.dts = av_rescale_q(course.time, {1, int(kSecond)},
                                               format.streams[packet.stream_index]->time_base);
        course.hasMoved = false;
    }
}

/// How far into the waiting packets the stream of the first one is astray; 0 when its time is real.
size_t StrayTimes::strayPictures(const AVFormatContext &format, const Read &source, int64_t latest)
{
    const int stream = m_ahead.front()->stream_index;
    const int64_t leap = timeOf(format, *m_ahead.front());
    if (!isLater(leap, latest, kLeap))
        return 0;
    size_t run = 1;
    int returned = 0;  // packets since the run that lie before it
    for (size_t i = 1; reaches(i, source); ++i) {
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

/// The same for sound. It is coded in order and its packets say how long they are, so the first one
/// back on course tells, and small leaps in either direction show, too.
size_t StrayTimes::straySound(const AVFormatContext &format, const Read &source,
                              const Course &course)
{
    const int stream = m_ahead.front()->stream_index;
    const int64_t leap = timeOf(format, *m_ahead.front());
    int64_t expected = course.time;
    const int64_t error = distance(leap, expected);
    if (error <= kSoundLeap || course.isPatchy)
        return 0;
    const int64_t longest = error > kLeap ? kLongestRun : kLongestSlip;
    int64_t run = 0;
    for (size_t i = 0; reaches(i, source); ++i) {
        const int64_t time = timeOf(format, *m_ahead[i]);
        if (m_ahead[i]->stream_index != stream)
            continue;
        if (time != AV_NOPTS_VALUE && distance(time, expected) < error / 2)
            return i;
        const int64_t length = lengthOf(format, *m_ahead[i]);
        expected = av_sat_add64(expected, length);
        run += length;
        if (run > longest || isLater(time, leap, kLongestRun))
            return 0;
    }
    return isBeyondTheEnd(format, leap) ? m_ahead.size() : 0;
}

/// Reads ahead until there are more packets than that.
bool StrayTimes::reaches(size_t index, const Read &source)
{
    if (index < m_ahead.size())
        return true;
    PacketPointer packet(av_packet_alloc());
    if (m_aheadBytes >= kMostBytes || !packet || !source(packet.get()))
        return false;
    m_aheadBytes += packet->size;
    m_ahead.push_back(std::move(packet));
    return true;
}
