#pragma once

#include <string>

/// Lists of fonts mark the form of a family for vertical writing by a leading "@", which is no part
/// of its name.
inline std::string plainFontFamily(const std::string &family)
{
    return !family.empty() && family.front() == '@' ? family.substr(1) : family;
}
