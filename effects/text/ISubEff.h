#pragma once

#include <cstdint>

namespace SubtitleEffect {

/// The parts of an animation that are written; one bit for each.
enum EffectUsingType : int {
    UseEnter = 1,
    UseExit = 2,
    UseEnterAndExit = 3,
};

constexpr double kMissingParam = -65535.0;

}  // namespace SubtitleEffect

/// Writes one subtitle line as ASS text with the tags of an effect. Times are milliseconds from the
/// line's start. One thread at a time.
///
/// Callers outside the program rely on the order of the operations.
class ISubEff
{
public:
    virtual ~ISubEff() = default;

    /// The script resolution, in which all positions and sizes of the output are given.
    virtual bool SetResXY(std::uint32_t x, std::uint32_t y) = 0;
    virtual void GetResXY(std::uint32_t &x, std::uint32_t &y) = 0;
    /// The video picture, in pixels.
    virtual bool SetCanvasWH(std::uint32_t w, std::uint32_t h) = 0;
    virtual void GetCanvasWH(std::uint32_t &w, std::uint32_t &h) = 0;
    virtual bool SetFontSize(std::uint32_t size) = 0;
    virtual std::uint32_t GetFontSize() = 0;
    /// The line's anchor, in fractions of the picture.
    virtual bool SetPosition(double x, double y) = 0;
    virtual void GetPosition(double &x, double &y) = 0;
    /// In percent.
    virtual bool SetScale(std::uint32_t x, std::uint32_t y) = 0;
    virtual void GetScale(std::uint32_t &x, std::uint32_t &y) = 0;
    virtual bool SetSpace(double x, double y) = 0;
    virtual void GetSpace(double &x, double &y) = 0;
    /// Primary, secondary, outline and shadow as 0xAARRGGBB. Set the outline size first: an outline
    /// of size 0 is made transparent here.
    virtual bool SetColor(std::uint32_t c1, std::uint32_t c2, std::uint32_t c3,
                          std::uint32_t c4) = 0;
    /// As 0x00BBGGRR.
    virtual void GetColor(std::uint32_t &c1, std::uint32_t &c2, std::uint32_t &c3,
                          std::uint32_t &c4) = 0;
    virtual bool SetDuration(std::uint64_t duration) = 0;
    virtual std::uint64_t GetDuration() = 0;
    virtual bool SetAngle(double degrees) = 0;
    virtual double GetAngle() = 0;
    virtual bool SetOutlineSize(double size) = 0;
    /// The size that the geometry allows for: at least 0.5.
    virtual double GetOutlineSize() = 0;
    /// The unrotated box of the text, in fractions of the picture.
    virtual bool SetTextRectWH(double w, double h) = 0;
    virtual void GetTextRectWH(double &w, double &h) = 0;
    /// The moment for a still picture of the line.
    virtual std::uint64_t GetProperTime() = 0;
    /// As the tag \a counts: 1 to 3 bottom, 5 to 7 top, 9 to 11 middle. False for other values.
    virtual bool SetAlignment(std::uint32_t alignment) = 0;
    virtual std::uint32_t GetAlignment() = 0;
    /// False when the effect writes an alignment of its own.
    virtual bool GetAlignmentEnable() = 0;
    /// From the entrance's start to the exit's end. An empty window stands for the whole duration.
    virtual bool SetMotionTime(std::uint64_t start, std::uint64_t end) = 0;
    virtual void GetMotionTime(std::uint64_t &start, std::uint64_t &end) = 0;
    /// False for an effect that is not animated.
    virtual bool SetTransitionDuration(std::uint64_t enter, std::uint64_t exit) = 0;
    /// Writes only what the effect has a parameter for.
    virtual void GetTransitionDuration(std::uint64_t &enter, std::uint64_t &exit) = 0;
    /// Whether another effect writes the other of entrance and exit.
    virtual void SetIsCombined(bool combined) = 0;
    virtual void SetFrameRate(int num, int den) = 0;
    virtual void SetUsingType(SubtitleEffect::EffectUsingType type) = 0;
    virtual bool SetParam(const char *name, double value) = 0;
    virtual bool SetParam(int index, double value) = 0;
    /// kMissingParam when there is no such parameter.
    virtual double GetParam(const char *name) = 0;
    virtual double GetParam(int index) = 0;
    /// The UTF-8 `text` with the effect's tags, or null when there is nothing to show. Each line of
    /// it is one ASS event; the tag \sts(start,length), which the caller must take out, gives an
    /// event a time window of its own. The result lives until the next call.
    ///
    /// A change from 0 to 0 ms means "at once". A caller whose renderer stretches it over the whole
    /// event, as libass does, lets it end at 1 ms.
    virtual const char *ProcessString(const char *text) = 0;
    /// `text` as it is, behind the tags for its place. The result lives until the next call.
    virtual const char *GetNormalAssTypeString(const char *text) = 0;
};
