#include "LiteralText.h"

#include <cstdint>

namespace {

/// Length of the valid character at a place of a UTF-8 text, 0 when there is none.
size_t characterLength(const std::string &text, size_t place)
{
    const auto byte = [&](size_t i) {
        return i < text.size() ? uint8_t(text[i]) : 0u;
    };
    const unsigned first = byte(place);
    const size_t length = first < 0x80                    ? 1
                          : first >= 0xC2 && first < 0xE0 ? 2
                          : first >= 0xE0 && first < 0xF0 ? 3
                          : first >= 0xF0 && first < 0xF5 ? 4
                                                          : 0;
    for (size_t i = 1; i < length; ++i) {
        if ((byte(place + i) & 0xC0) != 0x80)
            return 0;
    }
    const unsigned second = byte(place + 1);
    const bool isWrong = (first == 0xE0 && second < 0xA0) ||   // longer than needed
                         (first == 0xED && second >= 0xA0) ||  // half of a surrogate pair
                         (first == 0xF0 && second < 0x90) ||   // longer than needed
                         (first == 0xF4 && second >= 0x90);    // above U+10FFFF
    return isWrong ? 0 : length;
}

}  // namespace

std::string literalText(const std::string &text)
{
    std::string result;
    result.reserve(text.size() + 16);
    for (size_t i = 0; i < text.size();) {
        const char character = text[i];
        const size_t length = characterLength(text, i);
        if (length == 0) {
            result += "\xEF\xBF\xBD";
            ++i;
            continue;
        }
        if (character == '\n') {
            result += "\\N";
        } else if (character == '{' || character == '}' || character == '\\') {
            // In this needlessly long form libass draws the character but reads no tag in it.
            result += '\xE0';
            result += char(0x80 | uint8_t(character) >> 6);
            result += char(0x80 | (uint8_t(character) & 0x3F));
        } else if (length > 1 || uint8_t(character) >= 0x20 || character == '\t') {
            result.append(text, i, length);
        }
        i += length;
    }
    return result;
}
