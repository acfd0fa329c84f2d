#pragma once

#include "SubtitleFileType.h"

class QFileInfo;

/// How the names of subtitle files end, and what is in them.
struct SubtitleSuffix
{
    const char *text;
    SubtitleFileType type;

    /// Null for a file that holds none of the editor's subtitles. Case does not count. The pointers
    /// lead into one table, sorted as files of the same name are taken.
    static const SubtitleSuffix *of(const QFileInfo &file);
};
