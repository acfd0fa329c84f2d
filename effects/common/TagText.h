#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>

/// A growing text of ASS override tags. Unlike `printf` it always writes a decimal point: Qt sets
/// the user's locale, and a comma would end the tag's argument.
class TagText
{
public:
    /// Appends `format` with the values in the places of %d, %02d, %x, %llu and %.1lf to %.9lf. The
    /// place decides the look, not the value's type: a fraction for %d or %x goes through
    /// `truncInt`, for %llu through `truncTime`. A `std::array` fills a place for each element.
    template <class... Values>
    TagText &format(std::string_view format, const Values &...values)
    {
        (put(format, values), ...);
        return append(format);
    }

    TagText &append(std::string_view text);

    const std::string &str() const { return m_text; }

private:
    template <class Value>
    void put(std::string_view &format, Value value)
    {
        if constexpr (std::is_floating_point_v<Value>)
            putFraction(takePlace(format), value);
        else
            putInteger(takePlace(format), std::int64_t(value));
    }

    template <class Value, std::size_t Count>
    void put(std::string_view &format, const std::array<Value, Count> &values)
    {
        for (const Value &value : values)
            put(format, value);
    }

    /// Writes the format up to its next place; returns the place, which is taken off too.
    std::string_view takePlace(std::string_view &format);
    void putInteger(std::string_view place, std::int64_t value);
    void putFraction(std::string_view place, double value);
    template <class... Arguments>
    void putChars(Arguments... arguments);

    std::string m_text;
};
