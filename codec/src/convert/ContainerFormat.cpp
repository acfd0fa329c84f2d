#include "ContainerFormat.h"

#include "CodecNumbers.h"

#include <algorithm>
#include <filesystem>

extern "C" {
#include <libavutil/avstring.h>
}

namespace {

// Their usual codecs, H.263 and AMR, take only a few sizes or have no encoder.
constexpr const char *kPhoneFormats = "3gp,3g2";

// The muxers of these streams accept any codec, and write those which they have no number for as
// data that no player knows.
constexpr const char *kMpegFormats = "mpegts,mpeg,vob,dvd,vcd,svcd";
constexpr AVCodecID kMpegCodecs[] = {
    AV_CODEC_ID_MPEG1VIDEO, AV_CODEC_ID_MPEG2VIDEO, AV_CODEC_ID_MPEG4,
    AV_CODEC_ID_H264,       AV_CODEC_ID_HEVC,       AV_CODEC_ID_MP2,
    AV_CODEC_ID_MP3,        AV_CODEC_ID_AC3,        AV_CODEC_ID_DTS};
constexpr AVCodecID kTransportCodecs[] = {AV_CODEC_ID_VC1,  AV_CODEC_ID_AAC,  AV_CODEC_ID_AAC_LATM,
                                          AV_CODEC_ID_EAC3, AV_CODEC_ID_OPUS, AV_CODEC_ID_TRUEHD};
constexpr AVCodecID kProgramCodecs[] = {AV_CODEC_ID_PCM_S16BE, AV_CODEC_ID_PCM_DVD};

// What these muxers write without an error, though players show nothing or at wrong times.
constexpr std::pair<AVCodecID, const char *> kUnplayable[] = {
    {AV_CODEC_ID_AAC, "wav,w64,wtv"},   {AV_CODEC_ID_VORBIS, "wav,w64,avi"},
    {AV_CODEC_ID_SPEEX, "wav,w64,avi"}, {AV_CODEC_ID_ADPCM_SWF, "wav,w64,avi"},
    {AV_CODEC_ID_DTS, "avi"},           {AV_CODEC_ID_EAC3, "avi"},
    {AV_CODEC_ID_FLAC, "caf,asf,wtv"},  {AV_CODEC_ID_PCM_S16BE, "flv"},
    {AV_CODEC_ID_WMAV1, "nut"},         {AV_CODEC_ID_WMAV2, "nut"},
    {AV_CODEC_ID_MJPEG, "wtv"},         {AV_CODEC_ID_WMV2, "wtv"},
    {AV_CODEC_ID_THEORA, "wtv"},
};

// They may hold plain samples, too, but not every player knows them there.
constexpr const char *kCodedSoundOnly = "mp4,psp,ismv";

// They write the display matrix down, the others drop it.
constexpr const char *kTurningFormats = "mov,mp4,ipod,psp,ismv,f4v,3gp,3g2";

template <size_t Count>
bool isAmong(AVCodecID codec, const AVCodecID (&codecs)[Count])
{
    return std::find(codecs, codecs + Count, codec) != codecs + Count;
}

}  // namespace

std::optional<ContainerFormat> ContainerFormat::find(const char *name, const std::string &path)
{
    const bool isNamed = name && *name;
    const AVOutputFormat *muxer = isNamed ? av_guess_format(name, nullptr, nullptr) : nullptr;
    if (!muxer) {
        const std::string extension =
            isNamed ? std::string(".") + name : std::filesystem::path(path).extension().string();
        muxer = av_guess_format(nullptr, extension.c_str(), nullptr);
    }
    if (!muxer || (muxer->flags & AVFMT_NOFILE))
        return std::nullopt;
    return ContainerFormat(muxer);
}

bool ContainerFormat::isOneOf(const char *names) const
{
    return av_match_name(m_muxer->name, names);
}

bool ContainerFormat::takesPictures() const
{
    return m_muxer->video_codec != AV_CODEC_ID_NONE && m_muxer->video_codec != AV_CODEC_ID_PNG;
}

