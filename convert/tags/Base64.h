#pragma once

#include <cstdint>

// Both return the count of what they wrote, without a terminator, or -1.

/// The capacity, rounded down to a multiple of four, must exceed the output without its padding.
int32_t Base64Encode(const void *input, int32_t length, char *output, int32_t capacity);

/// Reads up to the first "=" and passes over line ends; other strange characters fail. The capacity
/// must exceed the output.
int32_t Base64Decode(const char *input, int32_t length, void *output, int32_t capacity);
