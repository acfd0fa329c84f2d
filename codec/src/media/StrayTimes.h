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

    static constexpr int kMostReordered = 16;  // pictures coded after one that shows later

    /// Reading goes on near this time, in microseconds by the timestamps. Drops what was read
    /// ahead.
    void restart(int64_t time);

    /// Where the medium begins, after `restart` at its start. That is the time of its first packet,
    /// unless those after it show that it is damaged.
    int64_t findStart(const AVFormatContext &format, const Read &source);

    /// The next packet of `source`; false at its end.
    bool read(const AVFormatContext &format, const Read &source, AVPacket *packet);

private:
    /// Of one stream.
    struct Course
    {
        int64_t time;               // of the latest packet; of sound that at which it ends
        bool isKnown;               // the next packet of sound belongs there
        bool isPatchy = false;      // some packets of sound are empty
        bool hasMoved = false;      // an empty one was the first to come from another time
        bool isMiscounted = false;  // the times of the next packets mean nothing
    };

    void mendFirst(const AVFormatContext &format, const Read &source, Course &course);
    bool countsUnevenBytes(const AVFormatContext &format, const Read &source);
    static void countSamples(const AVFormatContext &format, Course &course, AVPacket &packet);
    static void fillPatch(const AVFormatContext &format, Course &course, AVPacket &packet);
    size_t strayPictures(const AVFormatContext &format, const Read &source, int64_t latest);
    size_t straySound(const AVFormatContext &format, const Read &source, const Course &course);
    bool reaches(size_t index, const Read &source);

    std::deque<PacketPointer> m_ahead;
    int64_t m_aheadBytes = 0;
    int64_t m_start = 0;
    std::vector<Course> m_courses;  // by stream
};
