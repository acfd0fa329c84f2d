#include "TagText.h"

#include "Saturation.h"

#include <cassert>
#include <charconv>

TagText &TagText::append(std::string_view text)
{
    m_text += text;
    return *this;
}

std::string_view TagText::takePlace(std::string_view &format)
{
    const std::size_t first = format.find('%');
    const std::size_t last = format.find_first_of("dxuf", first);
    assert(last != std::string_view::npos && "more values than places");
    append(format.substr(0, first));
    const std::string_view place = format.substr(first, last + 1 - first);
    format.remove_prefix(last + 1);
    return place;
}

template <class... Arguments>
void TagText::putChars(Arguments... arguments)
{
    char digits[330];  // the largest double has 309 before its point
    m_text.append(digits, std::to_chars(digits, digits + sizeof digits, arguments...).ptr);
}

void TagText::putInteger(std::string_view place, std::int64_t value)
{
    switch (place.back()) {
    case 'f':
        return putFraction(place, double(value));
    case 'x':
        return putChars(std::uint32_t(value), 16);
    case 'u':
        return putChars(std::uint64_t(value));
    default:
        if (place == "%02d" && value >= 0 && value < 10)
            m_text += '0';
        return putChars(value);
    }
}

void TagText::putFraction(std::string_view place, double value)
{
    switch (place.back()) {
    case 'f':
        return putChars(value, std::chars_format::fixed, place[2] - '0');
    case 'u':
        return putChars(truncTime(value));
    default:
        return putInteger(place, truncInt(value));
    }
}
