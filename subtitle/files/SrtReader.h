#pragma once

#include "LineTimes.h"
#include "SubtitleFileReader.h"
#include "TextLines.h"

#include <QStringView>

/// Reads SRT files as they are found in the wild: with missing or wrong numbers, without blank
/// lines between the cues, with blank lines inside them, with damaged times.
class SrtReader
{
public:
    /// Both arguments outlive the object.
    SrtReader(const QString &text, const std::function<bool()> &stopped);

    SubtitleFileReader::Result read(SubtitleFileData &data);

private:
    void finishCue(const QChar *textEnd, SubtitleFileData &data);

    const QString &m_text;
    TextLines m_lines;
    LineTimes m_times;
    QStringView m_previous;  // the text line before the current one
    /// Before that one stands a blank line, nothing or, where cues have numbers, a timing line.
    bool m_afterGap = true;

    bool m_isReadable = false;  // there is a current cue, and its times can be used
    const QChar *m_textBegin = nullptr;
    qint64 m_number = -1;  // that the next cue counts on from; -1: none
    qint64 m_start = 0;
    qint64 m_duration = 0;
};
