#pragma once

#include "QBaseSubtitleInfo.h"

#include <QStringView>

#include <vector>

/// The part of a line's style that files may change in the middle of its text.
struct TextStyle
{
    TextStyle() = default;
    explicit TextStyle(const QBaseSubtitleInfo &line);

    bool operator==(const TextStyle &other) const;

    int bold = 0;
    int italic = 0;
    int underline = 0;
    QString family;
    double scale = 62.5;  // percent, as in a line
    double stretchX = 100.0;
    double stretchY = 100.0;
    quint32 fontColor = 0;
    quint32 outlineColor = 0;
    quint32 backColor = 0;
    double outlineWidth = 0.0;
};

/// Collects text in changing styles. A subtitle line has one style, so each property takes the
/// value that most of the visible characters have: one emphasised word does not colour the whole
/// line.
class StyledText
{
public:
    explicit StyledText(const TextStyle &style)
        : m_style(style)
    {
    }

    /// Of the text that is appended next.
    const TextStyle &style() const { return m_style; }
    void setStyle(const TextStyle &style) { m_style = style; }

    void append(QStringView text);
    bool hasVisible() const { return m_hasVisible; }

    /// Sets the line's text and the properties of TextStyle, kept in the ranges that the editor
    /// and the media library can draw.
    void applyTo(QBaseSubtitleInfo &line) const;

private:
    struct Run
    {
        TextStyle style;
        int visible;
    };

    TextStyle m_style;
    QString m_text;
    std::vector<Run> m_runs;
    bool m_hasVisible = false;
};
