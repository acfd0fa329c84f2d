#pragma once

#include "Ffmpeg.h"
#include "orv_stream.h"

#include <vector>

/// Bytes that a caller may look at, kept by the object that they were asked from.
struct OrvBlob
{
    std::vector<uint8_t> bytes;
};

// A bitmap handle is the address of the first byte of a BMP file, since callers hand it to image
// readers as it is.

/// A copy of a BGRA picture; null without one and for an impossible size. Freed by freeBitmap.
OrvBitmap *newBitmap(const AVFrame *picture);
void freeBitmap(OrvBitmap *bitmap);

/// Length of the whole file in bytes.
uint32_t bitmapFileSize(const OrvBitmap *bitmap);
