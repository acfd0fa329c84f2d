#pragma once

#include <string>
#include <string_view>
#include <vector>

/// `text` with every ASCII character in an overlong form of three bytes, a tab as a space. The
/// renderer decodes these forms but looks for tags and escapes among the bytes, so no brace,
/// backslash or line feed of a user's text can act as one.
std::string specialUtf8(std::string_view text);

/// The characters of `text`, as views into it. A character is a byte that is no continuation byte
/// with all continuation bytes after it, so broken UTF-8 is never followed past its end.
/// Continuation bytes at the very start belong to no character.
std::vector<std::string_view> utf8Characters(std::string_view text);

/// `text` without the continuation bytes at its very start.
std::string_view fromFirstCharacter(std::string_view text);

/// A copy with a closing zero, for a caller who frees it with `delete[]`.
char *newCString(std::string_view text);
