#include "AviTimes.h"

#include <cstring>

namespace {

constexpr int kChunkHeader = 8;  // bytes between the place in the index and the picture

/// Else FFmpeg asks the index, too, by the time that it has counted.
bool tellsKeyFrames(AVCodecID codec)
{
    AVCodecParserContext *parser = av_parser_init(codec);
    av_parser_close(parser);
    return parser != nullptr;
}

/// Null when the index does not know the picture.
const AVIndexEntry *entryOf(AVStream &stream, const AVPacket &packet)
{
    // An empty chunk repeats a picture and is not in the index. Those between the place that a seek
    // goes to and the next picture are counted twice, so that no time is ever too early.
    const int flags = AVSEEK_FLAG_BACKWARD | AVSEEK_FLAG_ANY;
    for (int i = av_index_search_timestamp(&stream, packet.dts, flags); i >= 0; --i) {
        const AVIndexEntry *entry = avformat_index_get_entry(&stream, i);
        if (entry->pos + kChunkHeader <= packet.pos)
            return entry->pos + kChunkHeader == packet.pos ? entry : nullptr;
    }
    return nullptr;
}

}  // namespace

void AviTimes::restart()
{
    m_mayBeLate = true;
    m_late.clear();
}

void AviTimes::mend(const AVFormatContext &format, AVPacket &packet)
{
    AVStream &stream = *format.streams[packet.stream_index];
    const AVCodecParameters &codec = *stream.codecpar;
    if (!m_mayBeLate || codec.codec_type != AVMEDIA_TYPE_VIDEO ||
        std::strcmp(format.iformat->name, "avi") != 0)
        return;
    const auto known = m_late.find(packet.stream_index);
    if (known != m_late.end() && known->second == 0)
        return;
    const AVIndexEntry *entry = entryOf(stream, packet);
    if (known == m_late.end())
        m_late[packet.stream_index] = entry ? packet.dts - entry->timestamp : 0;
    const int64_t late = m_late[packet.stream_index];
    if (late == 0)
        return;
    if (packet.pts != AV_NOPTS_VALUE)
        packet.pts -= late;
    packet.dts -= late;
    if (entry && !tellsKeyFrames(codec.codec_id)) {
        packet.flags &= ~AV_PKT_FLAG_KEY;
        packet.flags |= entry->flags & AVINDEX_KEYFRAME ? AV_PKT_FLAG_KEY : 0;
    }
}
