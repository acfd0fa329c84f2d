#pragma once

#include "Ffmpeg.h"

#include <deque>
#include <functional>
#include <vector>

/// Takes damaged timestamps off the packets of picture and sound, so that these follow on the ones
/// before them: everything after a packet that claims to be late would wait for its time. Only what
/// comes next tells such a packet from the end of a real gap, so after a leap it reads ahead.
class StrayTimes
{
public:
    using Read = std::function<bool(AVPacket *)>;

    /// Reading goes on near this time, in microseconds by the timestamps. Drops what was read
    /// ahead.
    void restart(int64_t time);

    /// The next packet of `source`; false at its end.
    bool read(const AVFormatContext &format, const Read &source, AVPacket *packet);

private:
    size_t strayCount(const AVFormatContext &format, const Read &source, int64_t leap);
    bool readAhead(const Read &source);

    std::deque<PacketPointer> m_ahead;
    int64_t m_aheadBytes = 0;
    int64_t m_start = 0;
    std::vector<int64_t> m_latest;  // time of the packet before, by stream
};
