#ifndef ORVBITMAP_H
#define ORVBITMAP_H

#include "orv_stream.h"

#include <vector>

/// Bytes that a caller may look at, kept by the object that they were asked from.
struct OrvBlob
{
    std::vector<uint8_t> bytes;
};

// A bitmap handle is the address of the first byte of a BMP file, since callers hand it to image
// readers as it is.

/// A black, transparent picture; null for an impossible size. Freed by freeBitmap.
OrvBitmap *newBitmap(int width, int height);
void freeBitmap(OrvBitmap *bitmap);

/// Length of the whole file in bytes.
uint32_t bitmapFileSize(const OrvBitmap *bitmap);

/// Line 0 is the top one; width * 4 bytes: blue, green, red, alpha. The address may be odd.
uint8_t *bitmapLine(OrvBitmap *bitmap, int line);

#endif
