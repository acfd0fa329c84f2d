#include "QBaseConvertController.h"

#include "FontFamily.h"

#include <algorithm>

using namespace VX_MEDIA_COM;

namespace {

constexpr int kMediumEffort = 2;
constexpr int kH264Baseline = 66;
constexpr int kH265Main = 1;
constexpr int kUsualChannels = 2;
constexpr int kUsualSampleRate = 44100;
constexpr int kStretched = 0;

bool isQuality(int value)
{
    return value != 0 && value != -1;
}

void writeVideo(OrvConvParams *params, const QVideoEncParam &video)
{
    OrvConvSetVideoCodec(params, video.codecId);
    if (video.codecId == OrvCodecH264 || video.codecId == OrvCodecH265) {
        OrvConvSetH26xOption(params, kMediumEffort);
        OrvConvSetVideoProfile(params, video.codecId == OrvCodecH264 ? kH264Baseline : kH265Main);
    } else if (video.codecId == OrvCodecTheora) {
        OrvConvSetOgvOptionA(params, 1);
        OrvConvSetOgvOptionB(params, 1);
    }
    if (video.width != 0 && video.height != 0)
        OrvConvSetVideoSize(params, video.width, video.height);

    if (video.frameRateX100 != 0)
        OrvConvSetVideoFrameRate(params, video.frameRateX100, 100);
    else if (video.frameRateNum != 0)
        OrvConvSetVideoFrameRate(params, video.frameRateNum, video.frameRateDen);

    if (isQuality(video.quality))
        OrvConvSetVideoQuality(params, video.quality);
    else if (video.bitRate != 0)
        OrvConvSetVideoBitRate(params, video.bitRate);
}

void writeAudio(OrvConvParams *params, const QAudioEncParam &audio)
{
    const bool isWidePcm = audio.codecId == OrvCodecPcm16 && audio.bitsPerSample == 32;
    OrvConvSetAudioCodec(params, isWidePcm ? OrvCodecPcm32 : audio.codecId);
    if (audio.codecId == OrvCodecAac)
        OrvConvSetAudioEncoderName(params, "aac");
    OrvConvSetAudioChannels(params, audio.channels != 0 ? audio.channels : kUsualChannels);
    OrvConvSetAudioSampleRate(params, audio.sampleRate != 0 ? audio.sampleRate : kUsualSampleRate);

    if (isQuality(audio.quality))
        OrvConvSetAudioQuality(params, audio.quality);
    else if (audio.bitRate != 0)
        OrvConvSetAudioBitRate(params, audio.bitRate);

    if (audio.bitsPerSample == 24 || audio.bitsPerSample == 32)
        OrvConvSetAudioSampleFormat(params, OrvSampleS32);
    else if (audio.bitsPerSample == 16)
        OrvConvSetAudioSampleFormat(params, OrvSampleS16);
}

void writeAudioEffect(OrvConvParams *params, const QAudioEffectSetting &effect)
{
    OrvConvSetAudioEffectA(params, effect.volume);
    OrvConvSetSpeedA(params, effect.speed);
    OrvConvSetSpeedB(params, effect.speed);
    OrvConvSetAudioEffectC(params, effect.pitch);
    OrvConvSetAudioEffectFlag(params, 1);  // the speed keeps the pitch
}

void writeCrop(OrvConvParams *params, const QCropSettings &crop, const QVideoEncParam &video)
{
    const bool isFrameTurned = crop.cropMode == QCropSettings::kModeTurnedFrame;
    const bool fitsOutput = crop.fillMode != 0 && crop.fitFlag == 1 && !isFrameTurned;
    // Both of these name a size after the rotation, and the library wants the one before it.
    const bool isSizeTurned = isFrameTurned || fitsOutput;
    int width = fitsOutput ? video.width : crop.frameWidth;
    int height = fitsOutput ? video.height : crop.frameHeight;
    if (isSizeTurned && crop.rotation % 180 != 0)
        std::swap(width, height);
    const FractionRect &rect = fitsOutput ? crop.fittedRect : crop.rect;

    OrvConvSetCropFrameSize(params, width, height);
    OrvConvSetRotation(params, crop.rotation);
    OrvConvSetCropOption(params, crop.cropOption);
    OrvConvSetCropFill(params, isSizeTurned ? kStretched : crop.fillMode, crop.fillColor);
    OrvConvSetCropRect(params, rect.x, rect.y, rect.width, rect.height);
}

void writeVideoEffect(OrvConvParams *params, const QVideoEffectSettings &effect)
{
    OrvConvSetVideoEffectA(params, effect.contrast);
    OrvConvSetVideoEffectB(params, effect.brightness);
    OrvConvSetVideoEffectC(params, effect.saturation);
    OrvConvSetVideoEffectD(params, effect.gamma);
    OrvConvSetVideoEffectE(params, effect.hue);
}

void writeSelection(OrvConvParams *params, const QSubtitleValueInfo &selection)
{
    OrvConvSetProgramIndex(params, selection.programIndex);
    OrvConvSetSelectionB(params, selection.audioStream);
    if (selection.subtitleChoice <= selection.embeddedCount)
        OrvConvSelectSubtitleStream(params, std::max(selection.subtitleChoice, 0) - 1);
    else if (selection.subtitleChoice - 1 == selection.embeddedCount)
        OrvConvSetSubtitleFlag(params, 1);
    else
        OrvConvSetSubtitleFile(params, selection.subtitleFile.c_str());
}

void writeSubtitleStyle(OrvConvParams *params, const QSubtitleSettings &style)
{
    OrvConvSetSubtitleStylePair(params, style.scaleX, style.scaleY);
    OrvConvSetSubtitleTimeOffset(params, qint64(style.timeOffsetMs) * 1000);
    OrvConvSetSubtitleFont(params, plainFontFamily(style.fontFamily).c_str());
    OrvConvSetSubtitleStyleA(params, style.styleA);
    OrvConvSetSubtitleStyleB(params, style.styleB);
    OrvConvSetSubtitleStyleC(params, style.styleC);
    OrvConvSetSubtitleStyleD(params, style.styleD);
    OrvConvSetSubtitleStyleE(params, style.styleE);
    OrvConvSetSubtitleStyleF(params, style.styleF);
    OrvConvSetSubtitleStyleG(params, style.styleG);
    OrvConvSetSubtitleStyleH(params, style.styleH);
    OrvConvSetSubtitleStyleI(params, style.styleI);
    OrvConvSetSubtitleRealA(params, style.realAX1000 / 1000.0);
    OrvConvSetSubtitleRealB(params, style.realBX1000 / 1000.0);
}

int countOf(QBaseSubMediaManager *manager)
{
    return manager ? std::max(manager->mediaCount(), 0) : 0;
}

void writeSubMedia(OrvConvParams *params, QBaseSubMediaManager *manager,
                   void (*select)(OrvConvParams *, int))
{
    const int count = countOf(manager);
    for (int i = 0; i < count; ++i) {
        select(params, i);
        manager->refreshMediaConfig(params, manager->findMedia(i));
    }
}

}  // namespace