bool ContainerFormat::holds(AVCodecID codec) const
{
    if (!(avcodec_get_type(codec) == AVMEDIA_TYPE_VIDEO ? takesPictures() : takesSound()))
        return false;
    if (codec == m_muxer->video_codec || codec == m_muxer->audio_codec)
        return true;
    if (isOneOf(kMpegFormats)) {
        return isAmong(codec, kMpegCodecs) || (isOneOf("mpegts") ? isAmong(codec, kTransportCodecs)
                                                                 : isAmong(codec, kProgramCodecs));
    }
    if (isOneOf("rm") && avcodec_get_type(codec) == AVMEDIA_TYPE_AUDIO)
        return false;  // its muxer knows only how long a packet of AC-3 lasts
    const auto isUnplayable = [&](const auto &pair) {
        return pair.first == codec && isOneOf(pair.second);
    };
    if (std::any_of(std::begin(kUnplayable), std::end(kUnplayable), isUnplayable))
        return false;
    if (isOneOf(kCodedSoundOnly) && av_get_exact_bits_per_sample(codec) > 0)
        return false;
    const int answer = avformat_query_codec(m_muxer, codec, FF_COMPLIANCE_UNOFFICIAL);
    if (answer >= 0)
        return answer > 0;
    // Those that do not say refuse when they write their header, except the bare streams of one
    // codec, which write whatever they get.
    return !(m_muxer->flags & AVFMT_NOTIMESTAMPS);
}

bool ContainerFormat::holds(const AVCodecParameters &stream) const
{
    if (!holds(stream.codec_id))
        return false;
    if (!isOneOf("flv"))
        return true;
    // The file has numbers for a few rates only. Players take A-law and µ-law for 8 kHz mono, and
    // PCM at a rate without a number for 5.5 kHz.
    switch (stream.codec_id) {
    case AV_CODEC_ID_PCM_ALAW:
    case AV_CODEC_ID_PCM_MULAW:
        return stream.sample_rate == 8000 && stream.ch_layout.nb_channels == 1;
    case AV_CODEC_ID_PCM_U8:
    case AV_CODEC_ID_PCM_S16LE:
        return stream.sample_rate != 8000 && stream.sample_rate != 16000;
    default:
        return true;
    }
}

bool ContainerFormat::keepsOrientation() const
{
    return isOneOf(kTurningFormats);
}

bool ContainerFormat::knowsTag(uint32_t tag, AVCodecID codec) const
{
    return tag != 0 && av_codec_get_id(m_muxer->codec_tag, tag) == codec;
}

bool ContainerFormat::wantsPacketLength(AVCodecID codec) const
{
    return codec == AV_CODEC_ID_OPUS && isOneOf("caf");
}

bool ContainerFormat::tellsWhenShown() const
{
    return !(m_muxer->flags & AVFMT_NOTIMESTAMPS) && !isOneOf("avi,asf,asf_stream");
}

bool ContainerFormat::countsPictures() const
{
    return isOneOf("avi");
}

bool ContainerFormat::keepsTimes() const
{
    return isOneOf("matroska,webm,mp4,mov,ipod,f4v,3gp,3g2,flv,mpegts,asf,nut");
}

bool ContainerFormat::wants(const PictureEncoding &encoding) const
{
    return encoding.codec == OrvCodecUsual ? takesPictures() : encoding.codec != OrvCodecNone;
}

bool ContainerFormat::wants(const SoundEncoding &encoding) const
{
    return encoding.codec == OrvCodecUsual ? takesSound() : encoding.codec != OrvCodecNone;
}

const AVCodec *ContainerFormat::checked(const AVCodec *encoder, AVMediaType type) const
{
    return encoder && encoder->type == type && holds(encoder->id) ? encoder : nullptr;
}

const AVCodec *ContainerFormat::encoderFor(const PictureEncoding &encoding) const
{
    const AVCodecID usual = isOneOf(kPhoneFormats) ? AV_CODEC_ID_H264 : m_muxer->video_codec;
    const AVCodecID codec = encoding.codec == OrvCodecUsual ? usual : ffmpegCodec(encoding.codec);
    return checked(avcodec_find_encoder(codec), AVMEDIA_TYPE_VIDEO);
}

const AVCodec *ContainerFormat::encoderFor(const SoundEncoding &encoding) const
{
    const bool isUsual = encoding.codec == OrvCodecUsual;
    const AVCodecID usual = isOneOf(kPhoneFormats) ? AV_CODEC_ID_AAC : m_muxer->audio_codec;
    const AVCodecID codec = isUsual ? usual : ffmpegCodec(encoding.codec);
    if (encoding.encoderName.empty())
        return checked(avcodec_find_encoder(codec), AVMEDIA_TYPE_AUDIO);
    const AVCodec *named = avcodec_find_encoder_by_name(encoding.encoderName.c_str());
    return named && (isUsual || named->id == codec) ? checked(named, AVMEDIA_TYPE_AUDIO) : nullptr;
}
