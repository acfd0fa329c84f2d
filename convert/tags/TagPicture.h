#pragma once

#include "ByteString.h"

/// Zeros where a picture does not tell.
struct TagPictureSize
{
    uint32_t width = 0;
    uint32_t height = 0;
    uint32_t bitsPerPixel = 0;
};

/// What the tag formats need to know of a kind of picture.
struct TagPictureFormat
{
    const char *mimeType;
    const char *extension;
    uint32_t mp4DataType;
    TagPictureSize (*measure)(ByteView picture);
};

/// By the signature; null for a picture of no known kind.
const TagPictureFormat *pictureFormatOf(ByteView picture);

/// The picture type that ID3v2, ASF and FLAC share.
constexpr int kFrontCover = 3;
