#include "VideoReader.h"

#include "FfmpegVersion.h"
#include "Library.h"
#include "PictureMaker.h"

#include <algorithm>

namespace {

constexpr int64_t kSecond = 1000000;
constexpr int64_t kStill = kSecond / 2;       // stands longer than pictures in motion
constexpr int64_t kShortWay = kSecond / 2;    // decoding on costs less than a seek
constexpr int64_t kUnknownWay = 2 * kSecond;  // the same where no index tells the key frames
constexpr int64_t kFirstStepBack = kSecond;   // doubles up to the start
constexpr int64_t kLongestStepBack = 16 * kSecond;

}  // namespace

VideoReader::VideoReader(PacketReader &packets, Watcher watcher)
    : m_packets(packets)
    , m_decoder(packets)
    , m_watcher(std::move(watcher))
{
}

bool VideoReader::open(int stream)
{
    return m_decoder.open(stream, Library::instance().decoderThreads);
}

bool VideoReader::reachable(int64_t time) const
{
    if (!m_last || m_last.time > time || m_decoder.outdated())
        return false;
    const int64_t way = time - m_last.time;
    if (m_decoder.ended() || way <= kShortWay)
        return true;
    if (!m_found && time <= m_target)
        return true;  // it lies on the way that was the best one for a later time
    // Worth it up to any distance while no key frame saves more than a short way; the index may
    // know only the part of the file that was read.
    MediaInput &input = m_packets.input();
    AVStream &stream = input.stream(m_decoder.stream());
    const int64_t timestamp = input.timestampOf(m_decoder.stream(), time);
    const int key = av_index_search_timestamp(&stream, timestamp, AVSEEK_FLAG_BACKWARD);
    const int count = avformat_index_get_entries_count(&stream);
    if (key < 0 || avformat_index_get_entry(&stream, count - 1)->timestamp <= timestamp)
        return way <= kUnknownWay;
    return input.timeOf(m_decoder.stream(), avformat_index_get_entry(&stream, key)->timestamp) <=
           m_last.time + kShortWay;
}

bool VideoReader::aim(int64_t time, bool anew)
{
    const bool onwards = !anew && reachable(time);
    m_target = time;
    m_found = false;
    if (m_latestSent > time)
        m_latestSent = MediaInput::kNoTime;
    m_stepBack = 0;
    if (!onwards)
        startAt(time);
    return !onwards;
}

void VideoReader::startAt(int64_t time)
{
    m_start = std::max<int64_t>(time, 0);
    m_torn = m_keyAwaited = false;
    m_last = {};
    m_following = {};
    m_awaited.clear();
    m_previous = m_latestSent = m_wholeFrom = MediaInput::kNoTime;
    // Some streams mark no key frames; the last tries leave it to the decoder where to begin.
    m_entry = m_start > 0 && m_stepBack < kLongestStepBack ? Entry::KeyAwaited : Entry::Made;
    m_packets.seek(m_decoder.stream(), m_start);
}

void VideoReader::stepBack()
{
    m_stepBack = m_stepBack ? m_stepBack * 2 : kFirstStepBack;
    startAt(m_stepBack > kLongestStepBack ? 0 : m_target - m_stepBack);
}

ReadStep VideoReader::step(Picture &picture)
{
    if (!m_found)
        return search(picture);
    ReadStep result = ReadStep::Ready;
    if (m_following)
        m_last = std::move(m_following);
    else
        result = decode(m_last);
    if (result == ReadStep::Ready)
        picture = m_last;
    else if (result == ReadStep::End)
        picture.leftOut = firstLeftOut(INT64_MAX);
    return result;
}

ReadStep VideoReader::search(Picture &picture)
{
    Picture next = std::move(m_following);
    const ReadStep result = next ? ReadStep::Ready : decode(next);
    if (result == ReadStep::Ready && next.time <= m_target) {
        m_last = std::move(next);
        return ReadStep::Working;
    }
    if (m_entry == Entry::TooLate)
        stepBack();
    if (result == ReadStep::Working || result == ReadStep::Full)
        return result;

    // The end, or a picture after the target.
    m_following = std::move(next);
    if (m_last && m_target >= m_wholeFrom)
        return found(picture);
    if (m_last) {
        // The target came back to pictures that were left out on the way to a later one.
        startAt(m_target);
        return ReadStep::Working;
    }
    if (!m_following && m_packets.input().isBrokenOff())
        return ReadStep::End;  // the picture is where it was looked for
    if (m_start > 0) {
        stepBack();
        return ReadStep::Working;
    }
    if (!m_following)
        return ReadStep::End;
    m_last = std::move(m_following);
    return found(picture);
}

ReadStep VideoReader::found(Picture &picture)
{
    m_found = true;
    picture = m_last;
    return ReadStep::Ready;
}

