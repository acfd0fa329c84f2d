#include "SrtTiming.h"

#include "SubTiTleInfoTransform.h"

#include <QRegularExpression>

#include <algorithm>

namespace {

constexpr int kMaxLength = 300;

bool isSeparator(QChar character)
{
    return character == QLatin1Char(':') || character == QLatin1Char(',') ||
           character == QLatin1Char('.');
}

bool readUsual(QStringView line, SrtTiming &timing)
{
    const auto arrow = line.indexOf(QLatin1String("->"));
    if (arrow < 0)
        return false;
    QStringView first = line.left(arrow);
    if (first.endsWith(QLatin1Char('-')))
        first.chop(1);
    const QStringView second = line.mid(arrow + 2);
    int length = 0;
    if (!SubTiTleInfoTransform::parseTime(first, timing.startMs) ||
        !SubTiTleInfoTransform::parseTime(second, timing.endMs, &length))
        return false;
    // Of "00:00:004,000" only the beginning is a time, and another one.
    return length + 1 >= second.size() || !isSeparator(second[length]) ||
           !second[length + 1].isDigit();
}

/// Spares nearly all texts the patterns below.
bool mayHoldTime(QStringView line)
{
    const auto isInTime = [](QChar first, QChar second) {
        return isSeparator(first) && second.isDigit();
    };
    return std::adjacent_find(line.begin(), line.end(), isInTime) != line.end();
}

/// Hours, minutes, seconds and fraction, with any separators and with noughts to spare.
const QString kTime =
    QStringLiteral(R"((\d{1,4})\s*[:.,]\s*0*(\d\d?)\s*[:.,]\s*0*(\d\d?)\s*[:.,]\s*(\d{1,9}))");
const QString kArrow = QStringLiteral(R"((?:[-–—=]+\s*(?:>|&gt;)+|→))");

qint64 timeOf(const QRegularExpressionMatch &match, int first)
{
    qint64 seconds = 0;
    for (int i = first; i < first + 3; ++i)
        seconds = seconds * 60 + match.capturedRef(i).toInt();
    return seconds * 1000 + match.captured(first + 3).leftJustified(3, '0', true).toInt();
}

SrtTiming readUnusual(const QString &line, bool isAfterNumber)
{
    // "1,2,3,4 - 5,6,7,8" is counted by a dancer.
    if (!isAfterNumber && !line.contains(QLatin1Char(':')) && !line.contains(QLatin1String("-->")))
        return {};
    static const QRegularExpression s_both(R"(^(?:\d+\s+)?)" + kTime + R"((?:[\s=>–—→-]|&gt;)++)" +
                                           kTime);
    static const QRegularExpression s_start("^" + kTime + R"(\s*()" + kArrow + ")?$");
    static const QRegularExpression s_damaged("^-?" + kTime + R"(\s*)" + kArrow + R"(|^\S*\s*)" +
                                              kArrow + R"(\s*-?)" + kTime);
    static const QRegularExpression s_afterNumber("^-?" + kTime + R"([\s>–—-]+-?\d+:|)" + kArrow +
                                                  R"(\s*)" + kTime);
    // Without an end, "4,3,2,1" below a number is counting and "10:30, 11:45" a text.
    static const QRegularExpression s_surelyStart(R"(:\s*\d+\s*:|^0\d[.,])");
    if (const auto match = s_both.match(line); match.hasMatch())
        return {SrtTiming::Kind::Readable, timeOf(match, 1), timeOf(match, 5)};
    if (const auto match = s_start.match(line);
        match.hasMatch() &&
        (match.capturedLength(5) > 0 || (isAfterNumber && line.contains(s_surelyStart))))
        return {SrtTiming::Kind::Readable, timeOf(match, 1)};
    if (line.contains(s_damaged) || (isAfterNumber && line.contains(s_afterNumber)))
        return {SrtTiming::Kind::Damaged};
    return {};
}

}  // namespace

QString SrtTiming::withPlainSigns(QStringView line)
{
    // Full-width and Arabic signs, and what the keys ",", ".", "-" and ">" give in Japanese and
    // Chinese.
    static const QString s_signs = QStringLiteral("：，．\u060C\u066B\u066C、。－ー＞》");
    static const QString s_plainSigns = QStringLiteral(":,.,,,,.-->>");
    QString plain = line.toString();
    for (QChar &sign : plain) {
        if (sign.unicode() < 0x80 || sign.category() == QChar::Letter_Other)
            continue;  // spares nearly all texts the search
        if (sign.isDigit())
            sign = QChar('0' + sign.digitValue());
        else if (sign.isSpace() || sign.category() == QChar::Other_Format)
            sign = QLatin1Char(' ');
        else if (const int i = s_signs.indexOf(sign); i >= 0)
            sign = s_plainSigns[i];
    }
    return plain.trimmed();
}

SrtTiming SrtTiming::of(QStringView line, bool isAfterNumber)
{
    if (line.size() >= kMaxLength)
        return {};
    const QString plain = withPlainSigns(line);
    SrtTiming timing{Kind::Readable};
    if (readUsual(plain, timing))
        return timing;
    timing = mayHoldTime(plain) ? readUnusual(plain, isAfterNumber) : SrtTiming();
    if (timing.kind == Kind::Text && isAfterNumber && plain.contains(QLatin1String("-->")) &&
        plain.contains(QLatin1Char(':')))
        timing.kind = Kind::Damaged;
    return timing;
}
