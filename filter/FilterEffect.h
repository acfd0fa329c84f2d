#pragma once

#include "FEParams.h"

#include <array>
#include <cstdint>

struct AVFrame;

// Each filter writes one band of `dst` and reads any row of `src`. Without a block it copies the
// band; frames that it cannot handle stay unwritten. Results are truncated, so the order of the
// operations on doubles is part of the picture.

void Swirl(AVFrame *dst, AVFrame *src, SwirlParams *params, int firstRow, int rowCount);
void Pinch(AVFrame *dst, AVFrame *src, PinchParams *params, int firstRow, int rowCount);
void Bulge(AVFrame *dst, AVFrame *src, BulgeParams *params, int firstRow, int rowCount);
void Ripple(AVFrame *dst, AVFrame *src, RippleParams *params, int firstRow, int rowCount);
void MirrorMoveX(AVFrame *dst, AVFrame *src, MirrorMoveXParams *params, int firstRow, int rowCount);
void MirrorMoveY(AVFrame *dst, AVFrame *src, MirrorMoveYParams *params, int firstRow, int rowCount);
void TileScale(AVFrame *dst, AVFrame *src, TileScaleParams *params, int firstRow, int rowCount);
void ZoomBlur(AVFrame *dst, AVFrame *src, ZoomBlurParams *params, int firstRow, int rowCount);
void MotionBlur(AVFrame *dst, AVFrame *src, MotionBlurParams *params, int firstRow, int rowCount);
void Vignette(AVFrame *dst, AVFrame *src, VignetteParams *params, int firstRow, int rowCount);
void FocusColor(AVFrame *dst, AVFrame *src, FocusColorParams *params, int firstRow, int rowCount);
void Emboss(AVFrame *dst, AVFrame *src, EmbossParams *params, int firstRow, int rowCount);
void Sketch(AVFrame *dst, AVFrame *src, SketchParams *params, int firstRow, int rowCount);
void GroundGlass(AVFrame *dst, AVFrame *src, GroundGlassParams *params, int firstRow, int rowCount);

/// Has no settings: `params` is not read.
void Comicbook(AVFrame *dst, AVFrame *src, FilterParams *params, int firstRow, int rowCount);

/// Is listed, but has no picture of its own.
inline void Stretch(AVFrame *, AVFrame *, FilterParams *, int, int) {}

/// Copies the band unchanged.
void CopyFrameData(AVFrame *dst, AVFrame *src, int firstRow, int rowCount);

/// A filter that is set weaker than this only copies.
constexpr double kWeakest = 0.00001;

/// Builds the block's wave table for its `wave` and `amplitude`.
void InitRippleTable1(RippleParams *params);

/// Builds the block's distance table for a picture whose larger side has `size` pixels.
void InitRippleTable2(RippleParams *params, int size);

/// What a colour's values add to the gray value.
using GrayTable = std::array<int32_t, 256>;
extern const GrayTable g_table_r;
extern const GrayTable g_table_g;
extern const GrayTable g_table_b;

/// The tables are constants: nothing is left to do.
inline void InitRGB2GrayTable() {}

/// The colour in the first byte of a packed pixel.
enum ColourOrder { BlueFirst = 0, RedFirst = 1 };

/// Converts rows of packed pixels, `srcPad` bytes apart, to gray rows without a gap. An `order`
/// that is no `ColourOrder` converts nothing.
void RGB2Gray(uint8_t *gray, const uint8_t *src, int width, int rows, int srcPad, int bytesPerPixel,
              int order);
