#pragma once

#include "AssReader.h"
#include "SubtitleFileData.h"

#include <QString>

#include <vector>

/// The text streams of a video and the lines that are read from them.
class EmbeddedSubtitles
{
public:
    /// The streams of an opened medium (an `OrvReader *`), which outlives this object.
    EmbeddedSubtitles(void *reader, int videoHeightPx);

    /// Takes the next event of any stream; false at the end.
    bool readNext();

    /// At the end: lines may be missing, since not all of the medium could be read.
    bool isBrokenOff() const;

    /// The lists of the streams that have lines, in stream order.
    struct List
    {
        QString name;  // title or language
        int number;    // of the stream, from 1
        SubtitleFileData data;
    };
    std::vector<List> takeLists();

private:
    struct Stream
    {
        bool isText = false;
        bool isComplete = true;
        List list;
        AssReader reader;
    };

    void *m_reader;
    std::vector<Stream> m_streams;
};
