#include "ConvertSettings.h"
#include "Guarded.h"
#include "OrvPlayer.h"
#include "OverlaySettings.h"
#include "TimeRange.h"
#include "Utf8.h"

#include <cmath>

namespace {

// Far beyond what makes sense, and small enough to reckon with.
constexpr int kLargestPercent = 10000;
constexpr int kLargestSubtitleScale = 1000;
constexpr double kLargestGain = 120;  // dB

/// A call that fails for lack of memory is lost; nothing is thrown into the caller.
template <class Change>
void change(OrvConvParams *params, Change change)
{
    guarded(false, [&] {
        if (params)
            change(*params);
        return true;
    });
}

template <class Change>
void changeSlot(OrvConvParams *params, Change changeSelected)
{
    change(params, [&](OrvConvParams &all) {
        if (size_t(all.selectedWatermark) < all.output.watermarks.size())
            changeSelected(all.output.watermarks[size_t(all.selectedWatermark)]);
    });
}

template <class Change>
void changeImage(OrvConvParams *params, Change changeSelected)
{
    changeSlot(params, [&](WatermarkSlot &slot) { changeSelected(slot.image); });
}

template <class Change>
void changeText(OrvConvParams *params, Change changeSelected)
{
    changeSlot(params, [&](WatermarkSlot &slot) { changeSelected(slot.text); });
}

template <class Change>
void changeBackground(OrvConvParams *params, Change changeSelected)
{
    change(params, [&](OrvConvParams &all) {
        if (size_t(all.selectedBackground) < all.output.backgrounds.size())
            changeSelected(all.output.backgrounds[size_t(all.selectedBackground)]);
    });
}

std::string textOf(const char *text)
{
    return validUtf8(text ? text : "");
}

int percentOf(int64_t value)
{
    return int(std::clamp<int64_t>(value, 0, kLargestPercent));
}

int speedOf(int percent)
{
    return percent > 0 ? percentOf(percent) : 100;
}

int angleOf(int degrees)
{
    return (degrees % 360 + 360) % 360;
}

PicturePart partOf(double x, double y, double width, double height)
{
    return {bounded(x), bounded(y), bounded(width), bounded(height)};
}

MediaAddress addressOf(const OrvPlayer *player)
{
    return player ? player->core->address() : MediaAddress();
}

void setScale(WatermarkPlacement &placement, int64_t x, int64_t y)
{
    placement.scaleX = percentOf(x);
    placement.scaleY = percentOf(y);
}

void setPosition(WatermarkPlacement &placement, double x, double y)
{
    placement.byAlignment = false;
    placement.x = bounded(x);
    placement.y = bounded(y);
}

void setAlignment(WatermarkPlacement &placement, int code)
{
    placement.byAlignment = true;
    placement.alignment = code;
}

}  // namespace

OrvConvParams *OrvConvCreateParams(void)
{
    return new (std::nothrow) OrvConvParams;
}

void OrvConvDestroyParams(OrvConvParams *params)
{
    delete params;
}

void OrvConvAddChapter(OrvConvParams *params, uint64_t start, uint64_t duration, const char *title)
{
    change(params, [&](OrvConvParams &all) {
        const auto time = [](uint64_t value) {
            return int64_t(std::min<uint64_t>(value, kEndless));
        };
        all.output.chapters.push_back({time(start), time(start) + time(duration), textOf(title)});
    });
}

void OrvConvSetVideoCodec(OrvConvParams *params, int32_t codec)
{
    change(params, [&](OrvConvParams &all) { all.output.pictures.codec = codec; });
}

void OrvConvSetAudioCodec(OrvConvParams *params, int32_t codec)
{
    change(params, [&](OrvConvParams &all) { all.output.sound.codec = codec; });
}

void OrvConvSetAudioEncoderName(OrvConvParams *params, const char *name)
{
    change(params, [&](OrvConvParams &all) { all.output.sound.encoderName = textOf(name); });
}

void OrvConvSetH26xOption(OrvConvParams *params, int value)
{
    change(params, [&](OrvConvParams &all) { all.output.pictures.effort = value; });
}

