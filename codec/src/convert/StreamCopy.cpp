#include "StreamCopy.h"

#include "FfmpegVersion.h"
#include "Orientation.h"

namespace {

// How far the sound may lie before the pictures of the same time in a file.
constexpr int64_t kSoundLead = 2 * kSecond;

// More pictures than any codec reorders: the times are damaged.
constexpr size_t kMostHeld = 64;

constexpr size_t kMostAhead = 1000;

constexpr int kLongestOpus = 48;  // in 2.5 ms, as all its packets

/// Each picture says itself how many others are shown between its decoding and it.
bool isOrderedFreely(AVCodecID codec)
{
    return codec == AV_CODEC_ID_H264 || codec == AV_CODEC_ID_HEVC;
}

/// Makes packets whose headers stand apart complete by themselves; null: these always are.
const char *completingFilter(const AVCodecParameters &stream)
{
    switch (stream.codec_id) {
    case AV_CODEC_ID_H264:
        // The first puts headers only before pictures that all later ones stay behind. A copy may
        // begin with another key frame, that of an open group.
        return stream.extradata_size > 0 && stream.extradata[0] == 1 ? "h264_mp4toannexb,dump_extra"
                                                                     : "h264_mp4toannexb";
    case AV_CODEC_ID_HEVC:
        return "hevc_mp4toannexb";
    case AV_CODEC_ID_MPEG4:
        return "dump_extra";
    default:
        return nullptr;
    }
}

/// Some containers name a block size for these codecs, too, though their packets differ in length.
/// Others would count time by it.
bool hasFreePacketSizes(AVCodecID codec)
{
    return codec == AV_CODEC_ID_MP2 || codec == AV_CODEC_ID_MP3 || codec == AV_CODEC_ID_AC3 ||
           codec == AV_CODEC_ID_AAC || codec == AV_CODEC_ID_FLAC;
}

}  // namespace

StreamCopy::StreamCopy(std::unique_ptr<MediaInput> input, const ContainerFormat &container,
                       JobControl &control)
    : m_input(std::move(input))
    , m_control(control)
    , m_muxer(container)
{
    // Some containers only say when a picture is decoded, and others insist on when it is shown.
    // FFmpeg finds that out where no more than one picture waits for others.
    const int video = m_input->video();
    if (video < 0 || !isOrderedFreely(m_input->stream(video).codecpar->codec_id))
        m_input->format()->flags |= AVFMT_FLAG_GENPTS;
    for (int i = 0; i < int(m_input->format()->nb_streams); ++i)
        m_input->stream(i).discard = AVDISCARD_ALL;
}

bool StreamCopy::open(const MediaAddress &output, const std::vector<OutputChapter> &chapters)
{
    const ContainerFormat &container = m_muxer.container();
    m_chapters = chapters;
    return m_muxer.open(output) &&
           (m_input->video() < 0 || !container.takesPictures() || addStream(m_input->video())) &&
           (m_input->audio() < 0 || !container.takesSound() || addStream(m_input->audio())) &&
           std::all_of(m_streams.begin(), m_streams.end(),
                       [this](const Stream &stream) { return examine(stream); }) &&
           (!m_chapters.empty() || m_muxer.begin({}));
}

bool StreamCopy::addStream(int index)
{
    AVStream &from = m_input->stream(index);
    const ContainerFormat &container = m_muxer.container();
    const bool fits = container.holds(*from.codecpar) &&
                      (container.keepsOrientation() || Orientation::of(from).upright());
    AVStream *to = fits ? m_muxer.addStream() : nullptr;
    if (!to || !copyParameters(from, *to))
        return false;
    if (!container.knowsTag(from.codecpar->codec_tag, from.codecpar->codec_id))
        to->codecpar->codec_tag = 0;
    if (hasFreePacketSizes(from.codecpar->codec_id))
        to->codecpar->block_align = 0;
    else if (to->codecpar->frame_size == 0)  // AVI would count by a bit rate that may be wrong
        to->codecpar->frame_size =
            av_get_audio_frame_duration2(to->codecpar, to->codecpar->block_align);
    to->time_base = from.time_base;
    to->avg_frame_rate = from.avg_frame_rate;
    Stream &stream = m_streams.emplace_back();
    stream.input = index;
    stream.output = to->index;
    stream.isVideo = index == m_input->video();
    if (stream.isVideo) {
        to->sample_aspect_ratio = av_guess_sample_aspect_ratio(m_input->format(), &from, nullptr);
        to->codecpar->sample_aspect_ratio = to->sample_aspect_ratio;
        const AVRational rate = av_guess_frame_rate(m_input->format(), &from, nullptr);
        if (!container.keepsTimes() && rate.num > 0 && rate.den > 0)
            to->time_base = av_inv_q(rate);  // they store a picture for every tick
    }
    from.discard = AVDISCARD_DEFAULT;
    return addFilter(stream, *to);
}

