#pragma once

/// The kinds of subtitle files; also handed around as int. SSA files are read as ASS.
enum SubtitleFileType {
    SUBTITLE_SRT = 0,
    SUBTITLE_ASS = 1,
    SUBTITLE_LRC = 2,
};
