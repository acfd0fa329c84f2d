#pragma once

#include <cstdint>
#include <string>

/// The name of an ID3v1 genre; empty for a number outside 0 to 147.
std::wstring_view genreName(int64_t number);

/// The first genre of this name, whatever its case; -1 when there is none.
int GenreIndexFromName(const wchar_t *name);

/// Spells out the references of ID3: "(RX)(9)" is "Remix Metal", and "((" is a parenthesis.
std::wstring NormalizeGenreText(std::wstring_view text);
