#include "SoundEncoder.h"

#include "FfmpegVersion.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr int kFreeFrameSize = 1024;  // for encoders that take any
constexpr int kLowestSampleRate = 1000;

// Lists that end with 0, for encoders that have limits and do not tell them.
constexpr int kFlashRates[] = {11025, 22050, 44100, 0};
constexpr int kWmaRates[] = {8000, 11025, 16000, 22050, 32000, 44100, 48000, 0};
constexpr int kMp2Kilobits[] = {64, 96, 112, 128, 160, 192, 224, 256, 320, 384, 0};

bool isWma(const AVCodec &encoder)
{
    return encoder.id == AV_CODEC_ID_WMAV1 || encoder.id == AV_CODEC_ID_WMAV2;
}

bool isLossless(const AVCodec &encoder)
{
    return avcodec_descriptor_get(encoder.id)->props & AV_CODEC_PROP_LOSSLESS;
}

int nearest(int value, const int *known)
{
    int best = *known;
    for (; *known; ++known) {
        if (std::abs(*known - value) < std::abs(best - value))
            best = *known;
    }
    return best;
}

int knownRate(const AVCodec &encoder, int rate)
{
    const int *known = encoder.id == AV_CODEC_ID_ADPCM_SWF ? kFlashRates
                       : isWma(encoder)                    ? kWmaRates
                                                           : sampleRatesOf(encoder);
    return known ? nearest(rate, known) : std::clamp(rate, kLowestSampleRate, kHighestSampleRate);
}

int mostChannels(const AVCodec &encoder)
{
    if (isWma(encoder) || encoder.id == AV_CODEC_ID_ADPCM_SWF)
        return 2;
    const AVChannelLayout *known = channelLayoutsOf(encoder);
    int most = known ? 1 : kMostChannels;
    for (; known && known->nb_channels; ++known)
        most = std::max(most, known->nb_channels);
    return most;
}

AVChannelLayout knownLayout(const AVCodec &encoder, int channels, const AVChannelLayout &input)
{
    // Encoders that list nothing are at their best with the usual layouts, unless they only store.
    const AVChannelLayout *known = channelLayoutsOf(encoder);
    const bool keepsInput = input.nb_channels == channels && (known || isLossless(encoder));
    const AVChannelLayout wanted = keepsInput ? input : SoundShape::usual(0, channels).layout;
    AVChannelLayout best = wanted;
    for (; known && known->nb_channels; ++known) {
        if (av_channel_layout_compare(known, &wanted) == 0)
            return wanted;
        if (known->nb_channels == channels)
            best = *known;
    }
    return best;
}

/// Formats are numbered by their precision; more of it is nearer than less.
AVSampleFormat knownFormat(const AVCodec &encoder, int wanted)
{
    const auto distance = [wanted](AVSampleFormat format) {
        const int more = av_get_packed_sample_fmt(format) - wanted;
        return more >= 0 ? more : AV_SAMPLE_FMT_NB - more;
    };
    const AVSampleFormat *known = sampleFormatsOf(encoder);
    AVSampleFormat best = *known;
    for (; *known != AV_SAMPLE_FMT_NONE; ++known) {
        if (distance(*known) < distance(best))
            best = *known;
    }
    return best;
}

void setQuality(AVCodecContext &codec, int quality)
{
    const auto setScale = [&codec](double scale) {
        codec.flags |= AV_CODEC_FLAG_QSCALE;
        codec.global_quality = int(scale * FF_QP2LAMBDA);
    };
    const int channels = codec.ch_layout.nb_channels;
    const int kilobits = (24 + quality * 136 / 100) * channels;
    switch (codec.codec_id) {
    case AV_CODEC_ID_MP3:
        return setScale((100 - quality) * 0.09);  // 0 is its best
    case AV_CODEC_ID_VORBIS:
        return setScale(quality / 10.0);
    case AV_CODEC_ID_FLAC:
        codec.compression_level = quality * 8 / 100;
        return;
    case AV_CODEC_ID_MP2:
        codec.bit_rate =
            1000 *
            nearest(codec.sample_rate < 32000 ? std::min(kilobits, 160) : kilobits, kMp2Kilobits);
        return;
    default:
        codec.bit_rate = 1000 * kilobits;
    }
}

}  // namespace

bool SoundEncoder::open(const SoundEncoding &encoding, const SoundSource::Facts &input)
{
    AVCodecContext *codec = m_encoder.prepare(m_container.encoderFor(encoding));
    if (!codec || encoding.channels > kMostChannels)
        return false;
    const AVCodec &encoder = *codec->codec;
    const int channels = encoding.channels > 0
                             ? encoding.channels
                             : std::min(input.shape.channels(), mostChannels(encoder));
    m_shape.rate = knownRate(encoder, encoding.rate > 0 ? encoding.rate : input.shape.rate);
    m_shape.layout = knownLayout(encoder, channels, input.shape.layout);
    const int ownFormat = !isLossless(encoder) ? OrvSampleFloat
                          : input.isDeep       ? OrvSampleS32
                                               : OrvSampleS16;
    codec->sample_fmt = knownFormat(encoder, encoding.sampleFormat.value_or(ownFormat));
    codec->sample_rate = m_shape.rate;
    codec->ch_layout = m_shape.layout;
    codec->time_base = {1, m_shape.rate};
    if (encoding.quality > 0)
        setQuality(*codec, std::min(encoding.quality, 100));
    else if (encoding.bitRate > 0)
        codec->bit_rate = encoding.bitRate;

    SwrContext *converter = nullptr;
    swr_alloc_set_opts2(&converter, &m_shape.layout, codec->sample_fmt, m_shape.rate,
                        &m_shape.layout, AV_SAMPLE_FMT_FLT, m_shape.rate, 0, nullptr);
    m_converter.reset(converter);
    return converter && swr_init(converter) >= 0 && m_encoder.open();
}

bool SoundEncoder::write(const std::vector<float> &samples)
{
    // Damaged sound may be of any loudness or no number at all, which encoders refuse.
    const size_t before = m_waiting.size();
    m_waiting.resize(before + samples.size());
    std::transform(samples.begin(), samples.end(), m_waiting.data() + before, [](float sample) {
        return std::isnan(sample) ? 0.0f : std::clamp(sample, -1.0f, 1.0f);
    });

    const int frameSize = m_encoder.codec().frame_size;
    const int count = frameSize > 0 ? frameSize : kFreeFrameSize;
    const size_t step = size_t(count) * size_t(m_shape.channels());
    size_t done = 0;
    for (; done + step <= m_waiting.size(); done += step) {
        if (!encode(&m_waiting[done], count))
            return false;
    }
    m_waiting.erase(m_waiting.begin(), m_waiting.begin() + ptrdiff_t(done));
    return true;
}

bool SoundEncoder::finish()
{
    const std::vector<float> rest = std::move(m_waiting);
    return rest.empty() || encode(rest.data(), int(rest.size()) / m_shape.channels());
}

bool SoundEncoder::encode(const float *samples, int count)
{
    const FramePointer frame(av_frame_alloc());
    if (!frame)
        return false;
    frame->format = m_encoder.codec().sample_fmt;
    frame->ch_layout = m_shape.layout;
    frame->sample_rate = m_shape.rate;
    frame->nb_samples = count;
    frame->pts = m_encoded;
    m_encoded += count;
    auto bytes = reinterpret_cast<const uint8_t *>(samples);
    return av_frame_get_buffer(frame.get(), 0) >= 0 &&
           swr_convert(m_converter.get(), frame->extended_data, count, &bytes, count) == count &&
           m_encoder.write(*frame);
}