/// Asks the first packets what the streams do not say. False when the output would need more.
bool StreamCopy::examine(const Stream &stream)
{
    AVCodecParameters &codec = m_muxer.parametersOf(stream.output);
    const ContainerFormat &container = m_muxer.container();
    if (container.wantsPacketLength(codec.codec_id)) {
        // Opus packets last a multiple of 2.5 ms, which some inputs cannot say exactly.
        const AVPacket *first = packetAhead(stream.input, 0);
        const AVRational timeBase = m_input->stream(stream.input).time_base;
        const int64_t length = first ? av_rescale_q(first->duration, timeBase, {1, 400}) : 0;
        codec.frame_size = int(std::clamp<int64_t>(length, 0, kLongestOpus)) * 48000 / 400;
        return codec.frame_size > 0;
    }
    if (isOrderedFreely(codec.codec_id) && codec.video_delay > 0 && container.tellsWhenShown()) {
        // A recording may begin with the rest of a picture, which never has a time.
        const auto isTimed = [&](int place) {
            const AVPacket *packet = packetAhead(stream.input, place);
            return !packet || packet->pts != AV_NOPTS_VALUE;
        };
        return isTimed(0) || isTimed(1);
    }
    return true;
}

/// The packet of the stream that so many others of it come before; null when it is not near the
/// start.
const AVPacket *StreamCopy::packetAhead(int input, int place)
{
    for (size_t i = 0; i < kMostAhead; ++i) {
        if (i == m_ahead.size()) {
            PacketPointer packet(av_packet_alloc());
            if (!packet || !m_input->read(packet.get()))
                return nullptr;
            m_ahead.push_back(std::move(packet));
        }
        if (m_ahead[i]->stream_index == input && place-- == 0)
            return m_ahead[i].get();
    }
    return nullptr;
}

bool StreamCopy::read(AVPacket &packet)
{
    if (m_ahead.empty())
        return m_input->read(&packet);
    av_packet_move_ref(&packet, m_ahead.front().get());
    m_ahead.pop_front();
    return true;
}

bool StreamCopy::addFilter(Stream &stream, AVStream &to) const
{
    const char *name = completingFilter(*to.codecpar);
    const ContainerFormat &container = m_muxer.container();
    const bool fits = container.keepsHeadersApart() &&
                      !(to.codecpar->codec_id == AV_CODEC_ID_H264 && container.wantsStartCodes());
    if (!name || fits)
        return true;
    AVBSFContext *filter = nullptr;
    if (av_bsf_list_parse_str(name, &filter) < 0)
        return false;
    stream.filter.reset(filter);
    if (to.codecpar->codec_tag == MKTAG('a', 'v', 'c', '1'))
        to.codecpar->codec_tag = 0;  // it says that the headers stand apart
    return avcodec_parameters_copy(filter->par_in, to.codecpar) >= 0 && av_bsf_init(filter) >= 0 &&
           avcodec_parameters_copy(to.codecpar, filter->par_out) >= 0;
}

bool StreamCopy::run(const TimeRange &range)
{
    m_range = range;
    enter();
    if (!m_chapters.empty() && !begin())
        return false;
    const auto goesOn = [](const Stream &stream) {
        return !stream.hasEnded;
    };
    while (std::any_of(m_streams.begin(), m_streams.end(), goesOn)) {
        PacketPointer packet(av_packet_alloc());
        if (!packet || !m_control.proceed())
            return false;
        if (!read(*packet))
            break;
        Stream *stream = streamOf(*packet);
        if (stream && !stream->hasEnded && !pass(*stream, std::move(packet)))
            return false;
    }
    return m_reached > range.start && range.end > range.start && !m_input->failed() &&
           !m_input->aborted() && m_muxer.finish() && m_control.proceed() && m_muxer.commit();
}

/// Writes the header with the chapters, which count from the start of the range.
bool StreamCopy::begin()
{
    const int64_t lead = m_range.start - m_first;
    for (OutputChapter &chapter : m_chapters) {
        chapter.start += chapter.start > 0 ? lead : 0;
        chapter.end += lead;
    }
    return m_muxer.begin(m_chapters);
}

/// Finds m_first and goes to a place in the file before it.
void StreamCopy::enter()
{
    if (m_range.start == 0)
        return;
    m_ahead.clear();
    const Stream &leading = m_streams.front();
    m_first = m_range.start;
    int64_t from = m_range.start;
    // Containers without an index come only near the time.
    for (int64_t back = kSecond; leading.isVideo; back *= 4) {
        const std::optional<int64_t> key = findKey(from);
        m_first = std::max<int64_t>(key.value_or(0), 0);
        if (key || from == 0 || m_input->aborted())
            break;
        from = std::max<int64_t>(m_range.start - back, 0);
    }
    m_input->seek(leading.input, std::max<int64_t>(std::min(from, m_first - kSoundLead), 0));
}

