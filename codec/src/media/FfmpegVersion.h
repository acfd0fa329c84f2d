#pragma once

#include "Ffmpeg.h"

#include <cstring>

// What differs between the versions of FFmpeg that Debian 12 (5.1) and 13 (7.1) bring.

/// In the time base of the stream. The field has a new name, and the old one is gone.
inline int64_t durationOf(const AVFrame &frame)
{
#if LIBAVUTIL_VERSION_INT >= AV_VERSION_INT(57, 30, 100)
    return frame.duration;
#else
    return frame.pkt_duration;
#endif
}

// FFmpeg 7 calls these fields deprecated, and FFmpeg 5 has no others.
#pragma GCC diagnostic push
#pragma GCC diagnostic ignored "-Wdeprecated-declarations"

/// What an encoder takes; null: anything, or it does not tell.
inline const AVRational *frameRatesOf(const AVCodec &encoder)
{
    return encoder.supported_framerates;
}
inline const AVPixelFormat *pixelFormatsOf(const AVCodec &encoder)
{
    return encoder.pix_fmts;
}
inline const int *sampleRatesOf(const AVCodec &encoder)
{
    return encoder.supported_samplerates;
}
inline const AVSampleFormat *sampleFormatsOf(const AVCodec &encoder)
{
    return encoder.sample_fmts;
}
inline const AVChannelLayout *channelLayoutsOf(const AVCodec &encoder)
{
    return encoder.ch_layouts;
}

inline void setTicksPerFrame(AVCodecContext &encoder, int ticks)
{
    encoder.ticks_per_frame = ticks;
}

/// Calls the picture a whole one, not two fields.
inline void clearFields(AVFrame &picture)
{
    picture.interlaced_frame = picture.top_field_first = 0;
#if LIBAVUTIL_VERSION_INT >= AV_VERSION_INT(58, 7, 100)
    picture.flags &= ~(AV_FRAME_FLAG_INTERLACED | AV_FRAME_FLAG_TOP_FIELD_FIRST);
#endif
}

#pragma GCC diagnostic pop

/// What the write callback of an AVIOContext is given: constant from 7.0 on.
#if LIBAVFORMAT_VERSION_MAJOR >= 61
using BytesToWrite = const uint8_t *;
#else
using BytesToWrite = uint8_t *;
#endif

/// The 3 x 3 numbers that turn the stream's pictures; null when there are none. From 6.1 on the
/// side data of a stream lie in its codec parameters, and the old place stays empty.
inline const uint8_t *displayMatrixOf(const AVStream &stream)
{
    size_t size = 0;
#if LIBAVCODEC_VERSION_INT >= AV_VERSION_INT(60, 30, 100)
    const AVPacketSideData *found =
        av_packet_side_data_get(stream.codecpar->coded_side_data,
                                stream.codecpar->nb_coded_side_data, AV_PKT_DATA_DISPLAYMATRIX);
    const uint8_t *data = found ? found->data : nullptr;
    size = found ? found->size : 0;
#else
    const uint8_t *data = av_stream_get_side_data(&stream, AV_PKT_DATA_DISPLAYMATRIX, &size);
#endif
    return size >= 9 * sizeof(int32_t) ? data : nullptr;
}

/// FFmpeg 7 counts 60000 pictures in a second of a DV tape.
inline void mendAverageRate(AVStream &stream)
{
    constexpr int kAbsurd = 1000;
    if (av_q2d(stream.avg_frame_rate) > kAbsurd)
        stream.avg_frame_rate = stream.r_frame_rate;
}

/// A still of a HEIF file that only later versions read: HEIC, which nothing here expects, or one
/// of the tiles that make a picture, which would pass for the whole.
inline bool isStrangeStill(const AVStream &stream)
{
    const bool isStill = stream.nb_frames == 1 && stream.time_base.den == 1;
    return isStill && (stream.codecpar->codec_id == AV_CODEC_ID_HEVC ||
                       (stream.disposition & AV_DISPOSITION_DEPENDENT));
}

/// Copies codec parameters and side data. False without memory.
inline bool copyParameters(const AVStream &from, AVStream &to)
{
    if (avcodec_parameters_copy(to.codecpar, from.codecpar) < 0)
        return false;
#if LIBAVCODEC_VERSION_INT < AV_VERSION_INT(60, 30, 100)
    for (int i = 0; i < from.nb_side_data; ++i) {
        const AVPacketSideData &data = from.side_data[i];
        uint8_t *copy = av_stream_new_side_data(&to, data.type, data.size);
        if (!copy)
            return false;
        std::memcpy(copy, data.data, data.size);
    }
#endif
    return true;
}
