#pragma once

#include "Ffmpeg.h"

/// Ways to the places that a container knows of one stream, most of them key frames. Timestamps are
/// in the stream's ticks.
class StreamIndex
{
public:
    /// Stream -1 has no places.
    StreamIndex(AVFormatContext &format, int stream)
        : m_format(format)
        , m_stream(stream)
    {
    }

    /// Its first place is not after this.
    bool beginsBy(int64_t timestamp) const;

    /// Read from its first place on, the film has all of the other stream, too.
    bool leadsTo(const StreamIndex &other) const;

    /// Goes to the last key frame that is not after the timestamp, else to the next one until
    /// `latest`.
    bool goTo(int64_t timestamp, int64_t latest) const;

    /// Goes to the first place, whether there is a key frame or not. Some containers refuse that.
    bool goToFirst() const;
    bool goToFirstKey() const;

private:
    const AVIndexEntry *first() const;

    AVFormatContext &m_format;
    const int m_stream;
};
