#pragma once

#include "Ffmpeg.h"

#include <functional>
#include <optional>
#include <vector>

/// Recordings that were cut or joined without rewriting their timestamps: somewhere these begin
/// anew or leap ahead. Here they become one line again, each piece following on the one before.
class TimeJumps
{
public:
    using Read = std::function<bool(AVPacket *)>;

    /// Whether the timestamps of a few places do not fit, so that `find` should look. Time is that
    /// of the stream `reference`. Leaves the reading position anywhere.
    static bool isLikely(AVFormatContext &format, int reference, const Read &read);

    /// Reads the whole file, from its start.
    void find(const AVFormatContext &format, int reference, const Read &read);

    bool any() const { return m_shifts.size() > 1; }
    int64_t end() const { return m_end; }  // microseconds, by the mended timestamps

    /// Mends the timestamps of a packet as it was read.
    void mend(AVPacket &packet, const AVStream &stream);

    /// Offset in the file of a key frame at or before the time.
    int64_t placeOf(int64_t time) const;

private:
    /// From this offset on the packets of a stream belong to a piece.
    struct Border
    {
        int64_t place;
        size_t piece;
    };

    /// Where a stream would be now had it gone on evenly.
    struct Course
    {
        size_t piece;
        int64_t expected;
    };

    /// Of one stream.
    struct Line
    {
        std::vector<Border> borders;
        size_t piece = 0;      // of the latest packet
        int64_t place = 0;     // of the latest packet that has one
        int64_t expected = 0;  // time of the next one; while the file is read through
        bool begun = false;
        std::optional<Course> left;  // at its latest break
    };

    struct Key
    {
        int64_t time;
        int64_t place;
    };

    void add(const AVPacket &packet, const AVStream &stream, bool reference);
    size_t pieceAfterBreak(Line &line, int64_t raw);

    std::vector<int64_t> m_shifts;  // of each piece, microseconds
    std::vector<Line> m_lines;      // by stream
    std::vector<Key> m_keys;
    int64_t m_now = 0;  // time of the latest packet; while the file is read through
    int64_t m_end = 0;
};
