#pragma once

#include "IWatermarkMotioner.h"
#include "MaskTransition.h"
#include "WMMotionerInfo.h"

/// Performs one row of `g_WMMotionerInfo`. A frame depends on its time and its records alone, the
/// random shakes aside.
///
/// The members that the rows name change `m_work.result` and are meant to be called by
/// `ChangeWatermarkParam` only. Those that use the mask do nothing without one.
class CWatermarkMotioner : public IWatermarkMotioner
{
public:
    /// `name` is the very pointer that a row holds; with any other the motioner does nothing.
    explicit CWatermarkMotioner(const char *name);

    bool ChangeWatermarkParam(WM_MN::WMMotionerParam &param) override;
    bool IsUseMask() override { return m_info && m_info->useMask == 1; }
    void SetMotionVariable(WM_MN::WMMotionVariable variable) override { m_variable = variable; }
    WM_MN::WMMotionVariable GetMotionVariable() override { return m_variable; }
    bool SetParam(const char *name, double value) override;
    double GetParam(const char *name) override { return GetParamValue(name); }

    /// The row's count of parameters when there is none of that name.
    int GetParamIndex(const char *name) const;
    double GetParamValue(const char *name) const;

    /// Finds the row again and loads its default parameters.
    void Init();

    /// `duration` less one frame, so that the last frame shows the end. Wraps below one frame.
    std::uint64_t FixDuration(std::uint64_t duration) const;

    // CWatermarkMotioner_geometry.cpp

    /// The corners, in pixels, of a leaving watermark's overlap with the next one. Only when
    /// `count` comes back above 0 are the bounds written, and the arrays, which the caller frees
    /// with `delete[]`.
    void GetIntersection(int &count, int **xs, int **ys, int &minX, int &maxX, int &minY,
                         int &maxY) const;
    void GetIntersection(int &count, double **xs, double **ys, int &minX, int &maxX, int &minY,
                         int &maxY) const;
    /// The box around a rectangle that is turned about its centre.
    static void GetRotatedOutRect(int x, int y, int w, int h, int angle, int &outX, int &outY,
                                  int &outW, int &outH);
    static void Rotate(int *outX, int *outY, int x, int y, int cx, int cy, double radians);

    // CWatermarkMotioner_moves.cpp: transitions of the watermark as a whole
    void NormalMotion() {}
    void TestTrans() {}
    void KeyFrameMotion() {}
    void PushLeftTrans() { push(state().left, -1); }
    void PushRightTrans() { push(state().left, 1); }
    void PushUpTrans() { push(state().top, -1); }
    void PushDownTrans() { push(state().top, 1); }
    void PressTrans();
    void RotateSwitchTrans();
    void ZoomTrans();
    void StorageTrans();
    void FadeRotateTrans();
    void TwirlTrans();
    void FlipHTrans() { flip(state().left, state().width); }
    void FlipVTrans() { flip(state().top, state().height); }
    void FadeTrans();
    void AlphaTrans();
    void FadeGrayTrans();

    // CWatermarkMotioner_filters.cpp: transitions through a filter of the plug-in
    void FlipRollTF(const char *filterName);
    void FlipRoll1TF() { FlipRollTF("Flip Roll Up"); }
    void FlipRoll2TF() { FlipRollTF("Flip Roll Down"); }
    void FlipRoll3TF() { FlipRollTF("Flip Roll Left"); }
    void FlipRoll4TF() { FlipRollTF("Flip Roll Right"); }
    void BlurryRoll1TF() { FlipRollTF("Blurry Roll Down"); }
    void BlurryRoll2TF() { FlipRollTF("Blurry Roll Left"); }
    void BlurryCross1TF() { FlipRollTF("Blurry Cross Right Up"); }
    void TestTFGroup() { FlipRoll1TF(); }
    void RippleTF();
    void TestTF() { RippleTF(); }
    void WarpTrans();
    void WarpZoomTrans();

    // CWatermarkMotioner_splits.cpp: straight bands in the mask
    void ColSplitTrans();
    void ColMergeTrans();
    void RowSplitTrans();
    void RowMergeTrans();
    void RowThroughTrans();
    void ColThroughTrans();
    void CrossSplitTrans();
    void CrossMergeTrans();
    void XCrossSplitTrans();
    void ObliqueRowSplitTrans();

