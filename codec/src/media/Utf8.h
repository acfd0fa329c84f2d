#pragma once

#include <string>

/// The text with U+FFFD in place of every byte that does not belong to valid UTF-8. Media files
/// hold whatever their makers put in.
std::string validUtf8(const char *text);
