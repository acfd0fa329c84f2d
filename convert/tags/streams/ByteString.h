#pragma once

#include <algorithm>
#include <cstdint>
#include <string>
#include <string_view>

/// Any bytes, zeros among them: tags are mostly words and texts, to be compared and joined.
using ByteString = std::string;
using ByteView = std::string_view;

/// Signed, like offsets in a file.
inline int64_t sizeOf(ByteView bytes)
{
    return static_cast<int64_t>(bytes.size());
}

inline ByteString zeroBytes(size_t count)
{
    return ByteString(count, '\0');
}

/// The lowest `width` bytes of the value.
inline ByteString littleEndian(uint64_t value, int width)
{
    ByteString bytes;
    for (int i = 0; i < width; ++i)
        bytes += static_cast<char>(value >> 8 * i);
    return bytes;
}

inline ByteString bigEndian(uint64_t value, int width)
{
    const ByteString bytes = littleEndian(value, width);
    return {bytes.rbegin(), bytes.rend()};
}

inline uint64_t fromBigEndian(ByteView bytes)
{
    uint64_t value = 0;
    for (unsigned char byte : bytes)
        value = value << 8 | byte;
    return value;
}

inline uint64_t fromLittleEndian(ByteView bytes)
{
    return fromBigEndian(ByteString(bytes.rbegin(), bytes.rend()));
}

inline bool hasPrefix(ByteView bytes, ByteView prefix)
{
    return bytes.substr(0, prefix.size()) == prefix;
}

inline bool isPrintable(ByteView bytes)
{
    return std::all_of(bytes.begin(), bytes.end(), [](char c) { return c >= ' ' && c <= '~'; });
}

/// Only the letters of ASCII have a case here, whatever the user's locale says.
template <class Char>
bool equalsIgnoringCase(std::basic_string_view<Char> one, std::basic_string_view<Char> other)
{
    const auto lower = [](Char c) {
        return c >= 'A' && c <= 'Z' ? c - 'A' + 'a' : c;
    };
    return std::equal(one.begin(), one.end(), other.begin(), other.end(),
                      [&lower](Char a, Char b) { return lower(a) == lower(b); });
}
