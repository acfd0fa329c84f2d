#include "RowStart.h"

#include <QStringList>

namespace {

/// Only marks without a direction of their own tell: the Arabic question mark stands at the end of
/// the letters in either case.
bool isMark(QChar character)
{
    return QStringLiteral(".,!?:;\u060c").contains(character);
}

/// How many more rows in such letters begin with a mark than end with one. A line in two languages
/// has rows of both.
int marksFirst(const QString &text)
{
    int difference = 0;
    for (QString row : text.split(QLatin1Char('\n'))) {
        if (!row.isRightToLeft())
            continue;
        // Dots stand at either end of a sentence that goes on.
        row = row.remove(QStringLiteral("...")).trimmed();
        difference += isMark(row.front()) - isMark(row.back());
    }
    return difference;
}

}  // namespace

void RowStart::setIn(SubtitleFileData &data)
{
    int difference = 0;  // above 0: most begin at the left
    for (const QBaseSubtitleInfo &line : data.lines) {
        if (!data.hasScript)
            difference += marksFirst(line.text);
        else if (line.hasRightToLeftLetters())
            difference += line.beginsAtLeft ? 1 : -1;
    }
    for (QBaseSubtitleInfo &line : data.lines) {
        if (!data.hasScript || !line.hasRightToLeftLetters())
            line.beginsAtLeft = difference > 0;
    }
}
