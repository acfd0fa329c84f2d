#pragma once

#include "StreamDecoder.h"

#include <vector>

/// Decoded sound, interleaved.
struct SoundRun
{
    int64_t position = 0;  // of the first sample, in samples from time 0
    int channels = 0;
    std::vector<float> samples;

    int64_t length() const { return int64_t(samples.size()) / channels; }
    int64_t end() const { return position + length(); }
};

/// Decodes the sound of one stream to float samples, beginning exactly at a given time.
class SoundReader
{
public:
    explicit SoundReader(PacketReader &packets);

    /// More channels and higher rates are converted. False when there is no decoder for the stream.
    [[nodiscard]] bool open(int stream, int mostChannels, int highestRate = 384000);

    int rate() const { return m_rate; }
    int channels() const { return m_channels; }

    /// The next run begins at the time, or later when there is no sound. Only reads on: after going
    /// back the packets must have been set to a place before the time.
    void aim(int64_t time);

    /// One packet or one run at most.
    ReadStep step(SoundRun &run);

    /// Whether the stream is sound at all; noise passes for a frame now and then. Reads on from
    /// where the packets are.
    bool decodes();

private:
    bool needed(const AVPacket &packet);
    void receive(SoundRun &run);
    int64_t placeOf(int64_t stamped);
    bool prepareConversion();

    PacketReader &m_packets;
    StreamDecoder m_decoder;
    ResamplerPointer m_resampler;
    int m_rate = 0;
    int m_channels = 0;
    int64_t m_target = 0;     // in samples
    int64_t m_expected = -1;  // where the next run begins when nothing is missing

    // For how long the timestamps have all been off to the same side, and by how much at least.
    int64_t m_lagStart = 0;
    int64_t m_lag = 0;  // 0: they are not

    int64_t m_error = 0;  // of the latest timestamp
    int64_t m_even = 0;   // for how long they have been even

    // Of the latest packet, in microseconds; one without a timestamp follows on the one before.
    int64_t m_packetTime = 0;
    int64_t m_packetEnd = 0;

    // What m_resampler was made for.
    int m_fromFormat = -1;
    int m_fromRate = 0;
    int m_fromChannels = 0;
};
