#pragma once

#include "SoundSource.h"
#include "StreamEncoder.h"

/// Encodes interleaved float samples, in runs of any length that follow each other without a gap.
class SoundEncoder
{
public:
    explicit SoundEncoder(Muxer &muxer)
        : m_container(muxer.container())
        , m_encoder(muxer)
    {
    }

    /// `input` holds where the settings say nothing.
    [[nodiscard]] bool open(const SoundEncoding &encoding, const SoundSource::Facts &input);

    /// Of the samples that it takes.
    const SoundShape &shape() const { return m_shape; }

    /// Samples of each channel so far.
    int64_t position() const { return m_encoded + int64_t(m_waiting.size()) / m_shape.channels(); }

    [[nodiscard]] bool write(const std::vector<float> &samples);

    /// Encodes the last samples, which do not fill a frame.
    [[nodiscard]] bool finish();

    StreamEncoder &stream() { return m_encoder; }

private:
    bool encode(const float *samples, int count);

    const ContainerFormat m_container;
    StreamEncoder m_encoder;
    SoundShape m_shape;
    ResamplerPointer m_converter;  // to the encoder's sample format
    std::vector<float> m_waiting;
    int64_t m_encoded = 0;
};
