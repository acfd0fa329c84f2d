#include "MediaInput.h"

#include "FfmpegVersion.h"
#include "Library.h"
#include "StreamIndex.h"

#include <algorithm>
#include <cmath>
#include <cstring>
#include <string>
#include <sys/stat.h>

namespace {

constexpr AVRational kMicroseconds{1, 1000000};
constexpr int kBufferSize = 64 * 1024;
constexpr int64_t kDoubtfulStart = 1000000;  // a later one may be a damaged timestamp
constexpr int kMostFailures = 200;           // of reading, one after the other

int isAborted(void *input)
{
    return static_cast<MediaInput *>(input)->aborted();
}

void freeBytes(AVIOContext *bytes)
{
    av_freep(&bytes->buffer);
    avio_context_free(&bytes);
}

void closeFile(AVIOContext *bytes)
{
    avio_close(bytes);
}

/// Drawings made of letters would turn every text file into a video.
bool isLetterArt(const AVInputFormat &format)
{
    static const char *const kNames[] = {"tty", "bin", "xbin", "adf", "idf"};
    return std::any_of(std::begin(kNames), std::end(kNames),
                       [&](const char *name) { return std::strcmp(format.name, name) == 0; });
}

bool isAbsurd(const AVFormatContext &format)
{
    return std::any_of(format.streams, format.streams + format.nb_streams, [](AVStream *stream) {
        return std::max(stream->codecpar->width, stream->codecpar->height) >
               MediaInput::kLongestSide;
    });
}

}  // namespace

bool MediaInput::openFile(const char *path)
{
    close();
    struct stat status;
    if (!path || stat(path, &status) != 0 || !S_ISREG(status.st_mode) || status.st_size == 0)
        return false;
    // Without the scheme a colon in a name would be taken for one.
    m_address = std::string("file:") + path;
    return open();
}

bool MediaInput::openSubtitleFile(const char *path)
{
    m_mayBeTextOnly = true;
    const bool opened = openFile(path);
    m_mayBeTextOnly = false;
    return opened;
}

bool MediaInput::openStream(OrvStream *stream)
{
    close();
    if (!stream)
        return false;
    m_stream = StreamReference(stream);
    m_position = 0;
    auto buffer = static_cast<uint8_t *>(av_malloc(kBufferSize));
    if (!buffer)
        return false;
    m_bytes = {avio_alloc_context(buffer, kBufferSize, 0, this, readBytes, nullptr, seekBytes),
               freeBytes};
    if (!m_bytes) {
        av_free(buffer);
        return false;
    }
    return open();
}

bool MediaInput::open()
{
    if (!openContainer())
        return false;
    findJumps();
    if (!m_format || !durationInDoubt())
        return m_format != nullptr;
    m_measured = measureDuration();
    // A seek back would pass over the sound and the subtitles before the first key frame.
    return reopen();
}

bool MediaInput::reopen()
{
    m_format.reset();
    m_hasFailed = false;  // what can't be read may not be wanted
    if (m_bytes) {
        m_bytes->error = 0;
        avio_seek(m_bytes.get(), 0, SEEK_SET);
    }
    return openContainer();
}

/// What could not be read may be there by now. FFmpeg would not even ask for it.
void MediaInput::readAnew()
{
    m_hasFailed = failed();
    if (m_format->pb)
        m_format->pb->error = m_format->pb->eof_reached = 0;
}

