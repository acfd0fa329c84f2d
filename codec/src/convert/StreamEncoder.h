#pragma once

#include "Muxer.h"

#include <map>

/// Hands frames, of pictures or of sound, to an encoder and its packets to a stream of the muxer.
class StreamEncoder
{
public:
    explicit StreamEncoder(Muxer &muxer)
        : m_muxer(muxer)
    {
    }

    /// The settings to fill in before `open`; null without an encoder.
    AVCodecContext *prepare(const AVCodec *encoder);

    /// `tag` as from codecTag. False when encoder or container refuse the settings.
    [[nodiscard]] bool open(uint32_t tag = 0);

    const AVCodecContext &codec() const { return *m_codec; }

    /// A duration other than 0 is passed on to the packet with the frame's time.
    [[nodiscard]] bool write(const AVFrame &frame, int64_t duration = 0);

    /// After the last frame: one packet at most of those that the encoder still holds.
    enum class Drained { Partly, Wholly, Failed };
    [[nodiscard]] Drained drain();

private:
    int passPacket();

    Muxer &m_muxer;
    CodecPointer m_codec;
    PacketPointer m_packet;
    int m_stream = -1;
    bool m_isDraining = false;
    std::map<int64_t, int64_t> m_durations;  // by time, of the frames in the encoder
};
