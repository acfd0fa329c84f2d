#pragma once

#include "MediaAddress.h"
#include "orv_convert.h"

#include <optional>
#include <string>
#include <vector>

// What the setters of the interface write; orv_convert.h says what the values mean. A size, rate,
// quality or count of 0 is one that was not given.

/// A part of a picture in fractions of it.
struct PicturePart
{
    double x = 0.0;
    double y = 0.0;
    double width = 1.0;
    double height = 1.0;
};

struct PictureEncoding
{
    int32_t codec = OrvCodecUsual;
    int effort = 2;
    int profile = 0;
    MediaInput::Size size;
    AVRational rate = {0, 1};
    int quality = 0;
    int bitRate = 0;
    bool keyFramesOnly = false;
};

struct SoundEncoding
{
    int32_t codec = OrvCodecUsual;
    std::string encoderName;
    int channels = 0;
    int rate = 0;
    std::optional<int> sampleFormat;
    int quality = 0;
    int bitRate = 0;
};

struct PictureCrop
{
    MediaInput::Size frame;
    PicturePart part;
    int turn = 0;  // clockwise: 0, 90, 180 or 270
    bool keepsAspect = true;
    uint32_t fillColor = 0xFF000000;
};

struct PictureEffects
{
    int contrast = 100;
    int brightness = 0;
    int saturation = 100;
    int gamma = 100;
    int hue = 0;
};

struct SoundEffects
{
    struct Band
    {
        double frequency;  // Hz
        double gain;       // dB
    };

    int volume = 100;
    int speed = 100;
    int pitch = 100;
    bool speedKeepsPitch = true;
    std::vector<Band> bands;
};

struct SubtitleSettings
{
    int stream = -1;
    std::optional<std::string> file;
    int64_t offset = 0;
    std::string family;
    int scaleX = 100;
    int scaleY = 100;
};

/// What an image and a text have in common as watermarks.
struct WatermarkPlacement
{
    int opacity = 255;
    int scaleX = 100;
    int scaleY = 100;
    bool byAlignment = false;
    int alignment = 17;
    double marginX = 0.0;
    double marginY = 0.0;
    double x = 0.0;
    double y = 0.0;
};

struct ImageWatermark : WatermarkPlacement
{
    std::optional<MediaAddress> source;
    std::optional<MediaAddress> mask;
    PicturePart part;
    int degrees = 0;  // clockwise, 0 to 359
};

struct TextWatermark : WatermarkPlacement
{
    std::string text;
    std::string family;
    int fontSize = 18;
    uint32_t color = 0xFFFFFFFF;
};

struct WatermarkSlot
{
    ImageWatermark image;
    TextWatermark text;
};

struct BackgroundSettings
{
    std::optional<MediaAddress> source;
    SoundEffects effects;
    bool isMixed = true;
    bool repeats = false;
};

struct OutputChapter
{
    int64_t start;
    int64_t end;
    std::string title;
};

/// How one input is read and changed.
struct ClipSettings
{
    int program = 0;
    int soundStream = -1;
    int pictureSpeed = 100;
    PictureCrop crop;
    PictureEffects pictureEffects;
    SoundEffects soundEffects;
    SubtitleSettings subtitle;
};

/// What belongs to the output as a whole.
struct OutputSettings
{
    PictureEncoding pictures;
    SoundEncoding sound;
    std::vector<WatermarkSlot> watermarks;
    std::vector<BackgroundSettings> backgrounds;
    std::vector<OutputChapter> chapters;
};

struct OrvConvParams
{
    ClipSettings clip;
    OutputSettings output;
    int selectedWatermark = 0;
    int selectedBackground = 0;
};