void OrvConvSetVideoProfile(OrvConvParams *params, int profile)
{
    change(params, [&](OrvConvParams &all) { all.output.pictures.profile = profile; });
}

void OrvConvSetVideoSize(OrvConvParams *params, int width, int height)
{
    change(params, [&](OrvConvParams &all) { all.output.pictures.size = {width, height}; });
}

void OrvConvSetVideoFrameRate(OrvConvParams *params, int numerator, int denominator)
{
    change(params, [&](OrvConvParams &all) {
        all.output.pictures.rate = {numerator, denominator};
    });
}

void OrvConvSetVideoQuality(OrvConvParams *params, int quality)
{
    change(params, [&](OrvConvParams &all) { all.output.pictures.quality = quality; });
}

void OrvConvSetVideoBitRate(OrvConvParams *params, int bitRate)
{
    change(params, [&](OrvConvParams &all) { all.output.pictures.bitRate = bitRate; });
}

void OrvConvSetAudioChannels(OrvConvParams *params, int channels)
{
    change(params, [&](OrvConvParams &all) { all.output.sound.channels = channels; });
}

void OrvConvSetAudioSampleRate(OrvConvParams *params, int rate)
{
    change(params, [&](OrvConvParams &all) { all.output.sound.rate = rate; });
}

void OrvConvSetAudioSampleFormat(OrvConvParams *params, int format)
{
    change(params, [&](OrvConvParams &all) {
        all.output.sound.sampleFormat = std::clamp<int>(format, OrvSampleU8, OrvSampleDouble);
    });
}

void OrvConvSetAudioQuality(OrvConvParams *params, int quality)
{
    change(params, [&](OrvConvParams &all) { all.output.sound.quality = quality; });
}

void OrvConvSetAudioBitRate(OrvConvParams *params, int bitRate)
{
    change(params, [&](OrvConvParams &all) { all.output.sound.bitRate = bitRate; });
}

void OrvConvSetAudioEffectA(OrvConvParams *params, int value)
{
    change(params, [&](OrvConvParams &all) { all.clip.soundEffects.volume = percentOf(value); });
}

void OrvConvSetAudioEffectC(OrvConvParams *params, int value)
{
    change(params, [&](OrvConvParams &all) { all.clip.soundEffects.pitch = speedOf(value); });
}

void OrvConvSetSpeedA(OrvConvParams *params, int percent)
{
    change(params, [&](OrvConvParams &all) { all.clip.pictureSpeed = speedOf(percent); });
}

void OrvConvSetSpeedB(OrvConvParams *params, int percent)
{
    change(params, [&](OrvConvParams &all) { all.clip.soundEffects.speed = speedOf(percent); });
}

void OrvConvSetAudioEffectFlag(OrvConvParams *params, int flag)
{
    change(params, [&](OrvConvParams &all) { all.clip.soundEffects.speedKeepsPitch = flag != 0; });
}

void OrvConvSetCropFrameSize(OrvConvParams *params, int width, int height)
{
    change(params, [&](OrvConvParams &all) { all.clip.crop.frame = {width, height}; });
}

void OrvConvSetCropRect(OrvConvParams *params, double x, double y, double width, double height)
{
    change(params, [&](OrvConvParams &all) { all.clip.crop.part = partOf(x, y, width, height); });
}

void OrvConvSetRotation(OrvConvParams *params, int degrees)
{
    change(params, [&](OrvConvParams &all) { all.clip.crop.turn = angleOf(degrees) / 90 * 90; });
}

void OrvConvSetCropFill(OrvConvParams *params, int mode, uint32_t argb)
{
    change(params, [&](OrvConvParams &all) {
        all.clip.crop.keepsAspect = mode != 0;
        all.clip.crop.fillColor = argb;
    });
}

void OrvConvSetVideoEffectA(OrvConvParams *params, int value)
{
    change(params, [&](OrvConvParams &all) { all.clip.pictureEffects.contrast = value; });
}

void OrvConvSetVideoEffectB(OrvConvParams *params, int value)
{
    change(params, [&](OrvConvParams &all) { all.clip.pictureEffects.brightness = value; });
}