void QBaseConvertController::setConverterInfo(QBaseConverterInfo *info)
{
    if (!info || info == m_info)
        return;
    m_info = info;
    m_ownInfo.reset();
}

bool QBaseConvertController::setOutputParamConfig(void *params)
{
    auto *const output = static_cast<OrvConvParams *>(params);
    if (!output)
        return false;
    if (m_info->isCopyJob)
        return true;
    writeVideo(output, m_info->video);
    writeAudio(output, m_info->audio);
    writeAudioEffect(output, m_info->audioEffect);
    writeCrop(output, m_info->crop, m_info->video);
    writeVideoEffect(output, m_info->videoEffect);
    writeSelection(output, m_info->selection);
    writeSubtitleStyle(output, m_info->subtitleStyle);
    return true;
}

bool QBaseConvertController::setWatarmarkerConfig(void *params)
{
    auto *const output = static_cast<OrvConvParams *>(params);
    if (!output)
        return false;
    if (m_info->isCopyJob)
        return true;
    QBaseSubMediaManager *const images = m_info->imageWatarmarkManager();
    QBaseSubMediaManager *const texts = m_info->textWatarmarkManager();
    QBaseSubMediaManager *const sounds = m_info->audioBgManager();
    OrvConvSetWatermarkCount(output, std::max(countOf(images), countOf(texts)));
    OrvConvSetAudioBgCount(output, countOf(sounds));
    writeSubMedia(output, images, OrvConvSelectWatermark);
    writeSubMedia(output, texts, OrvConvSelectWatermark);
    writeSubMedia(output, sounds, OrvConvSelectAudioBg);
    return true;
}
