#include "TagPicture.h"

#include "RangeReader.h"

namespace {

uint32_t pngChannels(uint32_t colourType)
{
    switch (colourType) {
    case 0:  // grey
    case 3:  // palette
        return 1;
    case 4:  // grey and alpha
        return 2;
    case 2:
        return 3;
    case 6:
        return 4;
    default:
        return 0;
    }
}

TagPictureSize measurePng(ByteView picture)
{
    RangeReader chunks(picture);
    chunks.skip(8);
    while (chunks.isOk()) {
        const int64_t length = chunks.big(4);
        if (chunks.bytes(4) != "IHDR") {
            chunks.skip(length + 4);
            continue;
        }
        TagPictureSize size{chunks.big(4), chunks.big(4), chunks.big(1)};
        size.bitsPerPixel *= pngChannels(chunks.big(1));
        if (chunks.isOk())
            return size;
    }
    return {};
}

TagPictureSize measureJpeg(ByteView picture)
{
    constexpr uint32_t kBaselineFrame = 0xFFC0;
    RangeReader segments(picture);
    segments.skip(2);
    while (segments.isOk()) {
        const uint32_t marker = segments.big(2);
        const int64_t length = segments.big(2);
        if (marker != kBaselineFrame) {
            segments.skip(length - 2);
            continue;
        }
        TagPictureSize size;
        size.bitsPerPixel = 3 * segments.big(1);
        size.height = segments.big(2);
        size.width = segments.big(2);
        if (segments.isOk())
            return size;
    }
    return {};
}

TagPictureSize measureGif(ByteView picture)
{
    RangeReader header(picture);
    header.skip(6);
    const TagPictureSize size{header.little(2), header.little(2), (header.little(1) & 7) + 1};
    return header.isOk() ? size : TagPictureSize();
}

TagPictureSize measureBmp(ByteView picture)
{
    RangeReader header(picture);
    header.skip(18);
    TagPictureSize size{header.little(4), header.little(4)};
    header.skip(2);
    size.bitsPerPixel = header.little(2);
    return header.isOk() ? size : TagPictureSize();
}

constexpr TagPictureFormat kPng = {"image/png", "png", 14, measurePng};
constexpr TagPictureFormat kJpeg = {"image/jpeg", "jpg", 13, measureJpeg};
constexpr TagPictureFormat kGif = {"image/gif", "gif", 15, measureGif};
constexpr TagPictureFormat kBmp = {"image/bmp", "bmp", 27, measureBmp};

constexpr std::pair<ByteView, const TagPictureFormat *> kSignatures[] = {
    {"\x89PNG", &kPng}, {"\x8AMNG", &kPng}, {"\xFF\xD8", &kJpeg}, {"GIF", &kGif}, {"BM", &kBmp}};

}  // namespace

const TagPictureFormat *pictureFormatOf(ByteView picture)
{
    for (const auto &[signature, format] : kSignatures) {
        if (picture.size() >= 4 && hasPrefix(picture, signature))
            return format;
    }
    return nullptr;
}
