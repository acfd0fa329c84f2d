#pragma once

#include "ContainerFormat.h"
#include "FfmpegVersion.h"
#include "PendingFile.h"

/// Puts packets into a container, in a file or on a stream. FFmpeg never learns where that is.
class Muxer
{
public:
    explicit Muxer(const ContainerFormat &container)
        : m_container(container)
    {
    }
    Muxer(const Muxer &) = delete;
    Muxer &operator=(const Muxer &) = delete;

    const ContainerFormat &container() const { return m_container; }

    [[nodiscard]] bool open(const MediaAddress &output);

    /// Between `open` and `begin`; null without memory.
    AVStream *addStream();
    AVCodecParameters &parametersOf(int stream) { return *m_format->streams[stream]->codecpar; }

    /// Writes the header. False also when the container refuses a stream.
    [[nodiscard]] bool begin(const std::vector<OutputChapter> &chapters);

    /// Takes the data out of the packet, whose times count in `timeBase`.
    [[nodiscard]] bool write(AVPacket &packet, int stream, AVRational timeBase);

    /// Writes all that is left. Only `commit` gives a file its name.
    [[nodiscard]] bool finish();
    [[nodiscard]] bool commit();

private:
    struct Free
    {
        void operator()(AVIOContext *bytes) const;
        void operator()(AVFormatContext *format) const { avformat_free_context(format); }
    };

    bool addChapter(const OutputChapter &chapter);
    bool flush();

    static int writeBytes(void *muxer, BytesToWrite bytes, int length);
    static int64_t seekBytes(void *muxer, int64_t offset, int whence);

    const ContainerFormat m_container;
    PendingFile m_file;
    StreamReference m_stream;  // in place of the file
    int64_t m_position = 0;
    int64_t m_size = 0;
    bool m_writeFailed = false;        // some muxers take no notice of that
    std::vector<int64_t> m_lastTimes;  // of decoding, by stream
    std::unique_ptr<AVIOContext, Free> m_bytes;
    std::unique_ptr<AVFormatContext, Free> m_format;
};
