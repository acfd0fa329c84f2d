#pragma once

#include <cstddef>
#include <cstdint>
#include <string>

/// A text background as the caller registers it.
struct TextBackgoundEffInfo
{
    /// Both stretch the whole picture; any other value draws nothing.
    enum Type : std::uint32_t { FillRect = 1, SudokuRect = 2 };

    std::uint32_t type = 0;
    std::string name;
    std::string picturePath;  // UTF-8
    double marginScale = 0;
    double reserved1 = 0;
    // Around the text, in fractions of the frame, before any scale.
    double marginLeft = 0;
    double marginRight = 0;
    double marginTop = 0;
    double marginBottom = 0;
    double reserved2[2] = {};
    std::uint8_t reserved3[16] = {};
};

static_assert(offsetof(TextBackgoundEffInfo, name) == 8);
static_assert(sizeof(std::string) != 24 || sizeof(TextBackgoundEffInfo) == 136);