    // CWatermarkMotioner_shapes.cpp: cells, slats and figures in the mask
    void GridZoomInTrans();
    void GridZoomOutTrans();
    void HorizontalShutterTrans();
    void VerticalShutterTrans();
    void RoundZoomInTrans();
    void RoundZoomOutTrans();
    void StaircaseTrans();
    void PileUpTrans();
    void DiamondOutTrans();
    void DiamondInTrans();
    void CrossGratingTrans();

    // CWatermarkMotioner_erases.cpp: an edge that travels across the mask
    void EraseLeftTrans();
    void EraseRightTrans();
    void EraseUpTrans();
    void EraseDownTrans();
    void EraseLeft1Trans() { softErase(Qt::Horizontal, false); }
    void EraseRight1Trans() { softErase(Qt::Horizontal, true); }
    void EraseUp1Trans() { softErase(Qt::Vertical, true); }
    void EraseDown1Trans() { softErase(Qt::Vertical, false); }
    void LinearWipeTrans();
    void TriangleEraseTrans();
    void PullDownTrans();
    void Test1Trans();
    void Test2Trans();

    // CWatermarkMotioner_turns.cpp: a ray that turns in the mask
    void SweepTrans();
    void SectorClockwiseTrans();
    void SectorAntiClockwiseTrans();
    void ScanTrans();
    void ScanClockwiseTrans();
    void RadarMotion();

    // CWatermarkMotioner_inserts.cpp: rectangles that grow in the mask
    void InsertTrans();
    void InsertCenterTrans();
    void InsertCenter1Trans();
    void InsertLeftTrans() { insert(Qt::Horizontal, 1); }
    void InsertRightTrans() { insert(Qt::Horizontal, -1); }
    void InsertUpTrans() { insert(Qt::Vertical, -1); }
    void InsertDownTrans() { insert(Qt::Vertical, 1); }
    void LInsertUpREraseRightTrans();
    void ArroundZoomInTrans();

    // CWatermarkMotioner_blocks.cpp: the mask in blocks, one after another
    void BlockRandomAppearTrans();
    void BlockRandomZoomInTrans();
    void BlockRandomZoomOutTrans();
    void BlockSlopeAppearTrans();
    void BlockSlopeZoomInTrans();
    void BlockSlopeZoomOutTrans();
    void BlockSlopeAppear1Trans();
    void BlockSlopeZoomIn1Trans();
    void BlockSlopeZoomOut1Trans();

    // CWatermarkMotioner_patterns.cpp: an inside mask from the caller's shape image. One that was
    // there is replaced, not released.
    void InsideMaskAdd();
    void InsideMaskAddReverse();
    /// These two tell whether they made one.
    bool InsideMaskAddEnter();
    bool InsideMaskAddExit();
    void EvaporateTrans() { InsideMaskAdd(); }
    void HeartTrans() { InsideMaskAdd(); }

    // CWatermarkMotioner_unlisted.cpp: transitions for which the table has no row
    void RippleTrans();
    void LEraseDownREraseUpTrans();
    void UEraseRightDEraseLeftTrans();
    void WaveMovesUpTrans();

    // CWatermarkMotioner_loops.cpp: motions that repeat
    void RotateMotion();
    void EnlargedMotion();
    void ClockwiseRotateZoomInMotion();
    void Down1Motion();
    void Down2Motion();
    void ExpansionMotion();
    void FadeMotion();
    void SwingMotion();
    void BreathMotion();
    void FlickerMotion();
    void JumpMotion();
    void RollLeftMotion();
    void RollRightMotion();
    void RollUpMotion();
    void RollDownMotion();
    void BounceMotion();
    void TestMotion();

    // CWatermarkMotioner_slides.cpp: motions that bring the watermark from half a frame away
    void DownUp1Enter() { wobbleIn(state().top, 1); }
    void DownUp1Exit() { windUpAndOut(state().top, 1, Opacity::Stays); }
    void UpDown1Enter() { wobbleIn(state().top, -1); }
    void UpDown1Exit() { windUpAndOut(state().top, -1, Opacity::Stays); }
    void ToRight1Enter() { wobbleIn(state().left, 1); }
    void ToRight1Exit() { windUpAndOut(state().left, 1, Opacity::Fades); }
    void ToLeft1Enter() { wobbleIn(state().left, -1); }
    void ToLeft1Exit() { windUpAndOut(state().left, -1, Opacity::Fades); }
    void DownUp2Enter() { slideIn(state().top, 1); }
    void DownUp2Exit() { slideOut(state().top, 1); }
    void UpDown2Enter() { slideIn(state().top, -1); }
    void UpDown2Exit() { slideOut(state().top, -1); }
    void ToRight2Enter() { slideIn(state().left, 1); }
    void ToRight2Exit() { slideOut(state().left, 1); }
    void ToLeft2Enter() { slideIn(state().left, -1); }
    void ToLeft2Exit() { slideOut(state().left, -1); }
    void TextTestMotion1() { DownUp1Enter(); }

