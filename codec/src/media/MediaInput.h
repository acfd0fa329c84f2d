#pragma once

#include "AviTimes.h"
#include "OrvStream.h"
#include "StrayTimes.h"
#include "TimeJumps.h"

#include <atomic>
#include <string>

/// An opened container. All times are microseconds from its start, rounded down, so that going to a
/// time that was reported finds the same picture again.
class MediaInput
{
public:
    static constexpr int64_t kNoTime = INT64_MIN;
    static constexpr int kLongestSide = 16384;  // pixels; larger pictures are refused

    /// `stopFlag` outlives the input; once it is set, it acts as `abort` does.
    explicit MediaInput(const std::atomic<bool> *stopFlag)
        : m_stopFlag(stopFlag)
    {
    }
    MediaInput() = default;
    MediaInput(const MediaInput &) = delete;
    MediaInput &operator=(const MediaInput &) = delete;

    /// Answer false when there is neither a picture nor a sound stream that can be decoded.
    [[nodiscard]] bool openFile(const char *path);
    [[nodiscard]] bool openStream(OrvStream *stream);

    /// Accepts a file without picture and sound, too.
    [[nodiscard]] bool openSubtitleFile(const char *path);
    void close();

    /// Any thread: the running call and every later one fail at once, until `resume`.
    void abort() { m_aborted = true; }
    void resume() { m_aborted = false; }
    bool aborted() const { return m_aborted || (m_stopFlag && *m_stopFlag); }

    /// Bytes that are there could not be read, so the end of reading was not that of the medium.
    /// `isBrokenOff`: since the latest seek, `failed`: since the opening.
    bool isBrokenOff() const { return m_format && m_format->pb && m_format->pb->error < 0; }
    bool failed() const { return m_hasFailed || isBrokenOff(); }

    /// Null when nothing is open.
    AVFormatContext *format() const { return m_format.get(); }
    AVStream &stream(int index) const { return *m_format->streams[index]; }

    /// The streams to show and to hear, -1 without one. A cover picture is no video.
    int video() const { return m_video; }
    int audio() const { return m_audio; }

    /// Only the streams of this program exist from now on; false when there is no such program.
    bool selectProgram(int program);
    bool inProgram(int stream) const;

    struct Size
    {
        int width = 0;
        int height = 0;
    };

    /// Of the pictures as coded, and with square pixels; 0 x 0 without video.
    Size codedSize() const;
    Size displaySize() const;
    double pixelAspect() const;  // width of a pixel over its height

    int64_t duration() const;  // 0: unknown
    int64_t origin() const { return m_origin; }

    /// Above 0. Reads to the end and goes back to the start when the container does not say it,
    /// since an estimate from the bit rate may be far off.
    int64_t findDuration();

    /// NoTime for a missing timestamp.
    int64_t timeOf(int stream, int64_t timestamp) const;

    /// The last timestamp that is not after the time.
    int64_t timestampOf(int stream, int64_t time) const;

    /// False at the end, after an abort and when reading fails for good. A packet whose timestamps
    /// are damaged comes without any: it follows on the one before.
    bool read(AVPacket *packet);

    /// Goes to the key frame at or before the time; stream -1: of the one to show, or to hear. Some
    /// containers only come near it.
    bool seek(int stream, int64_t time);

private:
    bool open();
    bool openContainer();
    bool reopen();
    void readAnew();
    bool beginAnew();
    bool seekToKey(int stream, int64_t timestamp);
    bool seekToStart(int stream, int64_t timestamp);
    void chooseStreams();
    void findOrigin();
    void findJumps();
    bool durationInDoubt() const;
    int64_t measureDuration();
    bool readPacket(AVPacket *packet);
    bool playable(const AVStream &stream) const;

    StreamReference m_stream;
    std::string m_address;   // of a file
    int64_t m_position = 0;  // in m_stream
    int64_t m_origin = 0;
    int64_t m_measured = 0;  // duration; 0: the container's holds
    TimeJumps m_jumps;
    StrayTimes m_strays;
    AviTimes m_aviTimes;
    bool m_atStart = false;    // nothing has been read since the opening
    bool m_isChained = false;  // can only be read from the start
    bool m_hasFailed = false;  // before the latest seek
    int m_program = -1;
    int m_video = -1;
    int m_audio = -1;
    bool m_mayBeTextOnly = false;
    std::atomic<bool> m_aborted{false};
    const std::atomic<bool> *const m_stopFlag = nullptr;

    // The container reads the bytes, and these ask the members above: they go in reverse order.
    std::unique_ptr<AVIOContext, void (*)(AVIOContext *)> m_bytes{nullptr, nullptr};
    InputPointer m_format;

    static int readBytes(void *input, uint8_t *buffer, int length);
    static int64_t seekBytes(void *input, int64_t offset, int whence);
};
