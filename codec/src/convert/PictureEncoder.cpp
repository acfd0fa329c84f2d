#include "PictureEncoder.h"

#include "CodecNumbers.h"
#include "FfmpegVersion.h"
#include "PictureMaker.h"
#include "PictureSource.h"
#include "TimeRange.h"

#include <cmath>

namespace {

constexpr int kUsualQuality = 60;

// About as many ticks has a second for pictures that keep their times. MPEG-4 counts them in 16
// bits, and with many more long QuickTime files would not play.
constexpr int kFineTicks = 30000;

// The encoder lists further ones, which are not part of the standard.
constexpr AVRational kMpeg1Rates[] = {{24000, 1001}, {24, 1},       {25, 1}, {30000, 1001}, {30, 1},
                                      {50, 1},       {60000, 1001}, {60, 1}, {0, 0}};

bool isH26x(const AVCodecContext &codec)
{
    return codec.codec_id == AV_CODEC_ID_H264 || codec.codec_id == AV_CODEC_ID_HEVC;
}

bool isVpx(const AVCodecContext &codec)
{
    return codec.codec_id == AV_CODEC_ID_VP8 || codec.codec_id == AV_CODEC_ID_VP9;
}

bool usesBitRate(const PictureEncoding &encoding)
{
    return encoding.quality <= 0 && encoding.bitRate > 0;
}

bool canKeepTimes(const AVCodecContext &codec, const PictureEncoding &encoding)
{
    switch (codec.codec_id) {
    case AV_CODEC_ID_MPEG4:
    case AV_CODEC_ID_MSMPEG4V3:
    case AV_CODEC_ID_WMV1:
    case AV_CODEC_ID_WMV2:
    case AV_CODEC_ID_FLV1:
    case AV_CODEC_ID_MJPEG:
        return !usesBitRate(encoding);  // they share the bits out by the tick
    default:
        return isH26x(codec) || isVpx(codec);
    }
}

AVRational knownRate(const AVCodecContext &codec, AVRational rate)
{
    if (codec.codec_id == AV_CODEC_ID_DVVIDEO)
        return codec.height == 480 ? AVRational{30000, 1001} : AVRational{25, 1};
    const AVRational *known =
        codec.codec_id == AV_CODEC_ID_MPEG1VIDEO ? kMpeg1Rates : frameRatesOf(*codec.codec);
    if (known)
        return known[av_find_nearest_q_idx(rate, known)];
    av_reduce(&rate.num, &rate.den, rate.num, rate.den, UINT16_MAX);
    return rate;
}

AVPixelFormat pixelFormatFor(const AVCodecContext &codec)
{
    if (codec.codec_id == AV_CODEC_ID_MJPEG)
        return AV_PIX_FMT_YUVJ420P;
    if (codec.codec_id == AV_CODEC_ID_DVVIDEO && codec.height == 480)
        return AV_PIX_FMT_YUV411P;
    const AVPixelFormat *known = pixelFormatsOf(*codec.codec);
    if (!known)
        return AV_PIX_FMT_YUV420P;
    return avcodec_find_best_pix_fmt_of_list(known, AV_PIX_FMT_YUV420P, 0, nullptr);
}

void setColors(AVCodecContext &codec)
{
    // These two cannot be marked, and every decoder takes them for BT.601 at any size.
    const bool isAlways601 =
        codec.codec_id == AV_CODEC_ID_MJPEG || codec.codec_id == AV_CODEC_ID_VP8;
    codec.pix_fmt = pixelFormatFor(codec);
    codec.colorspace =
        isAlways601 ? AVCOL_SPC_SMPTE170M : usualColorSpace(codec.width, codec.height);
    codec.color_range = codec.pix_fmt == AV_PIX_FMT_YUVJ420P ? AVCOL_RANGE_JPEG : AVCOL_RANGE_MPEG;
}

void setQuality(AVCodecContext &codec, const PictureEncoding &encoding)
{
    if (usesBitRate(encoding)) {
        codec.bit_rate = encoding.bitRate;
        return;
    }
    const int quality = encoding.quality > 0 ? std::min(encoding.quality, 100) : kUsualQuality;
    if (isH26x(codec)) {
        av_opt_set_double(codec.priv_data, "crf", 45 - quality * 0.35, 0);
    } else if (isVpx(codec)) {
        av_opt_set_int(codec.priv_data, "crf", std::lround(63 - quality * 0.55), 0);
        // VP8 always has a limit; at a bit for each pixel it is out of the way.
        const double unlimited = av_q2d(codec.framerate) * codec.width * codec.height;
        codec.bit_rate = codec.codec_id == AV_CODEC_ID_VP8 ? int64_t(std::min(unlimited, 1e9)) : 0;
    } else {
        const double scale =
            codec.codec_id == AV_CODEC_ID_THEORA ? quality / 10.0 : 2 + (100 - quality) * 0.29;
        codec.flags |= AV_CODEC_FLAG_QSCALE;
        codec.global_quality = int(scale * FF_QP2LAMBDA);
    }
}

bool setH26xOptions(AVCodecContext &codec, const PictureEncoding &encoding)
{
    static const char *const kPresets[] = {"veryfast", "fast", "medium", "slow"};
    av_opt_set(codec.priv_data, "preset", kPresets[std::clamp(encoding.effort, 0, 3)], 0);
    const bool isH265 = codec.codec_id == AV_CODEC_ID_HEVC;
    if (isH265)
        av_opt_set(codec.priv_data, "x265-params", "log-level=none", 0);  // it prints by itself
    if (encoding.profile <= 0)
        return true;
    const char *profile = nullptr;
    if (encoding.profile == (isH265 ? FF_PROFILE_HEVC_MAIN : FF_PROFILE_H264_MAIN))
        profile = "main";
    else if (!isH265 && encoding.profile == FF_PROFILE_H264_BASELINE)
        profile = "baseline";
    else if (!isH265 && encoding.profile == FF_PROFILE_H264_HIGH)
        profile = "high";
    return profile && av_opt_set(codec.priv_data, "profile", profile, 0) >= 0;
}

}  // namespace