void OrvConvSetVideoEffectC(OrvConvParams *params, int value)
{
    change(params, [&](OrvConvParams &all) { all.clip.pictureEffects.saturation = value; });
}

void OrvConvSetVideoEffectD(OrvConvParams *params, int value)
{
    change(params, [&](OrvConvParams &all) { all.clip.pictureEffects.gamma = value; });
}

void OrvConvSetVideoEffectE(OrvConvParams *params, int value)
{
    change(params, [&](OrvConvParams &all) { all.clip.pictureEffects.hue = value; });
}

void OrvConvSetProgramIndex(OrvConvParams *params, int program)
{
    change(params, [&](OrvConvParams &all) { all.clip.program = program; });
}

void OrvConvSetSelectionB(OrvConvParams *params, int value)
{
    change(params, [&](OrvConvParams &all) { all.clip.soundStream = value; });
}

void OrvConvSelectSubtitleStream(OrvConvParams *params, int stream)
{
    change(params, [&](OrvConvParams &all) {
        all.clip.subtitle.stream = stream;
        all.clip.subtitle.file.reset();
    });
}

void OrvConvSetSubtitleFlag(OrvConvParams *params, int flag)
{
    if (flag == 1)
        OrvConvSelectSubtitleStream(params, -1);
}

void OrvConvSetSubtitleFile(OrvConvParams *params, const char *path)
{
    change(params, [&](OrvConvParams &all) { all.clip.subtitle.file = path ? path : ""; });
}

void OrvConvSetSubtitleTimeOffset(OrvConvParams *params, int64_t offset)
{
    change(params, [&](OrvConvParams &all) {
        all.clip.subtitle.offset = std::clamp(offset, -kEndless, kEndless);
    });
}

void OrvConvSetSubtitleFont(OrvConvParams *params, const char *family)
{
    change(params, [&](OrvConvParams &all) { all.clip.subtitle.family = textOf(family); });
}

void OrvConvSetSubtitleStylePair(OrvConvParams *params, int x, int y)
{
    change(params, [&](OrvConvParams &all) {
        all.clip.subtitle.scaleX = std::clamp(x, 0, kLargestSubtitleScale);
        all.clip.subtitle.scaleY = std::clamp(y, 0, kLargestSubtitleScale);
    });
}

void OrvConvSetWatermarkCount(OrvConvParams *params, int count)
{
    change(params,
           [&](OrvConvParams &all) { all.output.watermarks.resize(size_t(std::max(count, 0))); });
}

void OrvConvSelectWatermark(OrvConvParams *params, int index)
{
    change(params, [&](OrvConvParams &all) { all.selectedWatermark = index; });
}

void OrvConvSetImageWmMedia(OrvConvParams *params, OrvPlayer *player)
{
    changeImage(params, [&](ImageWatermark &image) { image.source = addressOf(player); });
}

void OrvConvSetImageWmStream(OrvConvParams *params, OrvStream *stream)
{
    changeImage(params, [&](ImageWatermark &image) { image.source = MediaAddress::of(stream); });
}

void OrvConvSetImageWmStream2(OrvConvParams *params, OrvStream *stream)
{
    changeImage(params, [&](ImageWatermark &image) { image.mask = MediaAddress::of(stream); });
}

void OrvConvSetImageWmFile2(OrvConvParams *params, const char *path)
{
    changeImage(params, [&](ImageWatermark &image) { image.mask = MediaAddress::of(path); });
}

void OrvConvSetImageWmAngle(OrvConvParams *params, int degrees)
{
    changeImage(params, [&](ImageWatermark &image) { image.degrees = angleOf(degrees); });
}

void OrvConvSetImageWmRect(OrvConvParams *params, double x, double y, double width, double height)
{
    changeImage(params, [&](ImageWatermark &image) { image.part = partOf(x, y, width, height); });
}

void OrvConvSetImageWmOpacity(OrvConvParams *params, int opacity)
{
    changeImage(params,
                [&](ImageWatermark &image) { image.opacity = std::clamp(opacity, 0, 255); });
}

void OrvConvSetImageWmPairA(OrvConvParams *params, int64_t x, int64_t y)
{
    changeImage(params, [&](ImageWatermark &image) { setScale(image, x, y); });
}

