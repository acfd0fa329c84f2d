#pragma once

#include "Ffmpeg.h"

#include <map>

/// Gives the pictures of an AVI file the times that they have in the index; packets of other
/// containers and streams stay as they are. After a seek FFmpeg may count all pictures late, by up
/// to the length of a still, and take the wrong ones for key frames. Otherwise it counts right,
/// even where the index lacks some.
class AviTimes
{
public:
    /// After a seek.
    void restart();

    void mend(const AVFormatContext &format, AVPacket &packet);

private:
    bool m_mayBeLate = false;
    std::map<int, int64_t> m_late;  // by stream, in its ticks; told by the first picture
};
