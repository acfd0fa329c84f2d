#include "Guarded.h"
#include "MediaInput.h"
#include "Orientation.h"
#include "OrvBitmap.h"
#include "PictureMaker.h"
#include "SubtitleReader.h"
#include "Utf8.h"
#include "VideoReader.h"
#include "orv_media.h"

#include <algorithm>
#include <cstring>
#include <map>
#include <new>
#include <string>

struct OrvPacket
{
    int64_t pts;
    int64_t dts;
    uint32_t duration;
};

struct OrvReader
{
    /// What the medium is being read for. Each use begins at the start.
    enum class Use { Nothing, Packets, Subtitles, Pictures };

    MediaInput input;
    Orientation orientation;
    std::unique_ptr<SubtitleReader> subtitles;  // null when nothing is open
    SubtitleReader::Event event;                // handed out last
    std::unique_ptr<PacketReader> packets;      // for pictures
    std::unique_ptr<VideoReader> pictures;
    PictureMaker pictureMaker;
    std::map<std::string, std::string> texts;  // handed out, by what was asked for
    OrvBlob cover;
    Use use = Use::Nothing;

    int opened(bool success);
    void close();
    void beginUse(Use wanted);
    const char *text(const std::string &key, const AVDictionary *tags, const char *name);
    int displayWidth() const;
    int displayHeight() const;
    bool findCover();
    OrvBitmap *picture(int64_t time, bool exact, int width, int height);
};

namespace {

/// Null when nothing is open.
AVFormatContext *formatOf(const OrvReader *reader)
{
    return reader ? reader->input.format() : nullptr;
}

AVChapter *chapterAt(const OrvReader *reader, int chapter)
{
    const AVFormatContext *format = formatOf(reader);
    return format && chapter >= 0 && chapter < int(format->nb_chapters) ? format->chapters[chapter]
                                                                        : nullptr;
}

const SubtitleReader::Track *subtitleAt(const OrvReader *reader, int i)
{
    return reader && reader->subtitles && i >= 0 && i < int(reader->subtitles->tracks().size())
               ? &reader->subtitles->tracks()[size_t(i)]
               : nullptr;
}

const char *textOrNull(const std::string &text)
{
    return text.empty() ? nullptr : text.c_str();
}

int64_t chapterTime(const OrvReader &reader, const AVChapter &chapter, int64_t timestamp)
{
    const int64_t time = av_rescale_q(timestamp, chapter.time_base, {1, 1000000});
    return std::max<int64_t>(time - reader.input.origin(), 0);
}

int usualTurn(int degrees)
{
    return (degrees % 360 + 360) % 360 / 90 * 90;
}

}  // namespace

int OrvReader::opened(bool success)
{
    if (!success)
        return 0;
    if (input.video() >= 0)
        orientation = Orientation::of(input.stream(input.video()));
    subtitles = std::make_unique<SubtitleReader>(input);
    return 1;
}

void OrvReader::close()
{
    pictures.reset();
    packets.reset();
    subtitles.reset();
    input.close();
    orientation = {};
    texts.clear();
    cover.bytes.clear();
    use = Use::Nothing;
}

void OrvReader::beginUse(Use wanted)
{
    if (use == wanted)
        return;
    if (use != Use::Nothing)
        input.seek(-1, 0);
    use = wanted;
    pictures.reset();
    packets.reset();
    if (wanted == Use::Subtitles)
        subtitles->begin();
    for (unsigned i = 0; wanted == Use::Packets && i < input.format()->nb_streams; ++i)
        input.stream(int(i)).discard = AVDISCARD_DEFAULT;
}

const char *OrvReader::text(const std::string &key, const AVDictionary *tags, const char *name)
{
    const AVDictionaryEntry *entry = av_dict_get(tags, name, nullptr, 0);
    if (!entry)
        return nullptr;
    return (texts[key] = validUtf8(entry->value)).c_str();
}

int OrvReader::displayWidth() const
{
    const MediaInput::Size size = input.displaySize();
    return orientation.sideways() ? size.height : size.width;
}

int OrvReader::displayHeight() const
{
    const MediaInput::Size size = input.displaySize();
    return orientation.sideways() ? size.width : size.height;
}

bool OrvReader::findCover()
{
    for (unsigned i = 0; i < input.format()->nb_streams && cover.bytes.empty(); ++i) {
        const AVPacket &picture = input.stream(int(i)).attached_pic;
        if (picture.data && picture.size > 0)
            cover.bytes.assign(picture.data, picture.data + picture.size);
    }
    return !cover.bytes.empty();
}

