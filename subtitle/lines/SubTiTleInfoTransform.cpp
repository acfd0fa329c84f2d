#include "SubTiTleInfoTransform.h"

#include "QVXProjectSetting.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

constexpr int kDefaultDurationMs = 3000;
/// At this script height the numbers of an ASS file are those of a line's scale x 576 / 800.
constexpr double kSizeBase = 800.0;

/// Reads numbers and separators from the front of a text.
class TimeCursor
{
public:
    explicit TimeCursor(QStringView text)
        : m_begin(text.begin())
        , m_at(text.begin())
        , m_end(text.end())
    {
    }

    int position() const { return static_cast<int>(m_at - m_begin); }
    void setPosition(int position) { m_at = m_begin + position; }

    void skipBlanks()
    {
        while (m_at != m_end && (*m_at == QLatin1Char(' ') || *m_at == QLatin1Char('\t')))
            ++m_at;
    }

    /// One of the characters of `wanted` with the blanks around it; stays in place without one.
    bool takeSeparator(const char *wanted)
    {
        const QChar *start = m_at;
        skipBlanks();
        for (; m_at != m_end && *wanted; ++wanted) {
            if (*m_at == QLatin1Char(*wanted)) {
                ++m_at;
                skipBlanks();
                return true;
            }
        }
        m_at = start;
        return false;
    }

    /// The digits that stand here.
    QStringView takeDigits()
    {
        const QChar *start = m_at;
        while (m_at != m_end && *m_at >= QLatin1Char('0') && *m_at <= QLatin1Char('9'))
            ++m_at;
        return QStringView(start, m_at);
    }

private:
    const QChar *m_begin;
    const QChar *m_at;
    const QChar *m_end;
};

qint64 numberOf(QStringView digits)
{
    qint64 value = 0;
    for (QChar digit : digits)
        value = value * 10 + (digit.unicode() - '0');
    return value;
}

/// "5" is half a second; digits after the third are below one millisecond.
qint64 fractionOf(QStringView digits)
{
    qint64 value = 0;
    for (int i = 0; i < 3; ++i)
        value = value * 10 + (i < digits.size() ? digits.at(i).unicode() - '0' : 0);
    return value;
}

void appendNumber(QString &out, qint64 value, int width)
{
    char digits[20];
    int count = 0;
    do {
        digits[count++] = static_cast<char>('0' + value % 10);
        value /= 10;
    } while (value > 0 && count < 20);
    for (int i = count; i < width; ++i)
        out += QLatin1Char('0');
    while (count > 0)
        out += QLatin1Char(digits[--count]);
}

int hexValue(QChar digit)
{
    const ushort code = digit.unicode();
    if (code >= '0' && code <= '9')
        return code - '0';
    if (code >= 'a' && code <= 'f')
        return code - 'a' + 10;
    if (code >= 'A' && code <= 'F')
        return code - 'A' + 10;
    return -1;
}

/// The number of an ASS colour, 0xAABBGGRR.
bool assColorNumber(QStringView text, quint32 &number)
{
    text = text.trimmed();
    if (text.startsWith(QLatin1Char('&')))
        text = text.mid(1);
    if (!text.startsWith(QLatin1Char('H'), Qt::CaseInsensitive)) {
        bool ok = false;
        const qint64 value = text.toString().remove(QLatin1Char('&')).toLongLong(&ok);
        if (!ok || value < std::numeric_limits<qint32>::min() ||
            value > std::numeric_limits<quint32>::max())
            return false;
        number = static_cast<quint32>(value);
        return true;
    }
    number = 0;
    int count = 0;
    for (QChar digit : text.mid(1)) {
        const int value = hexValue(digit);
        if (value < 0)
            break;
        number = number << 4 | static_cast<quint32>(value);
        ++count;
    }
    return count > 0;
}

quint32 swapRedAndBlue(quint32 color)
{
    return (color & 0x0000FF00) | (color & 0xFF) << 16 | (color >> 16 & 0xFF);
}

}  // namespace

qint64 SubTiTleInfoTransform::getCommomDuration()
{
    const QString text = QVXProjectSetting::GetItemValue(
        QStringLiteral("SUBTITLE_ITEM"), QStringLiteral("newBlockLength"), QStringLiteral("3000"));
    const qint64 duration = text.toLongLong();
    return duration > 0 ? duration : kDefaultDurationMs;
}

int SubTiTleInfoTransform::getAlpha(int colour)
{
    return static_cast<int>(static_cast<quint32>(colour) >> 24);
}

int SubTiTleInfoTransform::setAlpha(int colour, int alpha)
{
    return static_cast<int>(static_cast<quint32>(alpha) << 24 |
                            (static_cast<quint32>(colour) & 0x00FFFFFF));
}

qint64 SubTiTleInfoTransform::timeConvertToInt(QTime time)
{
    return qint64(time.msecsSinceStartOfDay()) * 1000;
}

