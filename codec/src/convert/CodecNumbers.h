#pragma once

#include "Ffmpeg.h"

// The interface has numbers of its own, since FFmpeg's change from one version to the next.

/// Of an OrvCodec number; AV_CODEC_ID_NONE for an unknown one.
AVCodecID ffmpegCodec(int32_t codec);

/// The four letters that a number asks the container to name its codec by; 0: the usual ones.
uint32_t codecTag(int32_t codec);