    // CWatermarkMotioner_regions.cpp: motions that paint the watermark's own region of the mask
    void RollClockwiseEnter();
    void RollClockwiseExit();
    void PinwheelEnter();
    void PinwheelExit();
    void SkewSplitEnter();
    void SkewSplitExit();
    void DropEnter();
    void DropExit();
    void RoundZoomInEnter();
    void RoundZoomInExit();
    void EvaporateEnter();
    void EvaporateExit();
    void TextTestMotion2() { RollClockwiseExit(); }

    // CWatermarkMotioner_ticker.cpp: motions that rewrite the text, character by character
    void RichTickEnter();
    void RichTickExit();
    /// The value of the tag \a for a `textState`.
    static int AssAlignment(int code);
    /// The caller frees the result with `delete[]`.
    static char *ChangeStringToSpecialUtf8(const char *text);
    static int UTF8strlen(const char *text);
    /// What the first byte announces, which broken text may not keep.
    static int ByteNumPerChar(const char *text);
    /// `text` with ASS escapes, to be freed with `delete[]`; null when it is empty. `count` gets
    /// the number of its bytes that show, an escape counting as one.
    static char *FormatAssString(const char *text, int &count);
    /// Whether the byte at `index` belongs to an ASS escape.
    static bool IsSpecialControlChar(const char *text, int length, int index);

private:
    /// The time over which a progress runs from 0 to 1.
    enum class Span {
        Corrected,  // the transition's window less one frame
        Plain,      // the transition's window
        Trimmed,    // the duration less `frameValue`
        Duration
    };
    enum class Opacity { Stays, Fades };
    enum class BlockOrder { Random, FromTopLeft, FromTopRight };
    enum class BlockLook { Fade, ZoomIn, ZoomOut };
    enum class PatternLook { Rising, Falling, SoftRising, SoftFalling };

    WM_MN::WMMotionChangeParam &state() { return m_work.result; }
    bool enters() const { return m_variable.isEnter != 0; }
    bool hasMask() const { return MaskPainter::hasMask(m_work.result); }

    double lengthOf(Span span) const;
    /// 0 to 1.
    double progress(Span span = Span::Corrected) const;
    /// These leave 0 to 1 when the easing does.
    double ease(double progress) const;
    double eased(Span span = Span::Corrected) const { return ease(progress(span)); }
    /// Of the motions that repeat: eased, and 0 to 1.
    double loopProgress() const;

    /// Marks the mask as written.
    MaskTransition beginMask(const Overlap &opaque = {}, std::optional<MaskMode> mode = {});
    /// From `GetIntersection` with corners of the type `int` or `double`.
    template <class Coordinate = double>
    Overlap overlap(Overlap::Border border = Overlap::Border::Included) const;

    /// Hides the watermark if `hidden`, and returns that.
    bool hideIf(bool hidden);
    void scaleAlpha(double factor);
    void scaleAboutCentre(double factor);
    /// Moves by up to `reach` both ways at random.
    void shake(double reach);
    void setFilter(const char *name, double strength);

    // `sign` is that of the coordinate's change while the watermark comes in.
    void push(double &coordinate, int sign);
    void insert(Qt::Orientation direction, int sign);
    void wobbleIn(double &coordinate, int sign);
    void windUpAndOut(double &coordinate, int sign, Opacity opacity);
    void slideIn(double &coordinate, int sign);
    void slideOut(double &coordinate, int sign);

    void flip(double &coordinate, double &size);
    void fadeMask(const Overlap &opaque);
    void softErase(Qt::Orientation direction, bool backward);
    void blocks(BlockOrder order, BlockLook look, std::uint64_t time);
    void easedBlocks(BlockOrder order, BlockLook look);
    bool addInsideMask(PatternLook look, const Overlap &opaque);

    WM_MN::WMMotionerParam m_work;
    WM_MN::WMMotionVariable m_variable;
    const char *m_name;
    const WMMotionerInfo *m_info = nullptr;
    double m_paramValues[WMMotionerInfo::kMostParams] = {};
    float m_fps = 25;
};

/// Releases an inside mask; null is ignored.
void FreeInsideMask(void *buffer);
