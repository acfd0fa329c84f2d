#include "TagTextEncoding.h"

#include <climits>
#include <cwchar>

#include <iconv.h>

namespace {

constexpr char kWideCharset[] = "UTF-32LE";
constexpr uint32_t kHighSurrogate = 0xD800;
constexpr uint32_t kLowSurrogate = 0xDC00;
constexpr uint32_t kSurrogateBits = 0x3FF;
constexpr uint32_t kFirstPairedCharacter = 0x10000;
constexpr uint32_t kLastCharacter = 0x10FFFF;

std::optional<ByteString> recode(ByteView input, const char *from, const char *to, size_t room)
{
    ByteString output(room, '\0');
    const iconv_t converter = iconv_open(to, from);
    if (converter == reinterpret_cast<iconv_t>(-1))
        return std::nullopt;
    char *in = const_cast<char *>(input.data());
    char *out = output.data();
    size_t inputLeft = input.size();
    iconv(converter, &in, &inputLeft, &out, &room);
    iconv_close(converter);
    if (inputLeft != 0)
        return std::nullopt;
    output.resize(output.size() - room);
    return output;
}

/// One character for each unit, up to a zero unit. Zeros complete a last unit that is cut.
std::wstring unitsOf(ByteView bytes, size_t unitSize, bool isBigEndian)
{
    std::wstring units;
    for (size_t at = 0; at < bytes.size(); at += unitSize) {
        ByteString unit(bytes.substr(at, unitSize));
        unit.resize(unitSize);
        const uint64_t value = isBigEndian ? fromBigEndian(unit) : fromLittleEndian(unit);
        if (value == 0)
            break;
        units += static_cast<wchar_t>(value);
    }
    return units;
}

std::optional<std::wstring> decodeNarrow(ByteView bytes, const char *charset)
{
    const auto wide = recode(bytes, charset, kWideCharset, bytes.size() * sizeof(wchar_t));
    if (!wide)
        return std::nullopt;
    return unitsOf(*wide, sizeof(wchar_t), false);
}

const char *ansiCharsetOf(ByteView bytes)
{
    bool hasSign = false;
    for (unsigned char byte : bytes) {
        if (byte == 0xA9 || byte == 0xAE)
            hasSign = true;
        else if (byte >= 0x80)
            return "GBK";
    }
    return hasSign ? "CP1252" : "GBK";
}

std::wstring joinSurrogates(const std::wstring &units)
{
    std::wstring text;
    for (uint32_t unit : units) {
        const uint32_t previous = text.empty() ? 0 : text.back();
        if ((previous & ~kSurrogateBits) == kHighSurrogate &&
            (unit & ~kSurrogateBits) == kLowSurrogate) {
            const uint32_t bits = (previous & kSurrogateBits) << 10 | (unit & kSurrogateBits);
            text.back() = static_cast<wchar_t>(kFirstPairedCharacter + bits);
        } else {
            text += static_cast<wchar_t>(unit);
        }
    }
    return text;
}

std::optional<ByteString> encodeUtf16(std::wstring_view text, ByteString (*encode)(uint64_t, int))
{
    ByteString bytes;
    for (uint32_t character : text) {
        if (character > kLastCharacter)
            return std::nullopt;
        if (character >= kFirstPairedCharacter) {
            bytes += encode(kHighSurrogate | (character - kFirstPairedCharacter) >> 10, 2);
            character = kLowSurrogate | (character & kSurrogateBits);
        }
        bytes += encode(character, 2);
    }
    return bytes;
}

ByteString encodeUtf32(std::wstring_view text)
{
    ByteString bytes;
    for (uint32_t character : text)
        bytes += littleEndian(character, sizeof(wchar_t));
    return bytes;
}

}  // namespace

std::optional<std::wstring> decodeTagText(ByteView bytes, TagTextEncoding encoding)
{
    const ByteView narrow = bytes.substr(0, bytes.find('\0'));
    switch (encoding) {
    case TagTextEncoding::Auto:
        if (auto text = decodeNarrow(narrow, "UTF-8"))
            return text;
        [[fallthrough]];
    case TagTextEncoding::Ansi:
        return decodeNarrow(narrow, ansiCharsetOf(narrow));
    case TagTextEncoding::Utf8:
        return decodeNarrow(narrow, "UTF-8");
    case TagTextEncoding::Utf16LE:
    case TagTextEncoding::Utf16BE:
        return joinSurrogates(unitsOf(bytes, 2, encoding == TagTextEncoding::Utf16BE));
    case TagTextEncoding::Utf32:
        return unitsOf(bytes, sizeof(wchar_t), false);
    }
    return std::nullopt;
}

std::optional<ByteString> ConvertText(const wchar_t *text, TagTextEncoding encoding)
{
    if (!text)
        return std::nullopt;
    switch (encoding) {
    case TagTextEncoding::Ansi:
    case TagTextEncoding::Utf8: {
        const ByteString wide = encodeUtf32(text);
        const char *charset = encoding == TagTextEncoding::Utf8 ? "UTF-8" : "GBK";
        return recode(wide, kWideCharset, charset, wide.size());
    }
    case TagTextEncoding::Utf16LE:
        return encodeUtf16(text, littleEndian);
    case TagTextEncoding::Utf16BE:
        return encodeUtf16(text, bigEndian);
    case TagTextEncoding::Utf32:
        return encodeUtf32(text);
    case TagTextEncoding::Auto:
        break;
    }
    return std::nullopt;
}

std::optional<TagTextEncoding> takeUtf16Mark(ByteView &text)
{
    const ByteView mark = text.substr(0, 2);
    if (mark != "\xFF\xFE" && mark != "\xFE\xFF")
        return std::nullopt;
    text.remove_prefix(2);
    return mark == "\xFF\xFE" ? TagTextEncoding::Utf16LE : TagTextEncoding::Utf16BE;
}

int TextToInt(const wchar_t *text)
{
    if (!text)
        return -1;
    return static_cast<int>(std::clamp<long>(std::wcstol(text, nullptr, 10), INT_MIN, INT_MAX));
}
