#pragma once

#include "FilterChain.h"
#include "MatrixChange.h"
#include "StreamEncoder.h"

/// Encodes planar 4:2:0 pictures of one size in the library's colours, one after the other. Times
/// are counted in ticks; at a constant rate each picture lasts one.
class PictureEncoder
{
public:
    /// What holds where the settings say nothing.
    struct Defaults
    {
        MediaInput::Size size;
        AVRational rate = {25, 1};
        int speed = 100;  // percent; pictures that keep their times come that much faster
        bool keepsTimes = true;
    };

    explicit PictureEncoder(Muxer &muxer)
        : m_container(muxer.container())
        , m_encoder(muxer)
    {
    }

    [[nodiscard]] bool open(const PictureEncoding &encoding, const Defaults &defaults);

    MediaInput::Size size() const { return {m_encoder.codec().width, m_encoder.codec().height}; }
    bool takesOddSizes() const { return m_encoder.codec().codec_id == AV_CODEC_ID_MJPEG; }
    bool isConstant() const { return m_isConstant; }

    int64_t tickAt(int64_t time) const;  // the nearest one
    int64_t timeOf(int64_t tick) const;

    /// Where the next picture begins. Pictures that keep their times may begin late.
    int64_t position() const { return m_position; }
    void skipTo(int64_t tick);

    /// Takes over the reference, but never writes into the picture.
    [[nodiscard]] bool write(FramePointer picture, int64_t ticks);

    StreamEncoder &stream() { return m_encoder; }

private:
    bool setTiming(AVCodecContext &codec, const PictureEncoding &encoding,
                   const Defaults &defaults);
    bool openConversion(const AVCodecContext &codec);

    const ContainerFormat m_container;
    StreamEncoder m_encoder;

    // For encoders that need other pictures.
    MatrixChange m_colors;
    FilterChain m_conversion;

    bool m_isConstant = true;
    int64_t m_position = 0;
};
