#include "Utf8.h"

#include <cstdint>

namespace {

/// Length of the character at the start of the text; 0 when it is not valid.
int characterLength(const unsigned char *text)
{
    const unsigned char lead = text[0];
    if (lead < 0x80)
        return 1;
    const int length = lead >= 0xF0 ? 4 : lead >= 0xE0 ? 3 : 2;
    if (lead < 0xC2 || lead > 0xF4)
        return 0;
    uint32_t character = lead & (0xFF >> (length + 1));
    for (int i = 1; i < length; ++i) {
        if ((text[i] & 0xC0) != 0x80)  // the closing zero, too
            return 0;
        character = character << 6 | (text[i] & 0x3F);
    }
    static const uint32_t kSmallest[] = {0, 0, 0x80, 0x800, 0x10000};
    const bool surrogate = character >= 0xD800 && character < 0xE000;
    return character < kSmallest[length] || character > 0x10FFFF || surrogate ? 0 : length;
}

}  // namespace

std::string validUtf8(const char *text)
{
    std::string result;
    for (auto next = reinterpret_cast<const unsigned char *>(text); next && *next;) {
        const int length = characterLength(next);
        if (length > 0)
            result.append(reinterpret_cast<const char *>(next), size_t(length));
        else
            result.append("\xEF\xBF\xBD");
        next += length > 0 ? length : 1;
    }
    return result;
}
