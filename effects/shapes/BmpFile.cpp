#include "BmpFile.h"

#include <QImage>
#include <QtEndian>

#include <cstring>

namespace {

constexpr std::size_t kHeaderSize = 122;

enum Offset {
    FileSize = 2,
    PixelOffset = 10,
    InfoSize = 14,
    Width = 18,
    Height = 22,
    Planes = 26,
    BitsPerPixel = 28,
    Compression = 30,
    PixelBytes = 34,
    RedMask = 54,
    GreenMask = 58,
    BlueMask = 62,
    AlphaMask = 66,
    ColorSpace = 70,
};

constexpr quint32 kInfoSize = 108;  // a header of version 4, the first with alpha
constexpr quint32 kBitFields = 3;   // the masks say where the channels lie

}  // namespace

std::vector<unsigned char> bmpFile(const QImage &image)
{
    const std::size_t lineBytes = std::size_t(image.width()) * 4;
    std::vector<unsigned char> file(kHeaderSize + lineBytes * image.height());

    const auto put = [&file](Offset offset, auto value) {
        qToLittleEndian(value, file.data() + offset);
    };
    file[0] = 'B';
    file[1] = 'M';
    put(FileSize, quint32(file.size()));
    put(PixelOffset, quint32(kHeaderSize));
    put(InfoSize, kInfoSize);
    put(Width, qint32(image.width()));
    put(Height, qint32(image.height()));
    put(Planes, quint16(1));
    put(BitsPerPixel, quint16(32));
    put(Compression, kBitFields);
    put(PixelBytes, quint32(file.size() - kHeaderSize));
    put(RedMask, quint32(0x00FF0000));
    put(GreenMask, quint32(0x0000FF00));
    put(BlueMask, quint32(0x000000FF));
    put(AlphaMask, quint32(0xFF000000));
    std::memcpy(file.data() + ColorSpace, "Win ", 4);

    unsigned char *line = file.data() + kHeaderSize;
    for (int y = image.height() - 1; y >= 0; --y, line += lineBytes)
        std::memcpy(line, image.constScanLine(y), lineBytes);
    return file;
}
