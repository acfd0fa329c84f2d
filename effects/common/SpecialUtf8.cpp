#include "SpecialUtf8.h"

#include <algorithm>

namespace {

bool isContinuation(char byte)
{
    return (byte & 0xC0) == 0x80;
}

}  // namespace

std::string specialUtf8(std::string_view text)
{
    std::string encoded;
    encoded.reserve(3 * text.size());
    for (const char byte : text) {
        const int code = byte == '\t' ? ' ' : static_cast<unsigned char>(byte);
        if (code < 0x80)
            encoded += {char(0xE0), char(0x80 | code >> 6), char(0x80 | (code & 0x3F))};
        else
            encoded += byte;
    }
    return encoded;
}

std::vector<std::string_view> utf8Characters(std::string_view text)
{
    std::vector<std::string_view> characters;
    auto first = std::find_if_not(text.begin(), text.end(), isContinuation);
    while (first != text.end()) {
        const auto next = std::find_if_not(first + 1, text.end(), isContinuation);
        characters.push_back(text.substr(first - text.begin(), next - first));
        first = next;
    }
    return characters;
}

std::string_view fromFirstCharacter(std::string_view text)
{
    return text.substr(std::find_if_not(text.begin(), text.end(), isContinuation) - text.begin());
}

char *newCString(std::string_view text)
{
    char *copy = new char[text.size() + 1];
    *std::copy(text.begin(), text.end(), copy) = '\0';
    return copy;
}