bool MediaInput::openContainer()
{
    Library::instance();
    m_aviTimes = {};
    AVFormatContext *format = avformat_alloc_context();
    if (!format)
        return false;
    format->interrupt_callback = {isAborted, this};
    format->pb = m_bytes.get();

    AVDictionary *options = nullptr;
    // A file that is a play list must not reach out to the network.
    av_dict_set(&options, "protocol_whitelist", "file", 0);
    av_dict_set(&options, "pattern_type", "none", 0);  // "%d" in an image's name means itself
    const int result = avformat_open_input(&format, m_address.c_str(), nullptr, &options);
    m_format.reset(format);  // freed already when that has failed
    av_dict_free(&options);
    // After a damaged first stamp all others would count as having run over the end of a clock.
    // Only that of the formats with AVFMT_TS_DISCONT runs over within days.
    if (result >= 0 && !(m_format->iformat->flags & AVFMT_TS_DISCONT))
        m_format->correct_ts_overflow = 0;
    if (result < 0 || isLetterArt(*m_format->iformat) ||
        avformat_find_stream_info(m_format.get(), nullptr) < 0 || aborted() ||
        isAbsurd(*m_format)) {
        close();
        return false;
    }
    // By its name a file might not be found again. Single images have no bytes here.
    if (!m_bytes && m_format->pb) {
        m_format->flags |= AVFMT_FLAG_CUSTOM_IO;  // leaves them open
        m_bytes = {m_format->pb, closeFile};
    }
    std::for_each(m_format->streams, m_format->streams + m_format->nb_streams,
                  [](AVStream *one) { mendAverageRate(*one); });
    chooseStreams();
    findOrigin();
    if (m_video < 0 && m_audio < 0 && !m_mayBeTextOnly) {
        close();
        return false;
    }
    m_atStart = true;
    m_strays.restart(m_origin);
    if (m_origin > kDoubtfulStart)
        m_origin =
            m_strays.findStart(*m_format, [this](AVPacket *packet) { return readPacket(packet); });
    readAnew();
    return true;
}

void MediaInput::findJumps()
{
    if (!(m_format->iformat->flags & AVFMT_TS_DISCONT) || (m_video < 0 && m_audio < 0))
        return;
    m_atStart = false;
    const int reference = m_video >= 0 ? m_video : m_audio;
    const auto read = [this](AVPacket *packet) {
        return readPacket(packet);
    };
    // In Ogg each piece has a stream number of its own. The demuxer knows it for the same sound
    // only when it comes there by reading.
    const bool isOggSound =
        m_format->nb_streams == 1 && !std::strcmp(m_format->iformat->name, "ogg");
    const bool isLikely = TimeJumps::isLikely(*m_format, reference, read);
    m_isChained = isOggSound && (isLikely || m_format->nb_streams > 1);
    if (isLikely || m_isChained) {
        if (!seek(-1, 0))
            return;
        m_jumps.find(*m_format, reference, read);
        m_atStart = false;
        if (m_jumps.any())
            m_format->duration = m_jumps.end() - m_origin;  // the stated one is that of a piece
    }
    seek(-1, 0);
    m_isChained = m_isChained && m_jumps.any();
}

void MediaInput::close()
{
    m_format.reset();
    m_bytes.reset();
    m_stream = {};
    m_address.clear();
    m_program = m_video = m_audio = -1;
    m_origin = m_measured = 0;
    m_isChained = m_hasFailed = false;
    m_jumps = {};
    m_strays = {};
}

int MediaInput::readBytes(void *input, uint8_t *buffer, int length)
{
    auto self = static_cast<MediaInput *>(input);
    if (self->aborted())
        return AVERROR_EXIT;
    const int64_t count = self->m_stream->readAt(self->m_position, buffer, length);
    self->m_position += count;
    if (count > 0)
        return int(count);
    return self->m_position < self->m_stream->size() ? AVERROR(EIO) : AVERROR_EOF;
}

int64_t MediaInput::seekBytes(void *input, int64_t offset, int whence)
{
    auto self = static_cast<MediaInput *>(input);
    const int64_t size = self->m_stream->size();
    whence &= ~AVSEEK_FORCE;
    if (whence == AVSEEK_SIZE)
        return size > 0 ? size : AVERROR(ENOSYS);
    if (whence == SEEK_CUR)
        offset += self->m_position;
    else if (whence == SEEK_END)
        offset += size;
    if (offset < 0)
        return AVERROR(EINVAL);
    return self->m_position = offset;
}

