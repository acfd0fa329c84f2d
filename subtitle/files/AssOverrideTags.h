#pragma once

#include "AssStyle.h"
#include "StyledText.h"

#include <QStringView>

#include <functional>

/// Reads the override blocks "{\...}" of one event: what concerns the text goes to a StyledText,
/// what concerns the whole line is kept until `applyTo`. Animation, karaoke and effects are
/// dropped.
class AssOverrideTags
{
public:
    using FindStyle = std::function<const AssStyle *(QStringView name)>;

    /// All arguments outlive the object.
    AssOverrideTags(const AssScript &script, const AssStyle &style, const FindStyle &findStyle,
                    StyledText &text);

    /// `block` is what stands between the braces.
    void read(QStringView block);

    /// The text that follows is a drawing.
    bool isDrawing() const { return m_isDrawing; }
    int wrapStyle() const { return m_wrapStyle; }

    /// Sets alignment, position and angle of the line.
    void applyTo(QBaseSubtitleInfo &line) const;

private:
    void readTag(QStringView tag);
    void readLineTag(int tag, QStringView argument);
    void readTextTag(int tag, QStringView argument);
    void readPosition(QStringView argument);

    const AssScript &m_script;
    const AssStyle &m_style;
    const FindStyle &m_findStyle;
    StyledText &m_text;
    bool m_isDrawing = false;
    int m_wrapStyle;
    int m_alignment = 0;  // 0: none given
    bool m_hasPosition = false;
    double m_posX = 0.0;
    double m_posY = 0.0;
    int m_angle;
};
