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
    double marginLeft;   // fractions of the picture width; the line has the one that its alignment
    double marginRight;  // makes count
    int borderStyle = 1;

    /// Sets the line's side margin for its alignment, and the colour of its box, which some border
    /// styles take from the outline or the shadow.
    void finish(QBaseSubtitleInfo &finished) const;
};

/// How renderers take a script for its styles and events.
struct AssScript
{
    AssFileScriptInfo info;
    int wrapStyle = 0;
    int outlineResY = 288;  // outlines are counted in pixels of a picture so high
};
