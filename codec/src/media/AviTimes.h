#pragma once

#include "Ffmpeg.h"

/// Gives a picture of an AVI file the time that it has in the index; packets of other containers
/// and streams stay as they are. After a seek FFmpeg may count all pictures late, by up to the
/// length of a still, and take the wrong ones for key frames.
void mendAviTime(const AVFormatContext &format, AVPacket &packet);
