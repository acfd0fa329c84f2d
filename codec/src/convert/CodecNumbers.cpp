#include "CodecNumbers.h"

#include "orv_convert.h"

#include <utility>

namespace {

constexpr std::pair<OrvCodec, AVCodecID> kCodecs[] = {
    {OrvCodecMpeg1, AV_CODEC_ID_MPEG1VIDEO},
    {OrvCodecMpeg2, AV_CODEC_ID_MPEG2VIDEO},
    {OrvCodecH263, AV_CODEC_ID_H263},
    {OrvCodecMjpeg, AV_CODEC_ID_MJPEG},
    {OrvCodecMpeg4, AV_CODEC_ID_MPEG4},
    {OrvCodecMsMpeg4v3, AV_CODEC_ID_MSMPEG4V3},
    {OrvCodecWmv1, AV_CODEC_ID_WMV1},
    {OrvCodecWmv2, AV_CODEC_ID_WMV2},
    {OrvCodecFlv1, AV_CODEC_ID_FLV1},
    {OrvCodecDv, AV_CODEC_ID_DVVIDEO},
    {OrvCodecH264, AV_CODEC_ID_H264},
    {OrvCodecTheora, AV_CODEC_ID_THEORA},
    {OrvCodecVc1, AV_CODEC_ID_VC1},
    {OrvCodecWmv3, AV_CODEC_ID_WMV3},
    {OrvCodecVp8, AV_CODEC_ID_VP8},
    {OrvCodecVp9, AV_CODEC_ID_VP9},
    {OrvCodecDx50, AV_CODEC_ID_MPEG4},
    {OrvCodecXvid, AV_CODEC_ID_MPEG4},
    {OrvCodecH265, AV_CODEC_ID_HEVC},
    {OrvCodecPcm16, AV_CODEC_ID_PCM_S16LE},
    {OrvCodecPcm16BigEndian, AV_CODEC_ID_PCM_S16BE},
    {OrvCodecMuLaw, AV_CODEC_ID_PCM_MULAW},
    {OrvCodecALaw, AV_CODEC_ID_PCM_ALAW},
    {OrvCodecPcm32, AV_CODEC_ID_PCM_S32LE},
    {OrvCodecPcm24BigEndian, AV_CODEC_ID_PCM_S24BE},
    {OrvCodecAdpcmImaQt, AV_CODEC_ID_ADPCM_IMA_QT},
    {OrvCodecAdpcmSwf, AV_CODEC_ID_ADPCM_SWF},
    {OrvCodecAmrNb, AV_CODEC_ID_AMR_NB},
    {OrvCodecMp2, AV_CODEC_ID_MP2},
    {OrvCodecMp3, AV_CODEC_ID_MP3},
    {OrvCodecAac, AV_CODEC_ID_AAC},
    {OrvCodecAc3, AV_CODEC_ID_AC3},
    {OrvCodecVorbis, AV_CODEC_ID_VORBIS},
    {OrvCodecWma1, AV_CODEC_ID_WMAV1},
    {OrvCodecWma2, AV_CODEC_ID_WMAV2},
    {OrvCodecFlac, AV_CODEC_ID_FLAC},
    {OrvCodecAlac, AV_CODEC_ID_ALAC},
    {OrvCodecWmaPro, AV_CODEC_ID_WMAPRO},
    {OrvCodecEac3, AV_CODEC_ID_EAC3},
};

}  // namespace

AVCodecID ffmpegCodec(int32_t codec)
{
    for (const auto &[number, id] : kCodecs) {
        if (number == codec)
            return id;
    }
    return AV_CODEC_ID_NONE;
}

uint32_t codecTag(int32_t codec)
{
    return codec == OrvCodecXvid || codec == OrvCodecDx50 ? uint32_t(codec) : 0;
}
