#include "QVXMediaInterface.h"

#include "MediaHandles.h"
#include "Truncated.h"

#include <QImage>
#include <QtEndian>

#include <cstring>

namespace {

constexpr int kRowsOffsetAt = 10;  // in a BMP file
constexpr uint32_t kWithoutOverlays = 288;
constexpr int kExact = 1;
constexpr int kDepth = 32;

QImage *handedOut(QImage image)
{
    return image.isNull() ? nullptr : new QImage(std::move(image));
}

/// Null for null.
QImage imageOf(const OrvBitmap *bitmap)
{
    QImage image(OrvBitmapGetWidth(bitmap), OrvBitmapGetHeight(bitmap), QImage::Format_ARGB32);
    if (image.isNull())
        return image;
    const auto *const file = reinterpret_cast<const uchar *>(bitmap);
    const uchar *row = file + qFromLittleEndian<quint32>(file + kRowsOffsetAt);
    const size_t rowSize = size_t(image.width()) * 4;
    for (int y = image.height() - 1; y >= 0; --y, row += rowSize)
        std::memcpy(image.scanLine(y), row, rowSize);
    return image;
}

/// A HEIF file may hold a small copy of its picture as a program of its own.
void selectThumbnail(OrvReader *reader)
{
    if (qstrcmp(OrvReaderGetFormatName(reader), "HEIC") != 0)
        return;
    const int number =
        QByteArray(static_cast<const char *>(OrvReaderGetMetadata(reader, "thumbnail_index")))
            .toInt();
    if (number > 0)
        OrvReaderSelectProgram(reader, number - 1);
}

bool isUpright(OrvReader *reader)
{
    return OrvReaderGetTransformA(reader) == 0 && OrvReaderGetTransformB(reader) == 0;
}

/// Reads the cover of a medium, turned like its video unless it says otherwise; null when it
/// cannot.
ReaderHandle readerOfCover(OrvReader *medium, const OrvBlob *cover)
{
    const auto bytes = StreamHandle::adopt(
        OrvStreamCreateFromMemory(OrvBlobGetData(cover), OrvBlobGetSize(cover), 1));
    ReaderHandle reader = readerOfStream(bytes.get());
    if (reader && isUpright(reader.get())) {
        OrvReaderSetTransformA(reader.get(), OrvReaderGetTransformA(medium));
        OrvReaderSetTransformB(reader.get(), OrvReaderGetTransformB(medium));
    }
    return reader;
}

/// 0 x 0, which asks the library for the picture's own size, only when there is no room at all.
QSize fitted(QSize shape, QSize room)
{
    if (room.isEmpty())
        return {0, 0};
    // Not QSize::scaled, which rounds before it decides which side binds.
    const qint64 byHeight = qint64(room.height()) * shape.width();
    const qint64 byWidth = qint64(room.width()) * shape.height();
    const QSize size = byHeight <= byWidth ? QSize(int(byHeight / shape.height()), room.height())
                                           : QSize(room.width(), int(byWidth / shape.width()));
    return size.expandedTo({1, 1});
}

QImage pictureAt(OrvReader *reader, double position, QSize size)
{
    const qint64 time = OrvReaderIsSeekable(reader)
                            ? truncated<qint64>(double(OrvReaderGetDuration(reader)) * position)
                            : 0;
    const std::unique_ptr<OrvBitmap, FreedBy<OrvReaderFreeFrame>> bitmap(OrvReaderDecodeVideoFrame(
        reader, std::max<qint64>(time, 0), kExact, size.width(), size.height(), kDepth));
    return imageOf(bitmap.get());
}

}  // namespace

QImage *QVXMediaInterface::getMediaImage(const char *path, bool fullSize, int width, int height,
                                         double position, uint key)
{
    if (!path)
        return nullptr;
    const auto stream = StreamHandle::adopt(createDecryptStream(QString::fromUtf8(path), key));
    return getStreamImage(stream.get(), fullSize, width, height, position);
}

QImage *QVXMediaInterface::getStreamImage(void *stream, bool fullSize, int width, int height,
                                          double position)
{
    ReaderHandle reader = readerOfStream(static_cast<OrvStream *>(stream));
    if (!reader)
        return nullptr;
    const QSize shape(OrvReaderGetWidth(reader.get()), OrvReaderGetHeight(reader.get()));
    if (!fullSize) {
        selectThumbnail(reader.get());
        const auto *const cover =
            static_cast<const OrvBlob *>(OrvReaderGetMetadata(reader.get(), "cover_image"));
        if (cover && isUpright(reader.get())) {
            if (QImage *const image =
                    handedOut(QImage::fromData(OrvBlobGetData(cover), int(OrvBlobGetSize(cover)))))
                return image;
        } else if (cover) {
            if (ReaderHandle coverReader = readerOfCover(reader.get(), cover))
                reader = std::move(coverReader);
        }
    }
    if (!OrvReaderHasVideo(reader.get()) || shape.isEmpty())
        return nullptr;
    const QSize size = fullSize ? QSize(0, 0) : fitted(shape, {width, height});
    return handedOut(pictureAt(reader.get(), position, size));
}

QImage *QVXMediaInterface::getVideoImage(void *player, int width, int height)
{
    const std::unique_ptr<OrvBitmap, FreedBy<OrvPlayerFreeSnapshot>> bitmap(OrvPlayerTakeSnapshot(
        static_cast<OrvPlayer *>(player), uint32_t(width), uint32_t(height), kWithoutOverlays));
    return handedOut(imageOf(bitmap.get()));
}
