#pragma once

#include "Clip.h"
#include "Lane.h"

/// Brings one clip into an output. The stream that is behind always goes next, so the muxer gets
/// both about in the order of their times.
class ClipWriter
{
public:
    /// Where the clip stands among others.
    struct Place
    {
        int64_t offset = 0;      // in the output
        int64_t doneBefore = 0;  // for the progress, in microseconds of input
        bool isSegment = false;  // the shorter stream is filled up, so that another clip can follow
    };

    ClipWriter(Clip &clip, OutputWriter &writer, const Place &place, JobControl &control);

    /// The time of the output at which the clip ends. Nothing after a failure or a stop, and when
    /// its range holds nothing.
    [[nodiscard]] std::optional<int64_t> write();

private:
    struct Stream
    {
        std::unique_ptr<Lane> lane;
        int speed = 100;
        bool isFilledUp = false;
        bool hasEnded = false;
    };

    Stream *behind();
    void step(Stream &stream);
    bool fillUp(int64_t until);
    bool hasFailed() const;
    void tellProgress(const Stream &stream);

    Clip &m_clip;
    const Place m_place;
    JobControl &m_control;
    std::vector<Stream> m_streams;
    int64_t m_done = 0;
};
