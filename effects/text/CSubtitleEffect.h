#pragma once

#include "BoxAxis.h"
#include "EffectInfo.h"
#include "EffectTimes.h"
#include "ISubEff.h"
#include "TagText.h"

#include <optional>
#include <vector>

/// The subtitle effect of one row of `EffectInfo`. The row names the generator that writes the
/// tags; a generator takes the encoded text and leaves its result in the object.
class CSubtitleEffect : public ISubEff
{
public:
    CSubtitleEffect(EffType id, SubtitleEffect::EffectUsingType type);

    bool SetResXY(std::uint32_t x, std::uint32_t y) override;
    void GetResXY(std::uint32_t &x, std::uint32_t &y) override;
    bool SetCanvasWH(std::uint32_t w, std::uint32_t h) override;
    void GetCanvasWH(std::uint32_t &w, std::uint32_t &h) override;
    bool SetFontSize(std::uint32_t size) override;
    std::uint32_t GetFontSize() override;
    bool SetPosition(double x, double y) override;
    void GetPosition(double &x, double &y) override;
    bool SetScale(std::uint32_t x, std::uint32_t y) override;
    void GetScale(std::uint32_t &x, std::uint32_t &y) override;
    bool SetSpace(double x, double y) override;
    void GetSpace(double &x, double &y) override;
    bool SetColor(std::uint32_t c1, std::uint32_t c2, std::uint32_t c3, std::uint32_t c4) override;
    void GetColor(std::uint32_t &c1, std::uint32_t &c2, std::uint32_t &c3,
                  std::uint32_t &c4) override;
    bool SetDuration(std::uint64_t duration) override;
    std::uint64_t GetDuration() override;
    bool SetAngle(double degrees) override;
    double GetAngle() override;
    bool SetOutlineSize(double size) override;
    double GetOutlineSize() override;
    bool SetTextRectWH(double w, double h) override;
    void GetTextRectWH(double &w, double &h) override;
    std::uint64_t GetProperTime() override;
    bool SetAlignment(std::uint32_t alignment) override;
    std::uint32_t GetAlignment() override;
    bool GetAlignmentEnable() override;
    bool SetMotionTime(std::uint64_t start, std::uint64_t end) override;
    void GetMotionTime(std::uint64_t &start, std::uint64_t &end) override;
    bool SetTransitionDuration(std::uint64_t enter, std::uint64_t exit) override;
    void GetTransitionDuration(std::uint64_t &enter, std::uint64_t &exit) override;
    void SetIsCombined(bool combined) override;
    void SetFrameRate(int num, int den) override;
    void SetUsingType(SubtitleEffect::EffectUsingType type) override;
    bool SetParam(const char *name, double value) override;
    bool SetParam(int index, double value) override;
    double GetParam(const char *name) override;
    double GetParam(int index) override;
    const char *ProcessString(const char *text) override;
    const char *GetNormalAssTypeString(const char *text) override;

    /// Binds the row of the id and takes its defaults. Without a row the object does nothing.
    void Init();
    void ReleaseDstString() { m_output.reset(); }
    void ReleaseNormalString() { m_normalText.reset(); }
    int GetParamIndex(const char *name) const;
    double GetParamValue(const char *name) const;
    double GetParamValue(int index) const;
    /// No character of an encoded text is one.
    static bool IsSpecialControlChar(const char *, int, int) { return false; }
    /// For the caller to free with `delete[]`.
    static char *ChangeStringToSpecialUtf8(const char *text);

    /// Takes entrance and exit from the parameters, or as these fractions of the duration where
    /// they are not -1, and fits them into the duration.
    void CheckTime(double enterRatio, double exitRatio);
    void FixEnterDurAndExitDur();
    /// Lets an entrance begin a frame late, so that the first frame shows its very start.
    void FixHeadWitrhFrameDuration(std::uint64_t &start, std::uint64_t &enter) const;
    /// Ends a character's entrance (a to b) and exit (c to d) after these lengths. The one that
    /// another effect writes shrinks to the moment of the hand-over.
    void FixCharEnterExitTime(std::uint64_t &a, std::uint64_t &b, std::uint64_t &c,
                              std::uint64_t &d, std::uint64_t enterLength,
                              std::uint64_t exitLength) const;
    /// Entrance and exit are two events; these tags hide the first from the hand-over on and the
    /// second until then.
    void HeadEffectCatchAlphaString();
    void TailEffectCatchAlphaString();

    // Static looks.
    void NormalEffect(const char *text);
    void BlurEffect(const char *text);
    void ColorEffect(const char *text);
    void NarrowEffect(const char *text);
    void ArcuateEffect(const char *text);
    void CurveEffect(const char *text);

    // The whole line moves.
    void BrakeEffect(const char *text);
    void FallEffect(const char *text);
    void LeftRollEffect(const char *text);
    void RightRollEffect(const char *text);
    void UpRollEffect(const char *text);
    void DownRollEffect(const char *text);
    void RevealEffect(const char *text);
    void LeftInsertEffect(const char *text);
    void RightInsertEffect(const char *text);
    void UpInsertEffect(const char *text);
    void DownInsertEffect(const char *text);
    void PushEffect(const char *text);
    void FadeSlideLeftEffect(const char *text);
    void FadeSlideRightEffect(const char *text);
    void FadeSlideUpEffect(const char *text);
    void FadeSlideDownEffect(const char *text);
    void LeftScrollEffect(const char *text);
    void RightScrollEffect(const char *text);
    void UpScrollEffect(const char *text);
    void DownScrollEffect(const char *text);

