#pragma once

#include "JobControl.h"
#include "Muxer.h"
#include "TimeRange.h"

#include <deque>

/// Copies the picture and the sound stream of an input into another container, packet by packet.
class StreamCopy
{
public:
    StreamCopy(std::unique_ptr<MediaInput> input, const ContainerFormat &container,
               JobControl &control);

    /// A kind of stream that the container never has is left out.
    [[nodiscard]] bool open(const MediaAddress &output, const std::vector<OutputChapter> &chapters);

    /// From the key frame at or before the start. Completes the output under its name.
    [[nodiscard]] bool run(const TimeRange &range);

private:
    struct Stream
    {
        int input = -1;
        int output = -1;
        bool isVideo = false;
        bool hasBegun = false;
        bool hasEnded = false;
        PacketFilterPointer filter;        // null: the packets fit as they are
        int64_t nextDts = AV_NOPTS_VALUE;  // for a packet that has none
        int64_t closedUp = 0;              // by pictures left out after the first
        std::vector<PacketPointer> held;   // shown after the end; kept if an earlier one needs them
    };

    bool addStream(int index);
    bool addFilter(Stream &stream, AVStream &to) const;
    bool examine(const Stream &stream);
    const AVPacket *packetAhead(int input, int place);
    bool read(AVPacket &packet);
    bool begin();
    void enter();
    std::optional<int64_t> findKey(int64_t from);
    Stream *streamOf(const AVPacket &packet);
    void mendTimes(Stream &stream, AVPacket &packet);
    bool pass(Stream &stream, PacketPointer packet);
    bool write(const Stream &stream, AVPacket &packet);

    const std::unique_ptr<MediaInput> m_input;
    JobControl &m_control;
    Muxer m_muxer;
    std::vector<Stream> m_streams;      // the pictures first
    std::deque<PacketPointer> m_ahead;  // read before the run
    std::vector<OutputChapter> m_chapters;
    TimeRange m_range;
    int64_t m_first = 0;    // the time of the input at which the output begins
    int64_t m_reached = 0;  // the latest end of a packet so far
};
