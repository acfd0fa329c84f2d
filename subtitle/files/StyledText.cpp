#include "StyledText.h"

#include <algorithm>
#include <map>

namespace {

/// Enough for a text with a colour for each letter, and a bound for files made to fill the memory.
constexpr std::size_t kMaxRuns = 10000;

int countVisible(QStringView text)
{
    return static_cast<int>(std::count_if(text.begin(), text.end(), [](QChar character) {
        return !character.isSpace() && !character.isLowSurrogate();
    }));
}

/// The value that covers the most visible characters, the earlier one on equal counts.
template <class Runs, class Property>
auto mostSeen(const Runs &runs, Property property)
{
    auto best = property(runs.front().style);
    if (runs.size() == 1)
        return best;
    std::map<decltype(best), int> seen;
    for (const auto &run : runs)
        seen[property(run.style)] += run.visible;
    int most = seen[best];
    for (const auto &run : runs) {
        const int count = seen[property(run.style)];
        if (count > most) {
            most = count;
            best = property(run.style);
        }
    }
    return best;
}

/// Font sizes 1 to 1000.
double scaleInRange(double scale)
{
    return std::clamp(scale, 3.125, 3125.0);
}

}  // namespace

TextStyle::TextStyle(const QBaseSubtitleInfo &line)
    : bold(line.bold)
    , italic(line.italic)
    , underline(line.underline)
    , family(line.fontFamily)
    , scale(line.scaleY)
    , stretchX(100.0 * line.scaleX / line.scaleY)
    , fontColor(line.fontColor)
    , outlineColor(line.outlineColor)
    , backColor(line.backColor)
    , outlineWidth(line.outlineWidth)
{
}

bool TextStyle::operator==(const TextStyle &other) const
{
    return bold == other.bold && italic == other.italic && underline == other.underline &&
           scale == other.scale && stretchX == other.stretchX && stretchY == other.stretchY &&
           fontColor == other.fontColor && outlineColor == other.outlineColor &&
           backColor == other.backColor && outlineWidth == other.outlineWidth &&
           family == other.family;
}

void StyledText::append(QStringView text)
{
    if (text.isEmpty())
        return;
    m_text.append(text.data(), static_cast<int>(text.size()));
    const int visible = countVisible(text);
    m_hasVisible = m_hasVisible || visible > 0;
    if (!m_runs.empty() && m_runs.back().style == m_style)
        m_runs.back().visible += visible;
    else if (m_runs.size() < kMaxRuns)
        m_runs.push_back({m_style, visible});
}

void StyledText::applyTo(QBaseSubtitleInfo &line) const
{
    static const auto scaleX = [](const TextStyle &s) {
        return s.scale * s.stretchX / 100.0;
    };
    static const auto scaleY = [](const TextStyle &s) {
        return s.scale * s.stretchY / 100.0;
    };

    const std::vector<Run> runs = m_runs.empty() ? std::vector<Run>{{m_style, 0}} : m_runs;
    line.text = m_text;
    line.bold = mostSeen(runs, [](const TextStyle &s) { return s.bold; });
    line.italic = mostSeen(runs, [](const TextStyle &s) { return s.italic; });
    line.underline = mostSeen(runs, [](const TextStyle &s) { return s.underline; });
    line.fontFamily = mostSeen(runs, [](const TextStyle &s) { return s.family; });
    line.scaleX = scaleInRange(mostSeen(runs, scaleX));
    line.scaleY = scaleInRange(mostSeen(runs, scaleY));
    line.fontSize = line.scaleX * 32.0 / 100.0;
    line.fontColor = mostSeen(runs, [](const TextStyle &s) { return s.fontColor; });
    line.outlineColor = mostSeen(runs, [](const TextStyle &s) { return s.outlineColor; });
    line.backColor = mostSeen(runs, [](const TextStyle &s) { return s.backColor; });
    line.outlineWidth =
        std::clamp(mostSeen(runs, [](const TextStyle &s) { return s.outlineWidth; }), 0.0, 100.0);
}
