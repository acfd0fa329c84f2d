#pragma once

#include "PacketReader.h"

#include <functional>

/// Feeds the packets of one stream to its decoder and takes the frames, of pictures or of sound.
class StreamDecoder
{
public:
    explicit StreamDecoder(PacketReader &packets);

    /// False when there is no decoder for the stream. 0 threads: chosen from the processor count.
    [[nodiscard]] bool open(int stream, int threads);

    int stream() const { return m_stream; }
    AVCodecContext &codec() const { return *m_codec; }

    /// The packets have been set to another place since the last step.
    bool outdated() const { return m_generation != m_packets.generation(); }

    /// It has got its last packet.
    bool ended() const { return m_ended; }

    /// One packet or one frame at most; a packet that `admits` refuses is dropped. After `Ready`
    /// the frame is there until the next step.
    ReadStep step(const std::function<bool(const AVPacket &)> &admits);
    const AVFrame &frame() const { return *m_frame; }

private:
    PacketReader &m_packets;
    CodecPointer m_codec;
    FramePointer m_frame;
    int m_stream = -1;
    int m_generation = -1;  // of the packets in the decoder
    bool m_ended = false;
};
