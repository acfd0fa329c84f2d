#pragma once

#include "SubtitleFileReader.h"
#include "TextLines.h"

#include <QStringView>

#include <vector>

/// Reads LRC, the format of song texts: each line has its times, none has a length.
class LrcReader
{
public:
    /// Both arguments outlive the object.
    LrcReader(const QString &text, const std::function<bool()> &stopped);

    SubtitleFileReader::Result read(SubtitleFileData &data);

private:
    struct Entry
    {
        qint64 time;
        QString text;  // shared by all times of its line
    };

    /// Takes the tags from the front of a line. False when there are too many times.
    bool readLine(QStringView line);
    void addLines(SubtitleFileData &data) const;

    TextLines m_lines;
    std::vector<Entry> m_entries;
    qint64 m_offset = 0;
};
