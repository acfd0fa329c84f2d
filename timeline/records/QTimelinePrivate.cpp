#include "QTimelinePrivate.h"

#include <QFontMetrics>
#include <QStringList>

#include <algorithm>
#include <limits>

namespace {

constexpr double kMicroseconds = 1000000.0;  // in a second
constexpr double kSameDouble = 0.000001;

int widthOf(const QString &line, const QFontMetrics &metrics)
{
    return metrics.boundingRect(QRect(), Qt::TextSingleLine, line).width();
}

/// How many characters of a word that is too long fit into a line, but at least one.
int fittingLength(const QString &word, const QFontMetrics &metrics, int widthPx)
{
    int fits = 1;
    int tooLong = word.size();
    while (tooLong - fits > 1) {
        const int middle = (fits + tooLong) / 2;
        (widthOf(word.left(middle), metrics) <= widthPx ? fits : tooLong) = middle;
    }
    // Both halves of a character beyond the first plane stay on one line.
    if (word.at(fits - 1).isHighSurrogate())
        fits += fits > 1 ? -1 : 1;
    return fits;
}

}  // namespace

qint64 QTimelinePrivate::PosConvertTime(int x) const
{
    // The addend keeps whole microseconds whole: 49 pixels at 49 pixels a second are one second.
    return qint64(x * (1.0 / m_secondPixelLen) * kMicroseconds + 0.01);
}

double QTimelinePrivate::timeConvertPos(qint64 time) const
{
    return time * m_secondPixelLen / kMicroseconds;
}

int QTimelinePrivate::timeConvertVisiblePos(qint64 time) const
{
    return visiblePixel(timeConvertPos(time));
}

int QTimelinePrivate::visiblePixel(double position)
{
    // At the highest zoom an int holds less than 15 hours. Callers add margins, pages and the like.
    constexpr double kFurthest = std::numeric_limits<int>::max() - (1 << 20);
    return int(std::clamp(position + 0.5, -kFurthest, kFurthest));
}

bool QTimelinePrivate::equalDouble(double a, double b)
{
    const double difference = a - b;
    return difference > -kSameDouble && difference < kSameDouble;
}

QString QTimelinePrivate::timeConvertSting(qint64 time)
{
    const int ms = int(std::max<qint64>(time, 0) / 1000);
    const QLatin1Char zero('0');
    return QStringLiteral("%1:%2:%3.%4")
        .arg(ms / 3600000, 2, 10, zero)
        .arg(ms / 60000 % 60, 2, 10, zero)
        .arg(ms / 1000 % 60, 2, 10, zero)
        .arg(ms % 1000, 3, 10, zero);
}

QString QTimelinePrivate::splitStringline(const QString &text, const QFont &font, int widthPx)
{
    const QFontMetrics metrics(font);
    const auto fits = [&](const QString &line) {
        return widthOf(line, metrics) <= widthPx;
    };
    QStringList lines;
    QStringList words = text.split(QLatin1Char(' '));
    while (!words.isEmpty()) {
        QString line = words.takeFirst();
        if (!fits(line)) {
            const int length = fittingLength(line, metrics, widthPx);
            if (length < line.size())
                words.prepend(line.mid(length));
            line.truncate(length);
        } else {
            while (!words.isEmpty() && fits(line + QLatin1Char(' ') + words.first()))
                line += QLatin1Char(' ') + words.takeFirst();
        }
        lines.append(line);
    }
    return lines.join(QLatin1Char('\n'));
}

QString QTimelinePrivate::cutStringLine(const QString &text, int maxLines)
{
    const QStringList lines = text.split(QLatin1Char('\n'));
    if (maxLines >= lines.size())
        return text;
    QString result;
    for (int i = 0; i < maxLines; ++i)
        result += lines.at(i) + QLatin1Char('\n');
    return result + QLatin1String("...");
}
