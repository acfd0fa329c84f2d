#pragma once

#include "SubtitleFileData.h"
#include "SubtitleFileType.h"

#include <QByteArray>
#include <QString>

#include <functional>

/// Reads subtitle files of every kind and encoding. What is damaged is left out, the rest is read.
/// Any thread may call it.
class SubtitleFileReader
{
public:
    enum Result { ReadOk, ReadFailed, ReadStopped };

    /// Files above this size are no subtitles; files with more lines than this are not read at all,
    /// since a part of them would look like the whole.
    static constexpr qint64 kMaxBytes = 64 * 1024 * 1024;
    static constexpr int kMaxLines = 200000;
    static constexpr qint64 kMaxTimeMs = 0x7FFFFFFF;  // the timeline compares 32-bit milliseconds

    /// `data` changes only with ReadOk. A file that holds nothing but white space, or an ASS file
    /// without events, is read and has no lines; any other file without a readable line fails.
    /// `stopped` is asked again and again; answering true ends the call. Some ASS files count
    /// outlines in pixels of the video; without its height the script's own stands in.
    [[nodiscard]] static Result readFile(const QString &path, SubtitleFileType type,
                                         SubtitleFileData &data,
                                         const std::function<bool()> &stopped = {},
                                         int videoHeightPx = 0);

    /// The same for a text at hand, whose lines end in "\n".
    [[nodiscard]] static Result readText(const QString &text, SubtitleFileType type,
                                         SubtitleFileData &data,
                                         const std::function<bool()> &stopped = {},
                                         int videoHeightPx = 0);

    /// The bytes of a file as text, whatever their encoding, with "\n" at the line ends.
    static QString decode(const QByteArray &bytes);
};
