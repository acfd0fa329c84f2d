#pragma once

#include "MediaInput.h"

#include <deque>
#include <string>
#include <vector>

/// The subtitle streams of a medium and, in one pass for all of them, their events.
class SubtitleReader
{
public:
    struct Track
    {
        int stream = -1;
        int kind = 0;  // OrvSubtitleKind
        std::string title;
        std::string language;
        std::string header;  // of plain text: one that FFmpeg makes up
        CodecPointer codec;  // null for pictures
    };

    struct Event
    {
        int track = 0;
        int64_t start = 0;
        int64_t duration = 0;  // 0: the medium gives none
        std::string text;      // the fields of an ASS event
    };

    explicit SubtitleReader(MediaInput &input);

    const std::vector<Track> &tracks() const { return m_tracks; }

    /// Lets the container skip everything else; call it before the first event.
    void begin();

    /// False at the end and after an abort.
    bool next(Event &event);

private:
    Track trackOf(const AVStream &stream) const;
    void decode(int track, AVPacket &packet);

    MediaInput &m_input;
    std::vector<Track> m_tracks;
    std::deque<Event> m_events;  // decoded, not yet handed out
};
