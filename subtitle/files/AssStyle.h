#pragma once

#include "AssFileScriptInfo.h"
#include "QBaseSubtitleInfo.h"
#include "StyledText.h"

/// A style of an ASS file, turned into the values of subtitle lines.
struct AssStyle
{
    AssStyle();

    /// A line without override tags; `text` and times are empty.
    QBaseSubtitleInfo line;
    TextStyle text;
    int marginL = 0;  // script units
    int marginR = 0;
    int borderStyle = 1;

    /// Of the box behind a line in this style. Some border styles take it from the line's outline
    /// or shadow, the others have none.
    quint32 boxColorOf(const QBaseSubtitleInfo &line) const;
};

/// How renderers take a script for its styles and events.
struct AssScript
{
    AssFileScriptInfo info;
    int wrapStyle = 0;
    int outlineResY = 288;  // outlines are counted in pixels of a picture so high
};
