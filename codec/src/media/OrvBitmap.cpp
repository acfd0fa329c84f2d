#include "OrvBitmap.h"

#include <cstddef>
#include <new>

namespace {

constexpr uint32_t kHeaderSize = 122;

uint8_t *bytesOf(OrvBitmap *bitmap)
{
    return reinterpret_cast<uint8_t *>(bitmap);
}

const uint8_t *bytesOf(const OrvBitmap *bitmap)
{
    return reinterpret_cast<const uint8_t *>(bitmap);
}

void put(uint8_t *place, uint32_t value, int size = 4)
{
    for (int i = 0; i < size; ++i)
        place[i] = uint8_t(value >> 8 * i);
}

uint32_t get(const uint8_t *place)
{
    return place[0] | place[1] << 8 | place[2] << 16 | uint32_t(place[3]) << 24;
}

}  // namespace

OrvBitmap *newBitmap(const AVFrame *picture)
{
    if (!picture || picture->width < 1 || picture->height < 1)
        return nullptr;
    const int width = picture->width;
    const int height = picture->height;
    const uint64_t size = kHeaderSize + uint64_t(width) * uint64_t(height) * 4;
    if (size > INT32_MAX)
        return nullptr;
    const auto file = new (std::nothrow) uint8_t[size]();
    if (!file)
        return nullptr;

    file[0] = 'B';
    file[1] = 'M';
    put(file + 2, uint32_t(size));
    put(file + 10, kHeaderSize);
    put(file + 14, 108);  // length of the information that follows
    put(file + 18, uint32_t(width));
    put(file + 22, uint32_t(height));  // positive: the bottom line comes first
    put(file + 26, 1, 2);              // planes
    put(file + 28, 32, 2);             // bits per pixel
    put(file + 30, 3);                 // colours by the masks below
    put(file + 34, uint32_t(size) - kHeaderSize);
    put(file + 54, 0x00FF0000);
    put(file + 58, 0x0000FF00);
    put(file + 62, 0x000000FF);
    put(file + 66, 0xFF000000);
    put(file + 70, 0x206E6957);  // "Win ": the system's colour space
    const int lineSize = width * 4;
    av_image_copy_plane(file + size - lineSize, -lineSize, picture->data[0], picture->linesize[0],
                        lineSize, height);
    return reinterpret_cast<OrvBitmap *>(file);
}

void freeBitmap(OrvBitmap *bitmap)
{
    delete[] bytesOf(bitmap);
}

uint32_t bitmapFileSize(const OrvBitmap *bitmap)
{
    return bitmap ? get(bytesOf(bitmap) + 2) : 0;
}

int OrvBitmapGetWidth(const OrvBitmap *bitmap)
{
    return bitmap ? int(get(bytesOf(bitmap) + 18)) : 0;
}

int OrvBitmapGetHeight(const OrvBitmap *bitmap)
{
    return bitmap ? int(get(bytesOf(bitmap) + 22)) : 0;
}

const uint8_t *OrvBlobGetData(const OrvBlob *blob)
{
    return blob ? blob->bytes.data() : nullptr;
}

int64_t OrvBlobGetSize(const OrvBlob *blob)
{
    return blob ? int64_t(blob->bytes.size()) : 0;
}
