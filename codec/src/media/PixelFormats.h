#pragma once

#include "Ffmpeg.h"

// The interface has numbers of its own, since FFmpeg's change from one version to the next. Sample
// formats are FFmpeg's interleaved ones and need no table.

/// AV_PIX_FMT_NONE for an unknown number.
AVPixelFormat ffmpegPixelFormat(int format);

/// OrvPixelYuv420 or OrvPixelBgra, for pictures that are delivered.
int deliveredPixelFormat(const AVFrame &picture);