bool MediaInput::inProgram(int stream) const
{
    if (m_program < 0)
        return true;
    const AVProgram &program = *m_format->programs[m_program];
    unsigned *const end = program.stream_index + program.nb_stream_indexes;
    return std::find(program.stream_index, end, unsigned(stream)) != end;
}

bool MediaInput::playable(const AVStream &stream) const
{
    const AVCodecParameters &codec = *stream.codecpar;
    if (!inProgram(stream.index) || !avcodec_find_decoder(codec.codec_id))
        return false;
    if (codec.codec_type == AVMEDIA_TYPE_AUDIO)
        return codec.sample_rate > 0;
    return codec.codec_type == AVMEDIA_TYPE_VIDEO && codec.width > 0 && codec.height > 0 &&
           !(stream.disposition & AV_DISPOSITION_ATTACHED_PIC) && !isStrangeStill(stream);
}

void MediaInput::chooseStreams()
{
    // A stream with more than one frame, then the one that the author marked, else the largest
    // picture and the first sound.
    m_video = m_audio = -1;
    const auto better = [this](const AVStream &stream, int than) {
        if (than < 0)
            return true;
        const AVStream &other = *m_format->streams[than];
        // Phones add a large still to a film.
        const int moving = (other.nb_frames == 1) - (stream.nb_frames == 1);
        if (moving != 0)
            return moving > 0;
        const int marked = (stream.disposition & AV_DISPOSITION_DEFAULT) -
                           (other.disposition & AV_DISPOSITION_DEFAULT);
        if (marked != 0)
            return marked > 0;
        return int64_t(stream.codecpar->width) * stream.codecpar->height >
               int64_t(other.codecpar->width) * other.codecpar->height;
    };
    for (unsigned i = 0; i < m_format->nb_streams; ++i) {
        const AVStream &stream = *m_format->streams[i];
        if (!playable(stream))
            continue;
        int &chosen = stream.codecpar->codec_type == AVMEDIA_TYPE_VIDEO ? m_video : m_audio;
        if (better(stream, chosen))
            chosen = int(i);
    }
}

bool MediaInput::selectProgram(int program)
{
    if (!m_format || program < 0 || program >= int(m_format->nb_programs))
        return false;
    m_program = program;
    chooseStreams();
    return true;
}

void MediaInput::findOrigin()
{
    m_origin = 0;
    // A file of subtitles alone has the times of the film that it belongs to.
    if (m_format->start_time == AV_NOPTS_VALUE || (m_video < 0 && m_audio < 0))
        return;
    // The container's start is rounded to the nearest microsecond, times here are rounded down.
    const int64_t start = m_format->start_time;
    m_origin = start;
    for (const int index : {m_video, m_audio}) {
        if (index < 0 || stream(index).start_time == AV_NOPTS_VALUE)
            continue;
        const int64_t first = av_rescale_q_rnd(stream(index).start_time, stream(index).time_base,
                                               kMicroseconds, AV_ROUND_DOWN);
        if (first == start - 1)
            m_origin = first;
    }
}

MediaInput::Size MediaInput::codedSize() const
{
    if (m_video < 0)
        return {};
    const AVCodecParameters &codec = *stream(m_video).codecpar;
    return {codec.width, codec.height};
}

double MediaInput::pixelAspect() const
{
    if (m_video < 0)
        return 1;
    const AVRational aspect =
        av_guess_sample_aspect_ratio(m_format.get(), &stream(m_video), nullptr);
    const double value = aspect.num > 0 && aspect.den > 0 ? av_q2d(aspect) : 1;
    return value > 0.1 && value < 10 ? value : 1;
}

MediaInput::Size MediaInput::displaySize() const
{
    const Size size = codedSize();
    return {int(std::lround(size.width * pixelAspect())), size.height};
}

