#pragma once

#include "AssFileScriptInfo.h"
#include "QBaseSubtitleInfo.h"

#include <vector>

/// What a subtitle file holds.
struct SubtitleFileData
{
    std::vector<QBaseSubtitleInfo> lines;
    bool hasScript = false;  // only ASS files tell something about themselves
    AssFileScriptInfo script;
};