    // The whole line changes in its place.
    void FadeAllEffect(const char *text);
    void BeatEffect(const char *text);
    void ZoomIn1Effect(const char *text);
    void ZoomIn2Effect(const char *text);
    void RotateZoomIn1Effect(const char *text);
    void RotateZoomIn2Effect(const char *text);
    void ClockwiseRotateZoomIn1Effect(const char *text);
    void BoomEffect(const char *text);
    void ExpansionEffect(const char *text);
    void GrowShrinkEffect(const char *text);
    void TestEffect(const char *text);

    // Character by character.
    void BounceEffect(const char *text);
    void EddyEffect(const char *text);
    void FlashEffect(const char *text);
    void FadeSinglyEffect(const char *text);
    void FloatInEffect(const char *text);
    void PopUpEffect(const char *text);
    void PopUpWordEffect(const char *text);
    void PulsateEffect(const char *text);
    void RandomEffect(const char *text);
    void FlyInEffect(const char *text);

    // Clocks, in place of the text.
    void Timing1Effect(const char *text);
    void Timing2Effect(const char *text);
    void Timing3Effect(const char *text);
    void CountDown1Effect(const char *text);
    void CountDown2Effect(const char *text);
    void CountDown3Effect(const char *text);

    // Generators that no row names.
    void TransparentEffect(const char *text);
    void ShakeEffect(const char *text);
    void SpiralDescentEffect(const char *text);
    void FadeEffect(const char *text);
    void FloatOutEffect(const char *text);
    void ClockwiseRotateZoomIn2Effect(const char *) {}
    void RasterEffect(const char *) {}

private:
    /// In script pixels; cut to integers when it is written.
    using Point = std::array<double, 2>;
    enum class Direction { Left, Right, Up, Down };
    struct Stagger;
    struct Clock;

    /// Bounds the text of the effects that repeat their tags for as long as they last: a day of the
    /// fastest beat.
    static constexpr std::uint64_t kMostRepeats = 230'400;

    /// Starts a new output; false, and nothing is changed, for a text without characters.
    bool beginOutput(const char *text);
    std::optional<double> param(const char *name) const;
    /// When the effect plays: as the caller wishes, else as long as the line is there.
    TimeSpan motionWindow() const;
    EffectTimes checkedTimes();
    /// For an event that always has tags for its exit: an unwanted exit starts at the very end.
    EffectTimes checkedTimesOfOneEvent();
    bool handsOver() const;
    /// Begins a further event, which is hidden until `time`.
    void writeShownFrom(std::uint64_t time);

    Point anchor() const;
    TagText anchorBlock() const;
    /// The alignment of the bottom row in the same column.
    std::uint32_t bottomAlignment() const { return m_alignment & 3; }
    /// For the tags \fscx and \fscy: `percent` of the line's own scale.
    double width(double percent) const;
    double height(double percent) const;
    Point size(double percent) const { return {width(percent), height(percent)}; }
    double sine() const;
    double cosine() const;
    BoxAxis horizontalAxis() const;
    BoxAxis verticalAxis() const;
    double outlineInScript(double resolutionFactor) const;

    void writeTwoPart(const char *text, const TagText &entrance, const TagText &exit);
    void writeRoll(const char *text, Direction direction);
    void writeFadeSlide(const char *text, int stepX, int stepY);
    void writeInsert(const char *text, Direction from);
    void writeClipped(const char *text, const std::array<double, 4> &clip, Point from, Point to);
    void writeScroll(const char *text, Direction direction);
    void writeRotateZoom(const char *text, double turn);
    double startAngle() const;

    Stagger standardStagger(const EffectTimes &times, std::size_t count) const;
    Stagger fadeStagger(const EffectTimes &times, std::size_t count) const;
    std::array<TimeSpan, 2> characterSpans(const Stagger &stagger, std::size_t index) const;
    void writeFading(std::string_view text, double beginAlpha, TimeSpan entrance, TimeSpan exit,
                     double endAlpha);
    void writeBottomAnchor();

    void writeTiming(const Clock &clock);
    void writeCountDown(const Clock &clock);
    void writeClockEvent(const Clock &clock, std::uint64_t start, std::uint64_t length,
                         std::uint64_t seconds);

    std::optional<TagText> m_output;
    std::optional<TagText> m_normalText;
    std::uint32_t m_resX = 384;
    std::uint32_t m_resY = 288;
    std::uint32_t m_canvasWidth = 1280;
    std::uint32_t m_canvasHeight = 720;
    double m_positionX = 0;
    double m_positionY = 0;
    std::uint32_t m_scaleX = 100;
    std::uint32_t m_scaleY = 100;
    std::uint32_t m_fontSize = 20;
    double m_spaceX = 0;
    double m_spaceY = 0;
    std::array<std::uint32_t, 4> m_colours{0xFFFFFF, 0xFFFFFF, 0, 0};  // 0x00BBGGRR
    std::array<std::uint32_t, 4> m_alphas{};                           // 0 is opaque
    double m_angle = 0;
    double m_boxWidth = 0;
    double m_boxHeight = 0;
    std::uint32_t m_alignment = 10;
    double m_outlineSize = 1;
    double m_resFactorX = 1;  // of the resolution to its default
    double m_resFactorY = 1;
    bool m_hasEntrance = true;
    bool m_hasExit = true;
    bool m_isCombined = false;

    // No time is above kLargestTime, so a few of them can be added.
    std::uint64_t m_frameDuration = 42;
    std::uint64_t m_duration = 5000;
    TimeSpan m_givenWindow{};  // none while it is empty
    std::uint64_t m_enterTime = 0;
    std::uint64_t m_exitTime = 0;
    std::uint64_t m_handOver = 0;

    EffType m_id;
    const SubtitleEffectRow *m_row = nullptr;
    std::vector<double> m_params;  // in the order of the row's descriptors
    SubtitleEffect::EffectUsingType m_usingType;
};