int64_t MediaInput::timeOf(int index, int64_t timestamp) const
{
    if (timestamp == AV_NOPTS_VALUE)
        return kNoTime;
    return av_rescale_q_rnd(timestamp, stream(index).time_base, kMicroseconds, AV_ROUND_DOWN) -
           m_origin;
}

int64_t MediaInput::timestampOf(int index, int64_t time) const
{
    return av_rescale_q_rnd(av_sat_add64(time, m_origin + 1), kMicroseconds,
                            stream(index).time_base, AV_ROUND_UP) -
           1;
}

bool MediaInput::read(AVPacket *packet)
{
    m_atStart = false;
    const auto joined = [this](AVPacket *next) {
        if (!readPacket(next))
            return false;
        m_jumps.mend(*next, stream(next->stream_index));
        return true;
    };
    return m_format && !aborted() && m_strays.read(*m_format, joined, packet);
}

bool MediaInput::readPacket(AVPacket *packet)
{
    for (int failures = 0; m_format && !aborted() && failures < kMostFailures; ++failures) {
        const int result = av_read_frame(m_format.get(), packet);
        if (result >= 0) {
            m_aviTimes.mend(*m_format, *packet);
            return true;
        }
        if (result == AVERROR_EOF || result == AVERROR_EXIT ||
            (m_format->pb && avio_feof(m_format->pb)))
            return false;
    }
    return false;
}

bool MediaInput::seek(int index, int64_t time)
{
    if (!m_format || aborted())
        return false;
    if (m_atStart && time <= 0)
        return true;  // single images cannot seek, not even to where they are
    readAnew();
    if (m_isChained)
        return beginAnew();
    m_atStart = false;
    m_aviTimes.restart();
    m_strays.restart(av_sat_add64(time, m_origin));
    const auto goToByte = [this](int64_t place) {
        return av_seek_frame(m_format.get(), -1, place, AVSEEK_FLAG_BYTE) >= 0;
    };
    // Transport streams have no index, and searching by time may pass over the first pictures.
    if (time <= 0 && (m_format->iformat->flags & AVFMT_TS_DISCONT) && goToByte(0))
        return true;
    if (m_jumps.any())
        return goToByte(m_jumps.placeOf(time + m_origin));
    if (index < 0)
        index = m_video >= 0 ? m_video : m_audio;
    const int64_t timestamp = timestampOf(index, time);
    return time > 0 ? seekToKey(index, timestamp) : seekToStart(index, timestamp) || goToByte(0);
}

bool MediaInput::beginAnew()
{
    const AVDiscard discard = stream(0).discard;
    const int64_t duration = m_format->duration;
    if (!reopen())
        return false;
    stream(0).discard = discard;
    m_format->duration = duration;
    return true;
}

bool MediaInput::seekToKey(int index, int64_t timestamp)
{
    const StreamIndex wanted(*m_format, index);
    return wanted.goTo(timestamp, timestamp) ||
           (wanted.beginsBy(timestamp) && wanted.goToFirst()) || wanted.goTo(timestamp, INT64_MAX);
}

/// A trimmed film may begin with pictures that no key frame comes before, or that need another than
/// the nearest. All that they need lies behind the first place. Or it begins with sound alone,
/// which the index of the pictures passes over.
bool MediaInput::seekToStart(int index, int64_t timestamp)
{
    const StreamIndex wanted(*m_format, index);
    // The index of an ASF file says that its first key frame has time 0, wherever that one lies.
    // The time itself leads to the first packet.
    if (!std::strcmp(m_format->iformat->name, "asf") && wanted.goTo(0, 0))
        return true;
    const StreamIndex sound(*m_format, index == m_video ? m_audio : -1);
    const bool found = wanted.beginsBy(timestamp) ? wanted.goToFirst()
                                                  : sound.leadsTo(wanted) && sound.goToFirstKey();
    return found || wanted.goTo(timestamp, timestamp) || sound.goToFirstKey() ||
           wanted.goTo(timestamp, INT64_MAX);
}
