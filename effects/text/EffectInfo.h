#pragma once

#include "ParamTable.h"

#include <cstdint>

class CSubtitleEffect;

enum class EffType : std::uint32_t {
    None = 0,
    Normal = 1,
    Blur = 2,
    StaticColor = 4,
    Narrow = 5,
    Arcuate = 6,
    Curve = 7,
    Bounce = 8,
    Brake = 10,
    Fall = 12,
    Eddy = 13,
    Flash = 14,
    FadeAll = 15,
    FadeSingly = 16,
    Beat = 17,
    Float = 18,
    PopUp = 20,
    PopUpWord = 21,
    ZoomIn1 = 22,
    ZoomIn2 = 23,
    RotateZoomIn1 = 24,
    RotateZoomIn2 = 25,
    ClockwiseRotateZoomIn1 = 26,
    LeftRoll = 28,
    RightRoll = 29,
    UpRoll = 30,
    DownRoll = 31,
    Reveal = 32,
    Pulsate = 33,
    LeftInsert = 34,
    RightInsert = 35,
    UpInsert = 36,
    DownInsert = 37,
    Push = 38,
    Boom = 39,
    Random = 40,
    Expansion = 41,
    FadeSlideLeft = 43,
    FadeSlideRight = 44,
    FadeSlideUp = 45,
    FadeSlideDown = 46,
    FlyIn = 47,
    LeftScroll = 48,
    RightScroll = 49,
    UpScroll = 50,
    DownScroll = 51,
    Timing1 = 52,
    Timing2 = 53,
    Timing3 = 54,
    CountDown1 = 55,
    CountDown2 = 56,
    CountDown3 = 57,
    GrowShrink = 58,
    Test = 59,
};

enum SubtitleEffectKind : std::uint32_t {
    StaticLook = 1,
    Animated = 2,
};

// The parameters that hold an effect's times, in seconds.
constexpr const char *kEnterDuration = "Enter Duration";
constexpr const char *kExitDuration = "Exit Duration";
constexpr const char *kMotionDuration = "Motion Duration";

/// Minimum and maximum only describe: no value is limited to them.
struct SubtitleEffectParam
{
    const char *name = nullptr;
    double minValue = 0;
    double maxValue = 0;
    double defaultValue = 0;
};

struct SubtitleEffectRow
{
    EffType id = EffType::None;
    SubtitleEffectKind kind = {};
    const char *name = nullptr;
    void (CSubtitleEffect::*generator)(const char *text) = nullptr;
    std::int32_t paramCount = 0;  // descriptors beyond it are invisible
    SubtitleEffectParam params[8] = {};
};

/// All subtitle effects, ended by an empty row. The managers' setters write into it, without a
/// lock.
extern SubtitleEffectRow EffectInfo[];

inline constexpr ParamTable<SubtitleEffectRow> kSubtitleEffects(EffectInfo);
