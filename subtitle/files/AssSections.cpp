#include "AssSections.h"

#include <QString>

namespace {

AssSection sectionNamed(QStringView name)
{
    static const struct
    {
        const char *name;
        AssSection section;
    } kSections[] = {
        {"Script Info", AssSection::ScriptInfo},
        {"V4+ Styles", AssSection::Styles},
        {"V4 Styles", AssSection::LegacyStyles},
        {"Events", AssSection::Events},
    };
    for (const auto &known : kSections) {
        if (name.compare(QLatin1String(known.name), Qt::CaseInsensitive) == 0)
            return known.section;
    }
    return AssSection::Other;
}

}  // namespace

bool AssSections::next(QStringView &line)
{
    while (m_lines.next(line)) {
        const QStringView content = line.trimmed();
        if (content.isEmpty())
            continue;
        if (content.front() == QLatin1Char('[') && content.back() == QLatin1Char(']')) {
            m_section = sectionNamed(content.mid(1, content.size() - 2).trimmed());
            continue;
        }
        if (m_section == AssSection::Other || content.front() == QLatin1Char(';') ||
            content.front() == QLatin1Char('!'))
            continue;
        // Blanks at the end belong to the text of an event.
        line = QStringView(content.begin(), line.end());
        return true;
    }
    return false;
}

QStringView AssSections::valueOf(QStringView line, QLatin1String key)
{
    const auto colon = line.indexOf(QLatin1Char(':'));
    const bool isNamed =
        colon >= 0 && line.left(colon).trimmed().compare(key, Qt::CaseInsensitive) == 0;
    return isNamed ? line.mid(colon + 1) : QStringView();
}
