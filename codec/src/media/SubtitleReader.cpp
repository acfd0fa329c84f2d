#include "SubtitleReader.h"

#include "Utf8.h"
#include "orv_media.h"

#include <algorithm>

namespace {

constexpr AVRational kMicroseconds{1, 1000000};

std::string tag(const AVStream &stream, const char *name)
{
    const AVDictionaryEntry *entry = av_dict_get(stream.metadata, name, nullptr, 0);
    return entry ? validUtf8(entry->value) : std::string();
}

}  // namespace

SubtitleReader::SubtitleReader(MediaInput &input)
    : m_input(input)
{
    for (unsigned i = 0; i < input.format()->nb_streams; ++i) {
        const AVStream &stream = input.stream(int(i));
        if (stream.codecpar->codec_type == AVMEDIA_TYPE_SUBTITLE && input.inProgram(int(i)))
            m_tracks.push_back(trackOf(stream));
    }
}

SubtitleReader::Track SubtitleReader::trackOf(const AVStream &stream) const
{
    Track track;
    track.stream = stream.index;
    track.title = tag(stream, "title");
    track.language = tag(stream, "language");
    if (track.language == "und")  // "undetermined": MP4 cannot leave it out
        track.language.clear();

    const AVCodecParameters &parameters = *stream.codecpar;
    const AVCodecDescriptor *description = avcodec_descriptor_get(parameters.codec_id);
    const AVCodec *decoder = avcodec_find_decoder(parameters.codec_id);
    if (!decoder || !description || !(description->props & AV_CODEC_PROP_TEXT_SUB))
        return track;
    track.codec.reset(avcodec_alloc_context3(decoder));
    AVCodecContext *codec = track.codec.get();
    if (!codec || avcodec_parameters_to_context(codec, &parameters) < 0) {
        track.codec.reset();
        return track;
    }
    codec->pkt_timebase = stream.time_base;
    // Events with broken characters would be refused; they are mended instead.
    codec->sub_charenc_mode = FF_SUB_CHARENC_MODE_IGNORE;
    if (avcodec_open2(codec, decoder, nullptr) < 0) {
        track.codec.reset();
        return track;
    }
    const bool ass =
        parameters.codec_id == AV_CODEC_ID_ASS || parameters.codec_id == AV_CODEC_ID_SSA;
    track.kind = ass ? OrvSubtitleAss : OrvSubtitlePlain;
    if (codec->subtitle_header) {
        const std::string header(reinterpret_cast<const char *>(codec->subtitle_header),
                                 size_t(codec->subtitle_header_size));
        track.header = validUtf8(header.c_str());
    }
    return track;
}

void SubtitleReader::begin()
{
    for (unsigned i = 0; i < m_input.format()->nb_streams; ++i)
        m_input.stream(int(i)).discard = AVDISCARD_ALL;
    for (const Track &track : m_tracks) {
        if (track.codec)
            m_input.stream(track.stream).discard = AVDISCARD_DEFAULT;
    }
}

bool SubtitleReader::next(Event &event)
{
    const bool anyText = std::any_of(m_tracks.begin(), m_tracks.end(),
                                     [](const Track &track) { return track.codec != nullptr; });
    const PacketPointer packet(av_packet_alloc());
    while (anyText && packet && m_events.empty() && m_input.read(packet.get())) {
        for (size_t i = 0; i < m_tracks.size(); ++i) {
            if (m_tracks[i].stream == packet->stream_index && m_tracks[i].codec)
                decode(int(i), *packet);
        }
        av_packet_unref(packet.get());
    }
    if (m_events.empty() || m_input.aborted())
        return false;
    event = std::move(m_events.front());
    m_events.pop_front();
    return true;
}

void SubtitleReader::decode(int track, AVPacket &packet)
{
    AVSubtitle subtitle{};
    int complete = 0;
    if (avcodec_decode_subtitle2(m_tracks[size_t(track)].codec.get(), &subtitle, &complete,
                                 &packet) < 0 ||
        !complete)
        return;
    constexpr uint32_t kEndless = UINT32_MAX;
    const int64_t packetTime = m_input.timeOf(packet.stream_index, packet.pts);
    int64_t start = packetTime == MediaInput::kNoTime ? 0 : packetTime;
    start += int64_t(subtitle.start_display_time) * 1000;
    int64_t duration =
        av_rescale_q(packet.duration, m_input.stream(packet.stream_index).time_base, kMicroseconds);
    if (subtitle.end_display_time > subtitle.start_display_time &&
        subtitle.end_display_time != kEndless)
        duration = int64_t(subtitle.end_display_time - subtitle.start_display_time) * 1000;
    duration = std::max<int64_t>(duration, 0);
    const bool gone = start < 0 && duration > 0 && start + duration <= 0;
    if (start < 0) {
        duration = std::max<int64_t>(duration + start, 0);
        start = 0;
    }
    for (unsigned i = 0; i < subtitle.num_rects && !gone; ++i) {
        const char *text = subtitle.rects[i]->ass;
        if (text && *text)
            m_events.push_back({track, start, duration, validUtf8(text)});
    }
    avsubtitle_free(&subtitle);
}
