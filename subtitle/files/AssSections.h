#pragma once

#include "TextLines.h"

/// The parts of an ASS file that matter here; fonts and pictures, which can be large, are skipped.
enum class AssSection { Other, ScriptInfo, Styles, LegacyStyles, Events };

/// Walks over the lines of an ASS file and knows in which section they stand.
class AssSections
{
public:
    AssSections(QStringView text, const std::function<bool()> &stopped)
        : m_lines(text, stopped)
    {
    }

    /// The next line of a known section that is neither a header, a comment nor blank.
    bool next(QStringView &line);

    AssSection section() const { return m_section; }
    bool isStopped() const { return m_lines.isStopped(); }

    /// When the line begins with `key` and a colon, the rest, else a null view.
    static QStringView valueOf(QStringView line, QLatin1String key);

private:
    TextLines m_lines;
    AssSection m_section = AssSection::Other;
};
