#include "RowStart.h"

#include <QStringList>

namespace {

/// Dots and hyphens count 1, since they can stand at either end of a row.
constexpr int kFullStop = 10;

/// Only marks without a direction of their own tell: the Arabic question mark stands at the end of
/// the letters in either case.
bool isMark(QChar character)
{
    return QStringLiteral(".,!?:;\u060c").contains(character);
}

bool isHyphen(QChar character)
{
    return QStringLiteral("-\u2013").contains(character);
}

}  // namespace

void RowStart::setIn(SubtitleFileData &data)
{
    int difference = 0;
    for (QBaseSubtitleInfo &line : data.lines) {
        if (!data.hasScript)
            line.beginsAtLeft = true;  // unless the marks tell otherwise
        if (line.hasRightToLeftLetters())
            difference += marksFirst(line);
    }
    for (QBaseSubtitleInfo &line : data.lines) {
        if (!data.hasScript || !line.hasRightToLeftLetters())
            line.beginsAtLeft = difference > 1;  // one row with dots may go on from another line
    }
}

int RowStart::marksFirst(const QBaseSubtitleInfo &line)
{
    if (!line.beginsAtLeft)
        return -kFullStop;
    const QString dots = QStringLiteral("...");
    const QStringList rows = line.text.split(QLatin1Char('\n'));
    int difference = 0;
    for (QString row : rows) {  // a line in two languages has rows of both
        row = row.trimmed().replace(QChar(0x2026), dots);
        if (!row.isRightToLeft())
            continue;
        // More sentences break off than go on from another line.
        difference += row.startsWith(dots) - row.endsWith(dots);
        // Dialogues have hyphens before their rows. Behind a single row one only cuts it off.
        if (rows.size() > 1)
            difference += isHyphen(row.back()) - isHyphen(row.front());
        row = row.remove(dots).trimmed();
        difference += kFullStop * (isMark(row.front()) - isMark(row.back()));
    }
    return difference;
}
