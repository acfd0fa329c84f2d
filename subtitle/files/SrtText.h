#pragma once

#include "AssOverrideTags.h"
#include "StyledText.h"

#include <QStringView>

#include <vector>

/// Turns the text of an SRT cue into that of a line: HTML-like tags and override blocks become its
/// style, everything else in brackets and braces stays text.
class SrtText
{
public:
    /// False when the cue shows no text but a drawing.
    static bool read(QStringView text, QBaseSubtitleInfo &line);

private:
    struct Font
    {
        bool hasColor = false;
        quint32 color = 0;   // without alpha
        QString family;      // empty: unchanged
        double scale = 0.0;  // 0: unchanged
    };

    SrtText();
    void readAll(QStringView text);
    /// The end of the tag that begins at `begin`, or `begin` when it is text.
    const QChar *readTag(const QChar *begin, const QChar *end);
    bool applyTag(QStringView name, QStringView attributes, bool isEnd);
    void openFont(QStringView attributes);
    void readBlock(QStringView block);
    void append(QStringView text);
    void updateStyle();

    StyledText m_text;
    AssOverrideTags m_overrides;
    TextStyle m_base;  // as the override blocks leave it, without the open tags
    int m_bold = 0;    // open tags of each kind
    int m_italic = 0;
    int m_underline = 0;
    std::vector<Font> m_fonts;  // each with what it takes over from those around it
    bool m_hasDrawing = false;
};
