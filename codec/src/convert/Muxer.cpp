#include "Muxer.h"

#include "TimeRange.h"

namespace {

constexpr int kBufferSize = 256 * 1024;

int refuseOtherFiles(AVFormatContext *, AVIOContext **, const char *, int, AVDictionary **)
{
    return AVERROR(EPERM);
}

}  // namespace

void Muxer::Free::operator()(AVIOContext *bytes) const
{
    av_freep(&bytes->buffer);
    avio_context_free(&bytes);
}

bool Muxer::open(const MediaAddress &output)
{
    m_stream = output.stream;
    if (!m_stream && !m_file.open(output.path))
        return false;
    auto buffer = static_cast<uint8_t *>(av_malloc(kBufferSize));
    if (buffer)
        m_bytes.reset(
            avio_alloc_context(buffer, kBufferSize, 1, this, nullptr, writeBytes, seekBytes));
    if (!m_bytes) {
        av_free(buffer);
        return false;
    }
    AVFormatContext *format = nullptr;
    if (avformat_alloc_output_context2(&format, &m_container.muxer(), nullptr, "") < 0)
        return false;
    m_format.reset(format);
    m_format->pb = m_bytes.get();
    m_format->io_open = refuseOtherFiles;
    m_format->flush_packets = 0;  // else each one is a call of the system
    // How early the packets of MPEG streams may arrive; at 0 no picture could arrive in time.
    m_format->max_delay = 700000;
    return true;
}

int Muxer::writeBytes(void *muxer, BytesToWrite bytes, int length)
{
    auto self = static_cast<Muxer *>(muxer);
    if (self->m_stream ? self->m_stream->writeAt(self->m_position, bytes, length) != length
                       : !self->m_file.writeAt(self->m_position, bytes, length)) {
        self->m_writeFailed = true;
        return AVERROR(EIO);
    }
    self->m_position += length;
    self->m_size = std::max(self->m_size, self->m_position);
    return length;
}

int64_t Muxer::seekBytes(void *muxer, int64_t offset, int whence)
{
    auto self = static_cast<Muxer *>(muxer);
    if (whence == AVSEEK_SIZE)
        return self->m_size;
    // FFmpeg turns every other way to seek into this one.
    if ((whence & ~AVSEEK_FORCE) != SEEK_SET || offset < 0)
        return AVERROR(EINVAL);
    return self->m_position = offset;
}

AVStream *Muxer::addStream()
{
    m_lastTimes.push_back(AV_NOPTS_VALUE);
    return avformat_new_stream(m_format.get(), nullptr);
}

bool Muxer::addChapter(const OutputChapter &chapter)
{
    auto added = static_cast<AVChapter *>(av_mallocz(sizeof(AVChapter)));
    int count = int(m_format->nb_chapters);
    if (!added || av_dynarray_add_nofree(&m_format->chapters, &count, added) < 0) {
        av_free(added);
        return false;
    }
    m_format->nb_chapters = unsigned(count);
    added->id = count;
    added->time_base = kMicroseconds;
    added->start = chapter.start;
    added->end = chapter.end;
    return av_dict_set(&added->metadata, "title", chapter.title.c_str(), 0) >= 0;
}

bool Muxer::begin(const std::vector<OutputChapter> &chapters)
{
    return m_format->nb_streams > 0 &&
           std::all_of(chapters.begin(), chapters.end(),
                       [this](const OutputChapter &chapter) { return addChapter(chapter); }) &&
           avformat_write_header(m_format.get(), nullptr) >= 0 && flush();
}

bool Muxer::write(AVPacket &packet, int stream, AVRational timeBase)
{
    packet.stream_index = stream;
    packet.pos = -1;
    av_packet_rescale_ts(&packet, timeBase, m_format->streams[stream]->time_base);

    // Most containers refuse a packet that is not later than the one before, and the others one
    // that is earlier. Their coarser clocks bring that about, and so do damaged inputs.
    const int step = m_format->oformat->flags & AVFMT_TS_NONSTRICT ? 0 : 1;
    int64_t &last = m_lastTimes[size_t(stream)];
    if (packet.dts != AV_NOPTS_VALUE) {
        if (last != AV_NOPTS_VALUE)
            packet.dts = std::max(packet.dts, last + step);
        packet.pts = std::max(packet.pts, packet.dts);
        last = packet.dts;
    }
    return av_interleaved_write_frame(m_format.get(), &packet) >= 0 && !m_writeFailed;
}

bool Muxer::flush()
{
    avio_flush(m_bytes.get());
    return m_bytes->error >= 0 && !m_writeFailed;
}

bool Muxer::finish()
{
    return av_write_trailer(m_format.get()) >= 0 && flush();
}

bool Muxer::commit()
{
    return m_stream || m_file.commit();
}
