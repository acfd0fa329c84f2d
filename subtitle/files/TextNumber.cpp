#include "TextNumber.h"

namespace {

constexpr double kLimit = 1e9;

}  // namespace

bool TextNumber::read(QStringView text, double &value)
{
    text = text.trimmed();
    const bool isNegative = text.startsWith(QLatin1Char('-'));
    if (isNegative || text.startsWith(QLatin1Char('+')))
        text = text.mid(1);

    double number = 0.0;
    double place = 1.0;
    int digits = 0;
    bool afterPoint = false;
    for (QChar character : text) {
        if (character == QLatin1Char('.') && !afterPoint) {
            afterPoint = true;
            continue;
        }
        if (character < QLatin1Char('0') || character > QLatin1Char('9'))
            break;
        ++digits;
        number = number * 10.0 + (character.unicode() - '0');
        if (afterPoint)
            place *= 10.0;
        if (number > 1e15) {
            if (!afterPoint)
                return false;
            break;  // further digits are below any use
        }
    }
    number /= place;
    if (digits == 0 || number > kLimit)
        return false;
    value = isNegative ? -number : number;
    return true;
}

bool TextNumber::read(QStringView text, int &value)
{
    double number = 0.0;
    if (!read(text, number))
        return false;
    value = static_cast<int>(number);
    return true;
}

bool TextNumber::readDigits(QStringView text, qint64 &value)
{
    if (text.isEmpty() || text.size() > 18)
        return false;
    qint64 number = 0;
    for (QChar character : text) {
        if (character < QLatin1Char('0') || character > QLatin1Char('9'))
            return false;
        number = number * 10 + (character.unicode() - '0');
    }
    value = number;
    return true;
}