void OrvConvSetImageWmFixedRealPair(OrvConvParams *params, double x, double y)
{
    changeImage(params, [&](ImageWatermark &image) { setPosition(image, x, y); });
}

void OrvConvSetImageWmModeValue(OrvConvParams *params, int value)
{
    changeImage(params, [&](ImageWatermark &image) { setAlignment(image, value); });
}

void OrvConvSetImageWmModeRealA(OrvConvParams *params, double value)
{
    changeImage(params, [&](ImageWatermark &image) { image.marginX = bounded(value); });
}

void OrvConvSetImageWmModeRealB(OrvConvParams *params, double value)
{
    changeImage(params, [&](ImageWatermark &image) { image.marginY = bounded(value); });
}

void OrvConvSetTextWmText(OrvConvParams *params, const char *content)
{
    changeText(params, [&](TextWatermark &text) { text.text = textOf(content); });
}

void OrvConvSetTextWmFont(OrvConvParams *params, const char *family)
{
    changeText(params, [&](TextWatermark &text) { text.family = textOf(family); });
}

void OrvConvSetTextWmFontSize(OrvConvParams *params, int size)
{
    changeText(params, [&](TextWatermark &text) { text.fontSize = size; });
}

void OrvConvSetTextWmColorA(OrvConvParams *params, uint32_t argb)
{
    changeText(params, [&](TextWatermark &text) { text.color = argb; });
}

void OrvConvSetTextWmOpacity(OrvConvParams *params, int opacity)
{
    changeText(params, [&](TextWatermark &text) { text.opacity = std::clamp(opacity, 0, 255); });
}

void OrvConvSetTextWmPairA(OrvConvParams *params, int64_t x, int64_t y)
{
    changeText(params, [&](TextWatermark &text) { setScale(text, x, y); });
}

void OrvConvSetTextWmFixedRealPair(OrvConvParams *params, double x, double y)
{
    changeText(params, [&](TextWatermark &text) { setPosition(text, x, y); });
}

void OrvConvSetTextWmModeValue(OrvConvParams *params, int value)
{
    changeText(params, [&](TextWatermark &text) { setAlignment(text, value); });
}

void OrvConvSetTextWmModeRealA(OrvConvParams *params, double value)
{
    changeText(params, [&](TextWatermark &text) { text.marginX = bounded(value); });
}

void OrvConvSetTextWmModeRealB(OrvConvParams *params, double value)
{
    changeText(params, [&](TextWatermark &text) { text.marginY = bounded(value); });
}

void OrvConvSetAudioBgCount(OrvConvParams *params, int count)
{
    change(params,
           [&](OrvConvParams &all) { all.output.backgrounds.resize(size_t(std::max(count, 0))); });
}

void OrvConvSelectAudioBg(OrvConvParams *params, int index)
{
    change(params, [&](OrvConvParams &all) { all.selectedBackground = index; });
}

void OrvConvSetAudioBgMedia(OrvConvParams *params, OrvPlayer *player)
{
    changeBackground(params, [&](BackgroundSettings &sound) { sound.source = addressOf(player); });
}

void OrvConvSetAudioBgStream(OrvConvParams *params, OrvStream *audio)
{
    changeBackground(params,
                     [&](BackgroundSettings &sound) { sound.source = MediaAddress::of(audio); });
}

void OrvConvSetAudioBgVolume(OrvConvParams *params, int percent)
{
    changeBackground(params,
                     [&](BackgroundSettings &sound) { sound.effects.volume = percentOf(percent); });
}

void OrvConvSetAudioBgMode(OrvConvParams *params, int mode)
{
    changeBackground(params, [&](BackgroundSettings &sound) { sound.isMixed = mode == 1; });
}

void OrvConvSetAudioBgSwitch(OrvConvParams *params, int on)
{
    changeBackground(params, [&](BackgroundSettings &sound) { sound.repeats = on != 0; });
}

