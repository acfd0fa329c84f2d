#include "Base64.h"

#include <string_view>

namespace {

constexpr std::string_view kAlphabet =
    "ABCDEFGHIJKLMNOPQRSTUVWXYZabcdefghijklmnopqrstuvwxyz0123456789+/";

}  // namespace

int32_t Base64Encode(const void *input, int32_t length, char *output, int32_t capacity)
{
    if (length < 0 || (int64_t{length} * 8 + 5) / 6 >= capacity / 4 * 4)
        return -1;
    const auto *bytes = static_cast<const unsigned char *>(input);
    int32_t count = 0;
    uint32_t bits = 0;
    int bitCount = 0;
    for (int32_t i = 0; i < length; ++i) {
        bits = bits << 8 | bytes[i];
        for (bitCount += 8; bitCount >= 6; bitCount -= 6)
            output[count++] = kAlphabet[bits >> (bitCount - 6) & 63];
    }
    if (bitCount > 0)
        output[count++] = kAlphabet[bits << (6 - bitCount) & 63];
    while (count % 4 != 0)
        output[count++] = '=';
    return count;
}

int32_t Base64Decode(const char *input, int32_t length, void *output, int32_t capacity)
{
    if (length < 0 || capacity < 1)
        return -1;
    auto *bytes = static_cast<unsigned char *>(output);
    int32_t count = 0;
    uint32_t bits = 0;
    int bitCount = 0;
    for (int32_t i = 0; i < length && input[i] != '='; ++i) {
        if (input[i] == '\r' || input[i] == '\n')
            continue;
        const size_t value = kAlphabet.find(input[i]);
        if (value == std::string_view::npos)
            return -1;
        bits = bits << 6 | static_cast<uint32_t>(value);
        bitCount += 6;
        if (bitCount >= 8) {
            bitCount -= 8;
            bytes[count++] = static_cast<unsigned char>(bits >> bitCount);
            if (count == capacity)
                return -1;
        }
    }
    return count;
}