OrvBitmap *OrvReader::picture(int64_t time, bool exact, int width, int height)
{
    if (input.video() < 0)
        return nullptr;
    beginUse(Use::Pictures);
    if (!pictures) {
        packets = std::make_unique<PacketReader>(input);
        pictures = std::make_unique<VideoReader>(*packets);
        if (!pictures->open(input.video())) {
            use = Use::Nothing;
            return nullptr;
        }
    }
    pictures->aim(std::max<int64_t>(time, 0), false);
    Picture frame;
    ReadStep step = ReadStep::Working;
    while (step == ReadStep::Working) {
        step = pictures->step(frame);
        if (!exact && pictures->nearest()) {
            frame = *pictures->nearest();
            break;
        }
    }
    if (!frame)
        return nullptr;

    if (width < 1 || height < 1) {
        width = displayWidth();
        height = displayHeight();
    }
    if (orientation.sideways())
        std::swap(width, height);
    FramePointer packed = pictureMaker.convert(*frame.frame, AV_PIX_FMT_BGRA, width, height);
    if (packed && !orientation.upright())
        packed = orientation.apply(*packed);
    return newBitmap(packed.get());
}

OrvReader *OrvReaderCreate(int)
{
    return guarded(static_cast<OrvReader *>(nullptr), [] { return new OrvReader; });
}

int OrvReaderOpenFile(OrvReader *reader, const char *path)
{
    if (!reader)
        return 0;
    reader->close();
    return guarded(0, [&] { return reader->opened(reader->input.openFile(path)); });
}

int OrvReaderOpenFileAlt(OrvReader *reader, const char *path)
{
    return OrvReaderOpenFile(reader, path);
}

int OrvReaderOpenStream(OrvReader *reader, OrvStream *stream)
{
    if (!reader)
        return 0;
    reader->close();
    return guarded(0, [&] { return reader->opened(reader->input.openStream(stream)); });
}

void OrvReaderClose(OrvReader *reader)
{
    if (!reader)
        return;
    reader->close();
    reader->input.resume();
}

void OrvReaderDestroy(OrvReader *reader)
{
    if (reader)
        reader->close();
    delete reader;
}

void OrvReaderAbort(OrvReader *reader)
{
    if (reader)
        reader->input.abort();
}

int OrvReaderSelectProgram(OrvReader *reader, int program)
{
    if (!formatOf(reader) || !reader->input.selectProgram(program))
        return 0;
    reader->orientation = {};
    return guarded(0, [reader] { return reader->opened(true); });
}

const char *OrvReaderGetFormatName(OrvReader *reader)
{
    const AVFormatContext *format = formatOf(reader);
    return format ? format->iformat->name : nullptr;
}

const void *OrvReaderGetMetadata(OrvReader *reader, const char *key)
{
    const AVFormatContext *format = formatOf(reader);
    if (!format || !key)
        return nullptr;
    return guarded(static_cast<const void *>(nullptr), [&]() -> const void * {
        if (std::strcmp(key, "cover_image") == 0)
            return reader->findCover() ? &reader->cover : nullptr;
        if (const char *text = reader->text(key, format->metadata, key))
            return text;
        // Ogg keeps the tags of a file with its sound.
        const int sound = reader->input.audio();
        return sound < 0 ? nullptr : reader->text(key, reader->input.stream(sound).metadata, key);
    });
}

int64_t OrvReaderGetDuration(OrvReader *reader)
{
    return reader ? reader->input.duration() : 0;
}

int OrvReaderIsSeekable(OrvReader *reader)
{
    const AVFormatContext *format = formatOf(reader);
    return format && format->pb && (format->pb->seekable & AVIO_SEEKABLE_NORMAL);
}

int OrvReaderHasVideo(OrvReader *reader)
{
    return reader && reader->input.video() >= 0;
}

int OrvReaderGetWidth(OrvReader *reader)
{
    return reader ? reader->displayWidth() : 0;
}

int OrvReaderGetHeight(OrvReader *reader)
{
    return reader ? reader->displayHeight() : 0;
}

int OrvReaderGetFrameRate(OrvReader *reader, int *numerator, int *denominator)
{
    constexpr int kAbsurd = 1000;
    if (!OrvReaderHasVideo(reader) || !numerator || !denominator)
        return 0;
    const AVStream &stream = reader->input.stream(reader->input.video());
    const AVRational rate =
        stream.avg_frame_rate.num > 0 ? stream.avg_frame_rate : stream.r_frame_rate;
    if (rate.num <= 0 || rate.den <= 0 || av_q2d(rate) > kAbsurd)
        return 0;
    *numerator = rate.num;
    *denominator = rate.den;
    return 1;
}

int OrvReaderGetSampleRate(OrvReader *reader)
{
    return reader && reader->input.audio() >= 0
               ? reader->input.stream(reader->input.audio()).codecpar->sample_rate
               : 0;
}

int OrvReaderGetChannels(OrvReader *reader)
{
    return reader && reader->input.audio() >= 0
               ? reader->input.stream(reader->input.audio()).codecpar->ch_layout.nb_channels
               : 0;
}

int OrvReaderGetTransformA(OrvReader *reader)
{
    return reader ? reader->orientation.turn : 0;
}

int OrvReaderGetTransformB(OrvReader *reader)
{
    return reader && reader->orientation.mirrored;
}