bool PictureEncoder::open(const PictureEncoding &encoding, const Defaults &defaults)
{
    AVCodecContext *codec = m_encoder.prepare(m_container.encoderFor(encoding));
    if (!codec)
        return false;
    const bool isSized = encoding.size.width > 0 && encoding.size.height > 0;
    const MediaInput::Size size = isSized ? encoding.size : defaults.size;
    const int step = takesOddSizes() ? 1 : 2;
    const auto side = [&](int length) {
        return std::max(length / step * step, isSized ? 0 : step);
    };
    codec->width = side(size.width);
    codec->height = side(size.height);
    if (std::min(codec->width, codec->height) < 1 ||
        std::max(codec->width, codec->height) > MediaInput::kLongestSide)
        return false;
    codec->sample_aspect_ratio = {1, 1};
    setColors(*codec);
    if (!setTiming(*codec, encoding, defaults) ||
        (isH26x(*codec) && !setH26xOptions(*codec, encoding)))
        return false;
    setQuality(*codec, encoding);
    if (codec->codec_id == AV_CODEC_ID_VP9)
        av_opt_set_int(codec->priv_data, "row-mt", 1, 0);  // else few threads have work
    if (encoding.keyFramesOnly) {
        codec->gop_size = 1;
        codec->max_b_frames = 0;
    }
    return openConversion(*codec) && m_encoder.open(codecTag(encoding.codec));
}

bool PictureEncoder::setTiming(AVCodecContext &codec, const PictureEncoding &encoding,
                               const Defaults &defaults)
{
    const bool isGiven = encoding.rate.num > 0 && encoding.rate.den > 0;
    m_isConstant = isGiven || !defaults.keepsTimes || !m_container.keepsTimes() ||
                   !canKeepTimes(codec, encoding);
    if (m_isConstant) {
        codec.framerate = knownRate(codec, isGiven ? encoding.rate : defaults.rate);
        codec.time_base = av_inv_q(codec.framerate);
        return codec.framerate.num > 0 && av_q2d(codec.framerate) <= kFastestRate;
    }
    const AVRational rate = av_mul_q(defaults.rate, {defaults.speed, 100});
    const double usual = std::clamp<double>(av_q2d(rate), 1.0 / kFastestRate, kFastestRate);
    codec.framerate = av_d2q(usual, UINT16_MAX);
    // So that a picture at that rate lasts a whole number of them.
    codec.time_base = {1, codec.framerate.num * std::max(kFineTicks / codec.framerate.num, 1)};
    if (isVpx(codec))  // their only way to learn how long a picture lasts
        setTicksPerFrame(codec, int(av_rescale_q(1, av_inv_q(codec.framerate), codec.time_base)));
    return true;
}

bool PictureEncoder::openConversion(const AVCodecContext &codec)
{
    const bool is709 = codec.colorspace == AVCOL_SPC_BT709;
    m_conversion.beginPictures(codec.width, codec.height);
    m_colors.set(matrixOfHeight(codec.height), is709 ? SWS_CS_ITU709 : SWS_CS_ITU601);
    if (codec.pix_fmt != AV_PIX_FMT_YUV420P) {
        const char *matrix = is709 ? "bt709" : "bt601";
        m_conversion.add("scale", {{"in_color_matrix", matrix}, {"out_color_matrix", matrix}});
        m_conversion.add("format", {{"pix_fmts", av_get_pix_fmt_name(codec.pix_fmt)}});
    }
    return m_conversion.open();
}

int64_t PictureEncoder::tickAt(int64_t time) const
{
    return av_rescale_q(time, kMicroseconds, m_encoder.codec().time_base);
}

int64_t PictureEncoder::timeOf(int64_t tick) const
{
    return av_rescale_q(tick, m_encoder.codec().time_base, kMicroseconds);
}

void PictureEncoder::skipTo(int64_t tick)
{
    if (!m_isConstant)
        m_position = std::max(m_position, tick);
}

bool PictureEncoder::write(FramePointer picture, int64_t ticks)
{
    picture = m_conversion.apply(m_colors.apply(std::move(picture)));
    if (!picture)
        return false;
    const AVCodecContext &codec = m_encoder.codec();
    picture->pts = m_position;
    picture->quality = codec.global_quality;
    picture->colorspace = codec.colorspace;
    picture->color_range = codec.color_range;
    m_position += ticks;
    return m_encoder.write(*picture, ticks);
}
