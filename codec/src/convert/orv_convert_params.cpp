#include "ConvertSettings.h"
#include "Guarded.h"
#include "OrvPlayer.h"
#include "OverlaySettings.h"
#include "TimeRange.h"
#include "Utf8.h"

#include <cmath>
#include <tuple>

namespace {

// Far beyond what makes sense, and small enough to reckon with.
constexpr int kLargestPercent = 10000;
constexpr int kLargestSubtitleScale = 1000;
constexpr double kLargestGain = 120;  // dB

template <class Record>
Record *selected(std::vector<Record> &records, int index)
{
    return size_t(index) < records.size() ? &records[size_t(index)] : nullptr;
}

/// The only record of its type, or the selected one; null without a selection.
template <class Record>
Record *find(OrvConvParams &all)
{
    ClipSettings &clip = all.clip;
    OutputSettings &output = all.output;
    return std::get<Record *>(std::tuple(
        &clip, &clip.crop, &clip.pictureEffects, &clip.soundEffects, &clip.subtitle, &output,
        &output.pictures, &output.sound, &all, selected(output.watermarks, all.selectedWatermark),
        selected(output.backgrounds, all.selectedBackground)));
}

/// A call that fails for lack of memory is lost; nothing is thrown into the caller.
template <class Record, class Change>
void change(OrvConvParams *params, Change change)
{
    guarded(false, [&] {
        if (Record *record = params ? find<Record>(*params) : nullptr)
            change(*record);
        return true;
    });
}

template <class Record, class Value>
void set(OrvConvParams *params, Value Record::*member, std::common_type_t<Value> value)
{
    change<Record>(params, [&](Record &record) { record.*member = value; });
}

/// `part` is the image or the text of the selected slot.
template <class Part, class Owner, class Value>
void set(OrvConvParams *params, Part WatermarkSlot::*part, Value Owner::*member,
         std::common_type_t<Value> value)
{
    change<WatermarkSlot>(params, [&](WatermarkSlot &slot) { slot.*part.*member = value; });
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

template <class Part>
void setScale(OrvConvParams *params, Part WatermarkSlot::*part, int64_t x, int64_t y)
{
    set(params, part, &Part::scaleX, percentOf(x));
    set(params, part, &Part::scaleY, percentOf(y));
}

template <class Part>
void setPosition(OrvConvParams *params, Part WatermarkSlot::*part, double x, double y)
{
    set(params, part, &Part::byAlignment, false);
    set(params, part, &Part::x, bounded(x));
    set(params, part, &Part::y, bounded(y));
}

template <class Part>
void setAlignment(OrvConvParams *params, Part WatermarkSlot::*part, int code)
{
    set(params, part, &Part::byAlignment, true);
    set(params, part, &Part::alignment, code);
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
    change<OutputSettings>(params, [&](auto &output) {
        const auto time = [](uint64_t value) {
            return int64_t(std::min<uint64_t>(value, kEndless));
        };
        output.chapters.push_back({time(start), time(start) + time(duration), textOf(title)});
    });
}

void OrvConvSetVideoCodec(OrvConvParams *params, int32_t codec)
{
    set(params, &PictureEncoding::codec, codec);
}

void OrvConvSetAudioCodec(OrvConvParams *params, int32_t codec)
{
    set(params, &SoundEncoding::codec, codec);
}

void OrvConvSetAudioEncoderName(OrvConvParams *params, const char *name)
{
    change<SoundEncoding>(params, [&](auto &sound) { sound.encoderName = textOf(name); });
}

void OrvConvSetH26xOption(OrvConvParams *params, int value)
{
    set(params, &PictureEncoding::effort, value);
}

void OrvConvSetVideoProfile(OrvConvParams *params, int profile)
{
    set(params, &PictureEncoding::profile, profile);
}

void OrvConvSetVideoSize(OrvConvParams *params, int width, int height)
{
    set(params, &PictureEncoding::size, {width, height});
}

void OrvConvSetVideoFrameRate(OrvConvParams *params, int numerator, int denominator)
{
    set(params, &PictureEncoding::rate, {numerator, denominator});
}

void OrvConvSetVideoQuality(OrvConvParams *params, int quality)
{
    set(params, &PictureEncoding::quality, quality);
}

void OrvConvSetVideoBitRate(OrvConvParams *params, int bitRate)
{
    set(params, &PictureEncoding::bitRate, bitRate);
}

void OrvConvSetAudioChannels(OrvConvParams *params, int channels)
{
    set(params, &SoundEncoding::channels, channels);
}

void OrvConvSetAudioSampleRate(OrvConvParams *params, int rate)
{
    set(params, &SoundEncoding::rate, rate);
}

void OrvConvSetAudioSampleFormat(OrvConvParams *params, int format)
{
    set(params, &SoundEncoding::sampleFormat,
        std::clamp<int>(format, OrvSampleU8, OrvSampleDouble));
}

void OrvConvSetAudioQuality(OrvConvParams *params, int quality)
{
    set(params, &SoundEncoding::quality, quality);
}

void OrvConvSetAudioBitRate(OrvConvParams *params, int bitRate)
{
    set(params, &SoundEncoding::bitRate, bitRate);
}

void OrvConvSetAudioEffectA(OrvConvParams *params, int value)
{
    set(params, &SoundEffects::volume, percentOf(value));
}

void OrvConvSetAudioEffectC(OrvConvParams *params, int value)
{
    set(params, &SoundEffects::pitch, speedOf(value));
}

void OrvConvSetSpeedA(OrvConvParams *params, int percent)
{
    set(params, &ClipSettings::pictureSpeed, speedOf(percent));
}

void OrvConvSetSpeedB(OrvConvParams *params, int percent)
{
    set(params, &SoundEffects::speed, speedOf(percent));
}

void OrvConvSetAudioEffectFlag(OrvConvParams *params, int flag)
{
    set(params, &SoundEffects::speedKeepsPitch, flag != 0);
}

void OrvConvSetCropFrameSize(OrvConvParams *params, int width, int height)
{
    set(params, &PictureCrop::frame, {width, height});
}

void OrvConvSetCropRect(OrvConvParams *params, double x, double y, double width, double height)
{
    set(params, &PictureCrop::part, partOf(x, y, width, height));
}

void OrvConvSetRotation(OrvConvParams *params, int degrees)
{
    set(params, &PictureCrop::turn, angleOf(degrees) / 90 * 90);
}

void OrvConvSetCropFill(OrvConvParams *params, int mode, uint32_t argb)
{
    set(params, &PictureCrop::keepsAspect, mode != 0);
    set(params, &PictureCrop::fillColor, argb);
}

void OrvConvSetVideoEffectA(OrvConvParams *params, int value)
{
    set(params, &PictureEffects::contrast, value);
}

void OrvConvSetVideoEffectB(OrvConvParams *params, int value)
{
    set(params, &PictureEffects::brightness, value);
}

void OrvConvSetVideoEffectC(OrvConvParams *params, int value)
{
    set(params, &PictureEffects::saturation, value);
}

void OrvConvSetVideoEffectD(OrvConvParams *params, int value)
{
    set(params, &PictureEffects::gamma, value);
}

void OrvConvSetVideoEffectE(OrvConvParams *params, int value)
{
    set(params, &PictureEffects::hue, value);
}

void OrvConvSetProgramIndex(OrvConvParams *params, int program)
{
    set(params, &ClipSettings::program, program);
}

void OrvConvSetSelectionB(OrvConvParams *params, int value)
{
    set(params, &ClipSettings::soundStream, value);
}

void OrvConvSelectSubtitleStream(OrvConvParams *params, int stream)
{
    change<SubtitleSettings>(params, [&](auto &subtitle) {
        subtitle.stream = stream;
        subtitle.file.reset();
    });
}

void OrvConvSetSubtitleFlag(OrvConvParams *params, int flag)
{
    if (flag == 1)
        OrvConvSelectSubtitleStream(params, -1);
}

void OrvConvSetSubtitleFile(OrvConvParams *params, const char *path)
{
    change<SubtitleSettings>(params, [&](auto &subtitle) { subtitle.file = path ? path : ""; });
}

void OrvConvSetSubtitleTimeOffset(OrvConvParams *params, int64_t offset)
{
    set(params, &SubtitleSettings::offset, std::clamp(offset, -kEndless, kEndless));
}

void OrvConvSetSubtitleFont(OrvConvParams *params, const char *family)
{
    change<SubtitleSettings>(params, [&](auto &subtitle) { subtitle.family = textOf(family); });
}

void OrvConvSetSubtitleStylePair(OrvConvParams *params, int x, int y)
{
    set(params, &SubtitleSettings::scaleX, std::clamp(x, 0, kLargestSubtitleScale));
    set(params, &SubtitleSettings::scaleY, std::clamp(y, 0, kLargestSubtitleScale));
}

void OrvConvSetWatermarkCount(OrvConvParams *params, int count)
{
    change<OutputSettings>(
        params, [&](auto &output) { output.watermarks.resize(size_t(std::max(count, 0))); });
}

void OrvConvSelectWatermark(OrvConvParams *params, int index)
{
    set(params, &OrvConvParams::selectedWatermark, index);
}

void OrvConvSetImageWmMedia(OrvConvParams *params, OrvPlayer *player)
{
    change<WatermarkSlot>(params, [&](auto &slot) { slot.image.source = addressOf(player); });
}

void OrvConvSetImageWmStream(OrvConvParams *params, OrvStream *stream)
{
    change<WatermarkSlot>(params,
                          [&](auto &slot) { slot.image.source = MediaAddress::of(stream); });
}

void OrvConvSetImageWmStream2(OrvConvParams *params, OrvStream *stream)
{
    change<WatermarkSlot>(params, [&](auto &slot) { slot.image.mask = MediaAddress::of(stream); });
}

void OrvConvSetImageWmFile2(OrvConvParams *params, const char *path)
{
    change<WatermarkSlot>(params, [&](auto &slot) { slot.image.mask = MediaAddress::of(path); });
}

void OrvConvSetImageWmAngle(OrvConvParams *params, int degrees)
{
    set(params, &WatermarkSlot::image, &ImageWatermark::degrees, angleOf(degrees));
}

void OrvConvSetImageWmRect(OrvConvParams *params, double x, double y, double width, double height)
{
    set(params, &WatermarkSlot::image, &ImageWatermark::part, partOf(x, y, width, height));
}

void OrvConvSetImageWmOpacity(OrvConvParams *params, int opacity)
{
    set(params, &WatermarkSlot::image, &ImageWatermark::opacity, std::clamp(opacity, 0, 255));
}

void OrvConvSetImageWmPairA(OrvConvParams *params, int64_t x, int64_t y)
{
    setScale(params, &WatermarkSlot::image, x, y);
}

void OrvConvSetImageWmFixedRealPair(OrvConvParams *params, double x, double y)
{
    setPosition(params, &WatermarkSlot::image, x, y);
}

void OrvConvSetImageWmModeValue(OrvConvParams *params, int value)
{
    setAlignment(params, &WatermarkSlot::image, value);
}

void OrvConvSetImageWmModeRealA(OrvConvParams *params, double value)
{
    set(params, &WatermarkSlot::image, &ImageWatermark::marginX, bounded(value));
}

void OrvConvSetImageWmModeRealB(OrvConvParams *params, double value)
{
    set(params, &WatermarkSlot::image, &ImageWatermark::marginY, bounded(value));
}

void OrvConvSetTextWmText(OrvConvParams *params, const char *content)
{
    change<WatermarkSlot>(params, [&](auto &slot) { slot.text.text = textOf(content); });
}

void OrvConvSetTextWmFont(OrvConvParams *params, const char *family)
{
    change<WatermarkSlot>(params, [&](auto &slot) { slot.text.family = textOf(family); });
}

void OrvConvSetTextWmFontSize(OrvConvParams *params, int size)
{
    set(params, &WatermarkSlot::text, &TextWatermark::fontSize, size);
}

void OrvConvSetTextWmColorA(OrvConvParams *params, uint32_t argb)
{
    set(params, &WatermarkSlot::text, &TextWatermark::color, argb);
}

void OrvConvSetTextWmOpacity(OrvConvParams *params, int opacity)
{
    set(params, &WatermarkSlot::text, &TextWatermark::opacity, std::clamp(opacity, 0, 255));
}

void OrvConvSetTextWmPairA(OrvConvParams *params, int64_t x, int64_t y)
{
    setScale(params, &WatermarkSlot::text, x, y);
}

void OrvConvSetTextWmFixedRealPair(OrvConvParams *params, double x, double y)
{
    setPosition(params, &WatermarkSlot::text, x, y);
}

void OrvConvSetTextWmModeValue(OrvConvParams *params, int value)
{
    setAlignment(params, &WatermarkSlot::text, value);
}

void OrvConvSetTextWmModeRealA(OrvConvParams *params, double value)
{
    set(params, &WatermarkSlot::text, &TextWatermark::marginX, bounded(value));
}

void OrvConvSetTextWmModeRealB(OrvConvParams *params, double value)
{
    set(params, &WatermarkSlot::text, &TextWatermark::marginY, bounded(value));
}

void OrvConvSetAudioBgCount(OrvConvParams *params, int count)
{
    change<OutputSettings>(
        params, [&](auto &output) { output.backgrounds.resize(size_t(std::max(count, 0))); });
}

void OrvConvSelectAudioBg(OrvConvParams *params, int index)
{
    set(params, &OrvConvParams::selectedBackground, index);
}

void OrvConvSetAudioBgMedia(OrvConvParams *params, OrvPlayer *player)
{
    change<BackgroundSettings>(params, [&](auto &sound) { sound.source = addressOf(player); });
}

void OrvConvSetAudioBgStream(OrvConvParams *params, OrvStream *audio)
{
    change<BackgroundSettings>(params,
                               [&](auto &sound) { sound.source = MediaAddress::of(audio); });
}

void OrvConvSetAudioBgVolume(OrvConvParams *params, int percent)
{
    change<BackgroundSettings>(params,
                               [&](auto &sound) { sound.effects.volume = percentOf(percent); });
}

void OrvConvSetAudioBgMode(OrvConvParams *params, int mode)
{
    set(params, &BackgroundSettings::isMixed, mode == 1);
}

void OrvConvSetAudioBgSwitch(OrvConvParams *params, int on)
{
    set(params, &BackgroundSettings::repeats, on != 0);
}

void OrvConvSetAudioBgEqualizer(OrvConvParams *params, const double *frequencies,
                                const double *gains, uint32_t count)
{
    change<BackgroundSettings>(params, [&](auto &sound) {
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
