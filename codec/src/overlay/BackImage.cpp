#include "BackImage.h"

#include "OrvBitmap.h"
#include "orv_media.h"

#include <algorithm>
#include <functional>

namespace {

constexpr int64_t kLargestSide = 16384;  // pixels

uint32_t numberAt(const uint8_t *place)
{
    return place[0] | place[1] << 8 | place[2] << 16 | uint32_t(place[3]) << 24;
}

/// Reads a BMP file with 32 bits a pixel and an alpha mask. General decoders cannot be used for it:
/// they take an image that is transparent all over for one without alpha, and show it black.
bool readBitmapFile(OrvStream &stream, ImagePixels &pixels)
{
    uint8_t header[70];
    if (stream.readAt(0, header, sizeof header) != sizeof header || header[0] != 'B' ||
        header[1] != 'M' || numberAt(header + 14) < 56)
        return false;
    const int64_t dataOffset = numberAt(header + 10);
    const int64_t width = int32_t(numberAt(header + 18));
    const int64_t storedHeight = int32_t(numberAt(header + 22));
    const int64_t height = storedHeight < 0 ? -storedHeight : storedHeight;
    const bool isKnown = (header[28] | header[29] << 8) == 32 && numberAt(header + 30) == 3 &&
                         numberAt(header + 54) == 0x00FF0000 &&
                         numberAt(header + 58) == 0x0000FF00 &&
                         numberAt(header + 62) == 0x000000FF && numberAt(header + 66) == 0xFF000000;
    if (!isKnown || width < 1 || height < 1 || width > kLargestSide || height > kLargestSide ||
        stream.size() - dataOffset < width * height * 4)
        return false;

    pixels.argb.resize(size_t(width * height));
    std::vector<uint8_t> line(size_t(width) * 4);
    for (int64_t row = 0; row < height; ++row) {
        const int64_t size = int64_t(line.size());
        if (stream.readAt(dataOffset + row * size, line.data(), size) != size)
            return false;
        const int64_t y = storedHeight < 0 ? row : height - 1 - row;
        for (int64_t x = 0; x < width; ++x)
            pixels.argb[size_t(y * width + x)] = numberAt(&line[size_t(x) * 4]);
    }
    pixels.width = int(width);
    pixels.height = int(height);
    return true;
}

/// Any other picture that the reader of media knows.
void readPicture(OrvStream *stream, ImagePixels &pixels)
{
    OrvReader *reader = OrvReaderCreate(-1);
    OrvBitmap *bitmap = nullptr;
    if (OrvReaderOpenStream(reader, stream))
        bitmap = OrvReaderDecodeVideoFrame(reader, 0, 0, 0, 0, 32);
    if (bitmap) {
        OrvStream *file = OrvStreamCreateFromMemory(bitmap, bitmapFileSize(bitmap), 0);
        if (file)
            readBitmapFile(*file, pixels);
        OrvStreamRelease(file);
    }
    OrvReaderFreeFrame(bitmap);
    OrvReaderDestroy(reader);
}

}  // namespace

BackImage::BackImage(ImagePixels pixels)
{
    std::call_once(m_readOnce, [&] { m_pixels = std::move(pixels); });
}

const ImagePixels &BackImage::pixels() const
{
    std::call_once(m_readOnce, [this] {
        if (!readBitmapFile(*m_source.get(), m_pixels)) {
            m_pixels = ImagePixels();
            readPicture(m_source.get(), m_pixels);
        }
        const std::vector<uint32_t> &argb = m_pixels.argb;
        m_pixels.isPlain =
            std::adjacent_find(argb.begin(), argb.end(), std::not_equal_to<>()) == argb.end();
    });
    return m_pixels;
}