void OrvReaderSetTransformA(OrvReader *reader, int value)
{
    if (reader)
        reader->orientation.turn = usualTurn(value);
}

void OrvReaderSetTransformB(OrvReader *reader, int value)
{
    if (reader)
        reader->orientation.mirrored = value != 0;
}

int OrvReaderGetChapterCount(OrvReader *reader)
{
    const AVFormatContext *format = formatOf(reader);
    return format ? int(format->nb_chapters) : 0;
}

int64_t OrvReaderGetChapterStart(OrvReader *reader, int chapter)
{
    const AVChapter *found = chapterAt(reader, chapter);
    return found ? chapterTime(*reader, *found, found->start) : 0;
}

int64_t OrvReaderGetChapterDuration(OrvReader *reader, int chapter)
{
    const AVChapter *found = chapterAt(reader, chapter);
    return found ? std::max<int64_t>(chapterTime(*reader, *found, found->end) -
                                         chapterTime(*reader, *found, found->start),
                                     0)
                 : 0;
}

const char *OrvReaderGetChapterTitle(OrvReader *reader, int chapter)
{
    const AVChapter *found = chapterAt(reader, chapter);
    if (!found)
        return nullptr;
    return guarded(static_cast<const char *>(nullptr), [&] {
        return reader->text("chapter " + std::to_string(chapter), found->metadata, "title");
    });
}

int OrvReaderGetSubtitleCount(OrvReader *reader)
{
    return reader && reader->subtitles ? int(reader->subtitles->tracks().size()) : 0;
}

int OrvReaderGetSubtitleKind(OrvReader *reader, int i)
{
    const SubtitleReader::Track *track = subtitleAt(reader, i);
    return track ? track->kind : 0;
}

const char *OrvReaderGetSubtitleTitle(OrvReader *reader, int i)
{
    const SubtitleReader::Track *track = subtitleAt(reader, i);
    return track ? textOrNull(track->title) : nullptr;
}

const char *OrvReaderGetSubtitleLanguage(OrvReader *reader, int i)
{
    const SubtitleReader::Track *track = subtitleAt(reader, i);
    return track ? textOrNull(track->language) : nullptr;
}

const char *OrvReaderGetSubtitleHeader(OrvReader *reader, int i)
{
    const SubtitleReader::Track *track = subtitleAt(reader, i);
    return track && track->kind == OrvSubtitleAss ? textOrNull(track->header) : nullptr;
}

const char *OrvReaderReadSubtitle(OrvReader *reader, int *i, int64_t *start, int64_t *duration)
{
    if (!formatOf(reader))
        return nullptr;
    const auto next = [reader] {
        reader->beginUse(OrvReader::Use::Subtitles);
        return reader->subtitles->next(reader->event);
    };
    if (!guarded(false, next))
        return nullptr;
    if (i)
        *i = reader->event.track;
    if (start)
        *start = reader->event.start;
    if (duration)
        *duration = reader->event.duration;
    return reader->event.text.c_str();
}

int OrvReaderHasFailed(OrvReader *reader)
{
    return reader && reader->input.failed();
}

OrvPacket *OrvReaderReadPacket(OrvReader *reader)
{
    if (!formatOf(reader))
        return nullptr;
    reader->beginUse(OrvReader::Use::Packets);
    const PacketPointer packet(av_packet_alloc());
    while (packet && reader->input.read(packet.get())) {
        const int stream = packet->stream_index;
        const bool cover = reader->input.stream(stream).disposition & AV_DISPOSITION_ATTACHED_PIC;
        if (!cover && reader->input.inProgram(stream)) {
            const int64_t duration =
                reader->input.timeOf(stream, packet->duration) - reader->input.timeOf(stream, 0);
            return new (std::nothrow)
                OrvPacket{reader->input.timeOf(stream, packet->pts),
                          reader->input.timeOf(stream, packet->dts),
                          uint32_t(std::clamp<int64_t>(duration, 0, UINT32_MAX))};
        }
        av_packet_unref(packet.get());
    }
    return nullptr;
}

int64_t OrvPacketGetPts(const OrvPacket *packet)
{
    return packet ? packet->pts : MediaInput::kNoTime;
}

int64_t OrvPacketGetDts(const OrvPacket *packet)
{
    return packet ? packet->dts : MediaInput::kNoTime;
}

uint32_t OrvPacketGetDuration(const OrvPacket *packet)
{
    return packet ? packet->duration : 0;
}

void OrvPacketFree(OrvPacket *packet)
{
    delete packet;
}

OrvBitmap *OrvReaderDecodeVideoFrame(OrvReader *reader, int64_t time, int exact, int width,
                                     int height, int)
{
    if (!formatOf(reader))
        return nullptr;
    return guarded(static_cast<OrvBitmap *>(nullptr),
                   [&] { return reader->picture(time, exact != 0, width, height); });
}

void OrvReaderFreeFrame(OrvBitmap *bitmap)
{
    freeBitmap(bitmap);
}