ReadStep VideoReader::decode(Picture &picture)
{
    const ReadStep step = m_decoder.step([this](const AVPacket &packet) {
        if (!enters(packet))
            return false;
        m_decoder.codec().skip_frame = skippedOf(packet);
        m_awaited.insert(m_packets.input().timeOf(m_decoder.stream(), packet.pts));
        return true;
    });
    if (step == ReadStep::Ready)
        receive(picture);
    return step;
}

/// Pictures come in the order of their times: what should have come before never will. A packet
/// without a time could be any of them, up to the next seek in the file.
int64_t VideoReader::firstLeftOut(int64_t before)
{
    const int64_t first = m_awaited.empty() ? before : *m_awaited.begin();
    m_awaited.erase(m_awaited.upper_bound(MediaInput::kNoTime), m_awaited.upper_bound(before));
    return first < before ? first : INT64_MAX;
}

/// The packets tell much sooner than the decoder that no key frame comes before the target.
bool VideoReader::enters(const AVPacket &packet)
{
    if (m_entry == Entry::KeyAwaited) {
        const int64_t time = m_packets.input().timeOf(m_decoder.stream(), packet.pts);
        if (time > m_target)
            m_entry = Entry::TooLate;
        else if (time == MediaInput::kNoTime || (packet.flags & AV_PKT_FLAG_KEY))
            m_entry = Entry::Made;
    }
    return m_entry == Entry::Made;
}

AVDiscard VideoReader::skippedOf(const AVPacket &packet)
{
    if (m_found)
        return skippedInHurry(packet);

    // On the way to the target only pictures that others are made from have to be decoded. What an
    // edit list cuts off never shows, so it may be later than the last picture that does.
    if (packet.flags & AV_PKT_FLAG_DISCARD)
        return AVDISCARD_NONREF;
    const int64_t time = m_packets.input().timeOf(m_decoder.stream(), packet.pts);
    if (time != MediaInput::kNoTime && time < m_latestSent) {
        m_wholeFrom = std::max(m_wholeFrom, m_latestSent);
        return AVDISCARD_NONREF;
    }
    if (time <= m_target)
        m_latestSent = std::max(m_latestSent, time);
    return AVDISCARD_DEFAULT;
}

AVDiscard VideoReader::skippedInHurry(const AVPacket &packet)
{
    if (!(packet.flags & AV_PKT_FLAG_KEY)) {
        // Waiting for a later key frame would gain nothing.
        m_torn = m_torn || (m_hurry > 1 && !m_keyAwaited &&
                            m_packets.isKeyFrameDue(m_decoder.stream(), m_now));
    } else if (m_torn) {
        // As after a seek: what follows it but shows before it would need older pictures.
        avcodec_flush_buffers(&m_decoder.codec());
        m_torn = false;
        m_keyAwaited = true;
    }
    if (m_torn)
        return AVDISCARD_NONKEY;
    return m_hurry > 0 && !isStill(packet) ? AVDISCARD_NONREF : AVDISCARD_DEFAULT;
}

/// Worth coming late. Of pictures that no other is made from, the next one has mostly been read.
bool VideoReader::isStill(const AVPacket &packet) const
{
    const int64_t time = m_packets.input().timeOf(m_decoder.stream(), packet.pts);
    const auto next = m_awaited.upper_bound(time);
    return next != m_awaited.end() && *next - kStill > time;
}

void VideoReader::receive(Picture &picture)
{
    m_keyAwaited = false;
    const AVFrame &frame = m_decoder.frame();
    const MediaInput &input = m_packets.input();
    const AVStream &stream = input.stream(m_decoder.stream());
    picture.duration = av_rescale_q(durationOf(frame), stream.time_base, {1, int(kSecond)});
    if (picture.duration <= 0 || picture.duration > 10 * kSecond) {
        const AVRational rate = stream.avg_frame_rate;
        picture.duration =
            rate.num > 0 && rate.den > 0 ? av_rescale(kSecond, rate.den, rate.num) : kSecond / 25;
    }
    picture.time = input.timeOf(m_decoder.stream(), frame.best_effort_timestamp);
    const bool stamped = picture.time != MediaInput::kNoTime;
    if (m_previous != MediaInput::kNoTime)
        picture.time =
            stamped ? std::max(picture.time, m_previous + 1) : m_previous + picture.duration;
    else if (!stamped)
        // Known only at the start; anywhere else it counts as missed, and the search goes back.
        picture.time = m_start > 0 ? m_target + 1 : 0;
    const bool timeKnown = stamped || m_previous != MediaInput::kNoTime || m_start == 0;
    m_previous = picture.time;
    picture.leftOut = firstLeftOut(picture.time);
    FramePointer copy(av_frame_clone(&frame));
    if (copy && copy->colorspace == AVCOL_SPC_UNSPECIFIED)
        copy->colorspace = usualColorSpace(copy->width, copy->height);
    picture.frame = std::move(copy);
    if (m_watcher && picture && timeKnown)
        m_watcher(picture);
}
