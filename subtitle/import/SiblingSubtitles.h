#pragma once

#include "SubtitleFileType.h"

#include <QString>

#include <vector>

/// Finds the subtitle files that lie beside a video and belong to it.
class SiblingSubtitles
{
public:
    struct File
    {
        QString path;
        QString name;  // without the last suffix
        SubtitleFileType type;
    };

    /// Beside "movie.mp4": "movie.srt" first, then "movie.en.srt" and the like by name, but not
    /// "movie-2.srt", which belongs to another video. Case does not count.
    static std::vector<File> find(const QString &videoPath);
};