/// The time of the last key frame that is not after the start, reading from this time on.
std::optional<int64_t> StreamCopy::findKey(int64_t from)
{
    const int video = m_streams.front().input;
    std::optional<int64_t> key;
    const PacketPointer packet(av_packet_alloc());
    if (!packet || !m_input->seek(video, from))
        return key;
    for (; m_input->read(packet.get()); av_packet_unref(packet.get())) {
        const int64_t stamp = packet->pts != AV_NOPTS_VALUE ? packet->pts : packet->dts;
        if (packet->stream_index != video || stamp == AV_NOPTS_VALUE)
            continue;
        const int64_t time = m_input->timeOf(video, stamp);
        if (time > m_range.start)
            break;
        if (packet->flags & AV_PKT_FLAG_KEY)
            key = time;
    }
    return key;
}

StreamCopy::Stream *StreamCopy::streamOf(const AVPacket &packet)
{
    const auto found = std::find_if(m_streams.begin(), m_streams.end(), [&](const Stream &stream) {
        return stream.input == packet.stream_index;
    });
    return found != m_streams.end() ? &*found : nullptr;
}

void StreamCopy::mendTimes(Stream &stream, AVPacket &packet)
{
    const AVStream &input = m_input->stream(stream.input);
    if (packet.dts == AV_NOPTS_VALUE && packet.pts == AV_NOPTS_VALUE) {
        packet.dts = stream.nextDts != AV_NOPTS_VALUE ? stream.nextDts
                                                      : m_input->timestampOf(stream.input, 0);
    } else if (packet.dts == AV_NOPTS_VALUE) {
        // The first pictures are decoded ahead by as many as are reordered.
        const int64_t ahead = std::max<int64_t>(packet.duration, 1) * input.codecpar->video_delay;
        packet.dts = stream.nextDts != AV_NOPTS_VALUE ? std::min(stream.nextDts, packet.pts)
                                                      : av_sat_sub64(packet.pts, ahead);
    }
    if (packet.pts == AV_NOPTS_VALUE)
        packet.pts = packet.dts;
    stream.nextDts = av_sat_add64(packet.dts, packet.duration);
}

/// False when writing fails.
bool StreamCopy::pass(Stream &stream, PacketPointer packet)
{
    mendTimes(stream, *packet);
    const int64_t time = m_input->timeOf(stream.input, packet->pts);
    if (m_input->timeOf(stream.input, packet->dts) >= m_range.end ||
        stream.held.size() > kMostHeld) {
        stream.hasEnded = true;
        return true;
    }
    // From the start all is kept, also what only makes a decoder ready and lies before time 0.
    // Pictures of an open group that need the one before leave no gap where pictures are counted.
    if (m_first > 0 && time < m_first) {
        if (stream.hasBegun && stream.isVideo && m_muxer.container().countsPictures())
            stream.closedUp = av_sat_add64(stream.closedUp, packet->duration);
        return true;
    }
    stream.hasBegun =
        stream.hasBegun || !stream.isVideo || m_first == 0 || (packet->flags & AV_PKT_FLAG_KEY);
    if (!stream.hasBegun)
        return true;
    stream.held.push_back(std::move(packet));
    if (time >= m_range.end)
        return true;
    const std::vector<PacketPointer> due = std::move(stream.held);
    return std::all_of(due.begin(), due.end(),
                       [&](const PacketPointer &one) { return write(stream, *one); });
}

bool StreamCopy::write(const Stream &stream, AVPacket &packet)
{
    const int64_t end = av_sat_add64(packet.pts, std::max<int64_t>(packet.duration, 1));
    m_reached = std::max(m_reached, m_input->timeOf(stream.input, end));
    m_control.setDone(std::max<int64_t>(m_reached - m_range.start, 0));

    const int64_t shift = m_input->timestampOf(stream.input, m_first);
    packet.pts = av_sat_sub64(packet.pts, shift);
    packet.dts = av_sat_sub64(packet.dts, av_sat_add64(shift, stream.closedUp));
    // An empty packet, which repeats a picture, would end the filter.
    if (AVBSFContext *filter = packet.size > 0 ? stream.filter.get() : nullptr) {
        if (av_bsf_send_packet(filter, &packet) < 0)
            return false;
        const int result = av_bsf_receive_packet(filter, &packet);
        if (result < 0)
            return result == AVERROR_INVALIDDATA;  // a damaged packet is left out
    }
    return m_muxer.write(packet, stream.output, m_input->stream(stream.input).time_base);
}