QTime SubTiTleInfoTransform::intConvertToTime(qint64 microseconds)
{
    constexpr qint64 kLastOfDay = 24 * 3600 * 1000 - 1;
    const qint64 milliseconds = std::clamp<qint64>(microseconds / 1000, 0, kLastOfDay);
    return QTime::fromMSecsSinceStartOfDay(static_cast<int>(milliseconds));
}

quint32 SubTiTleInfoTransform::assColorToArgb(QStringView text, bool *ok)
{
    quint32 number = 0;
    const bool readable = assColorNumber(text, number);
    if (ok)
        *ok = readable;
    return readable ? (255 - (number >> 24)) << 24 | swapRedAndBlue(number) : 0;
}

QString SubTiTleInfoTransform::argbToAssColor(quint32 argb)
{
    const quint32 number = (255 - (argb >> 24)) << 24 | swapRedAndBlue(argb);
    return QStringLiteral("&H") +
           QString::number(number, 16).toUpper().rightJustified(8, QLatin1Char('0'));
}

double SubTiTleInfoTransform::assSizeToScale(double size, int playResY)
{
    return size * kSizeBase / playResY;
}

double SubTiTleInfoTransform::scaleToAssSize(double scale, int playResY)
{
    return scale * playResY / kSizeBase;
}

int SubTiTleInfoTransform::legacyAlignment(int code)
{
    // The low bits are the column, 4 stands for the top and 8 for the middle.
    constexpr int kKeypad[12] = {2, 1, 2, 3, 2, 7, 8, 9, 2, 4, 5, 6};
    return code >= 0 && code < 12 ? kKeypad[code] : 2;
}

int SubTiTleInfoTransform::reverseAngle(double degrees)
{
    return static_cast<int>(std::lround(720.0 - std::fmod(degrees, 360.0)) % 360);
}

bool SubTiTleInfoTransform::parseTime(QStringView text, qint64 &milliseconds, int *length)
{
    TimeCursor cursor(text);
    cursor.skipBlanks();
    const QStringView first = cursor.takeDigits();
    if (first.isEmpty() || first.size() > 4 || !cursor.takeSeparator(":"))
        return false;
    const QStringView second = cursor.takeDigits();
    if (second.isEmpty() || second.size() > 2)
        return false;

    qint64 seconds = numberOf(first) * 60 + numberOf(second);
    qint64 fraction = 0;
    bool hasFraction = false;
    bool hasHours = false;
    int end = cursor.position();
    if (cursor.takeSeparator(":")) {
        // A third number of one or two digits makes the first one hours, a longer one is a
        // fraction.
        const QStringView third = cursor.takeDigits();
        if (third.size() > 2) {
            fraction = fractionOf(third);
            hasFraction = true;
        } else if (!third.isEmpty()) {
            seconds = seconds * 60 + numberOf(third);
            hasHours = true;
        }
        if (!third.isEmpty())
            end = cursor.position();
        else
            cursor.setPosition(end);
    }
    if (!hasHours && first.size() > 2)
        return false;
    if (!hasFraction && cursor.takeSeparator(",.:")) {
        const QStringView digits = cursor.takeDigits();
        if (!digits.isEmpty()) {
            fraction = fractionOf(digits);
            end = cursor.position();
        }
    }

    if (length) {
        *length = end;
    } else {
        cursor.setPosition(end);
        cursor.skipBlanks();
        if (cursor.position() != text.size())
            return false;
    }
    milliseconds = seconds * 1000 + fraction;
    return true;
}

QString SubTiTleInfoTransform::formatSrtTime(qint64 milliseconds)
{
    const qint64 time = std::max<qint64>(milliseconds, 0);
    QString out;
    out.reserve(12);
    appendNumber(out, time / 3600000, 2);
    out += QLatin1Char(':');
    appendNumber(out, time / 60000 % 60, 2);
    out += QLatin1Char(':');
    appendNumber(out, time / 1000 % 60, 2);
    out += QLatin1Char(',');
    appendNumber(out, time % 1000, 3);
    return out;
}

QString SubTiTleInfoTransform::formatAssTime(qint64 milliseconds)
{
    const qint64 time = (std::max<qint64>(milliseconds, 0) + 5) / 10;  // nearest centisecond
    QString out;
    out.reserve(10);
    appendNumber(out, time / 360000, 1);
    out += QLatin1Char(':');
    appendNumber(out, time / 6000 % 60, 2);
    out += QLatin1Char(':');
    appendNumber(out, time / 100 % 60, 2);
    out += QLatin1Char('.');
    appendNumber(out, time % 100, 2);
    return out;
}

QString SubTiTleInfoTransform::formatLrcTime(qint64 milliseconds)
{
    const qint64 time = (std::max<qint64>(milliseconds, 0) + 5) / 10;
    QString out;
    out.reserve(8);
    appendNumber(out, time / 6000, 2);
    out += QLatin1Char(':');
    appendNumber(out, time / 100 % 60, 2);
    out += QLatin1Char('.');
    appendNumber(out, time % 100, 2);
    return out;
}