void OrvConvSetAudioBgEqualizer(OrvConvParams *params, const double *frequencies,
                                const double *gains, uint32_t count)
{
    changeBackground(params, [&](BackgroundSettings &sound) {
        sound.effects.bands.clear();
        for (uint32_t i = 0; frequencies && gains && i < count; ++i) {
            if (std::isfinite(frequencies[i]) && std::isfinite(gains[i])) {
                sound.effects.bands.push_back(
                    {frequencies[i], std::clamp(gains[i], -kLargestGain, kLargestGain)});
            }
        }
    });
}

// These values have no meaning for the output.

void OrvConvSetOgvOptionA(OrvConvParams *, int) {}
void OrvConvSetOgvOptionB(OrvConvParams *, int) {}
void OrvConvSetCropOption(OrvConvParams *, int) {}

void OrvConvSetSubtitleStyleA(OrvConvParams *, int) {}
void OrvConvSetSubtitleStyleB(OrvConvParams *, int) {}
void OrvConvSetSubtitleStyleC(OrvConvParams *, int) {}
void OrvConvSetSubtitleStyleD(OrvConvParams *, int) {}
void OrvConvSetSubtitleStyleE(OrvConvParams *, int) {}
void OrvConvSetSubtitleStyleF(OrvConvParams *, int) {}
void OrvConvSetSubtitleStyleG(OrvConvParams *, int) {}
void OrvConvSetSubtitleStyleH(OrvConvParams *, int) {}
void OrvConvSetSubtitleStyleI(OrvConvParams *, int) {}
void OrvConvSetSubtitleRealA(OrvConvParams *, double) {}
void OrvConvSetSubtitleRealB(OrvConvParams *, double) {}

void OrvConvSetImageWmValueA(OrvConvParams *, int) {}
void OrvConvSetImageWmValueB(OrvConvParams *, int) {}
void OrvConvSetImageWmValueC(OrvConvParams *, int) {}
void OrvConvSetImageWmValueD(OrvConvParams *, int) {}
void OrvConvSetImageWmValueE(OrvConvParams *, int) {}
void OrvConvSetImageWmValueF(OrvConvParams *, int) {}
void OrvConvSetImageWmPairB(OrvConvParams *, int, int) {}
void OrvConvSetImageWmPairC(OrvConvParams *, int, int) {}
void OrvConvSetImageWmPairD(OrvConvParams *, int, int) {}
void OrvConvSetImageWmPairE(OrvConvParams *, int, int) {}
void OrvConvSetImageWmRealA(OrvConvParams *, double) {}
void OrvConvSetImageWmRealB(OrvConvParams *, double) {}
void OrvConvSetImageWmRealPair(OrvConvParams *, double, double) {}
void OrvConvSetImageWmSwitchA(OrvConvParams *, int) {}
void OrvConvSetImageWmSwitchB(OrvConvParams *, int) {}
void OrvConvSetImageWmSwitchC(OrvConvParams *, int) {}
void OrvConvSetImageWmSwitchD(OrvConvParams *, int) {}

void OrvConvSetTextWmExtraText(OrvConvParams *, const char *) {}
void OrvConvSetTextWmColorB(OrvConvParams *, uint32_t) {}
void OrvConvSetTextWmColorC(OrvConvParams *, uint32_t) {}
void OrvConvSetTextWmValueA(OrvConvParams *, int) {}
void OrvConvSetTextWmSwitchA(OrvConvParams *, int) {}
void OrvConvSetTextWmSwitchB(OrvConvParams *, int) {}
void OrvConvSetTextWmSwitchC(OrvConvParams *, int) {}
void OrvConvSetTextWmSwitchD(OrvConvParams *, int) {}
void OrvConvSetTextWmSwitchE(OrvConvParams *, int) {}
void OrvConvSetTextWmSwitchF(OrvConvParams *, int) {}
void OrvConvSetTextWmRealA(OrvConvParams *, double) {}
void OrvConvSetTextWmRealB(OrvConvParams *, double) {}
void OrvConvSetTextWmRealC(OrvConvParams *, double) {}
void OrvConvSetTextWmRealD(OrvConvParams *, double) {}

void OrvConvSetAudioBgPairA(OrvConvParams *, int, int) {}
void OrvConvSetAudioBgPairB(OrvConvParams *, int, int) {}
void OrvConvSetAudioBgPairC(OrvConvParams *, int64_t, int) {}
