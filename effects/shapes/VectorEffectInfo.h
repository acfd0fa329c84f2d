#pragma once

#include "ParamTable.h"

#include <cstdint>

class QVectorgrapEffect;

enum class VectorEffType : std::uint32_t {
    None = 0,
    Normal = 1,
    Rectangle = 2,
    RoundedRect = 3,
    Cloud = 4,
    Bubble1 = 5,
    Bubble2 = 6,
    Flower = 7,
    Arrow1 = 8,
    Arrow2 = 9,
    Arrow3 = 10,
    Arrow4 = 11,
    Arrow5 = 12,
    Arrow6 = 13,
};

// The parameters of a shape. Opacities and the thickness are percentages; a colour is a fraction of
// kAllShapeColours, a number with four bits each of red, green and blue.
constexpr const char *kFillStyle = "Fill Style";
constexpr const char *kFillColor = "Fill Color";
constexpr const char *kFillOpacity = "Fill Opacity";
constexpr const char *kOutlineStyle = "Outline Style";
constexpr const char *kOutlineColor = "Outline Color";
constexpr const char *kOutlineThickness = "Outline Thickness";
constexpr const char *kOutlineOpacity = "Outline Opacity";
constexpr double kAllShapeColours = 4095;

constexpr int kMostVectorParams = 10;

/// Minimum and maximum only describe: no value is limited to them.
struct VectorEffParamInfo
{
    const char *name = nullptr;
    std::uint32_t type = 0;
    double minValue = 0;
    double maxValue = 0;
    double defaultValue = 0;
};

struct VectorEffInfo
{
    VectorEffType type = VectorEffType::None;
    const char *name = nullptr;
    void (QVectorgrapEffect::*draw)() = nullptr;
    std::int32_t paramCount = 0;
    VectorEffParamInfo params[kMostVectorParams] = {};
};

/// All shapes, ended by an empty row. The manager's setters write into it, without a lock.
extern VectorEffInfo VectorEffectInfo[];

inline constexpr ParamTable<VectorEffInfo> kVectorEffects(VectorEffectInfo);
