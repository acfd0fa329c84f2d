#pragma once

#include "ByteString.h"

#include <optional>

static_assert(sizeof(wchar_t) == 4, "texts of tags are UTF-32");

enum class TagTextEncoding {
    Auto = 0,  ///< for reading only: UTF-8 where it is valid, else `Ansi`
    Ansi = 1,  ///< GBK; read as CP1252 when © and ® are all that is not ASCII
    Utf8 = 2,
    Utf16LE = 3,
    Utf16BE = 4,
    Utf32 = 5,
};

/// The text up to its first zero character; none when it is not valid in this encoding.
std::optional<std::wstring> decodeTagText(ByteView bytes, TagTextEncoding encoding);

/// The bytes of `text`, without a terminator; none when the encoding cannot hold all of it.
std::optional<ByteString> ConvertText(const wchar_t *text, TagTextEncoding encoding);

/// Cuts the byte-order mark of UTF-16 off `text` and tells the order; none without a mark.
std::optional<TagTextEncoding> takeUtf16Mark(ByteView &text);

/// The decimal number that the text begins with, else 0; -1 for null.
int TextToInt(const wchar_t *text);
