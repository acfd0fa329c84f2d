#include "QVXMediaInterface.h"

#include "MediaHandles.h"

#include <QRandomGenerator>
#include <QtEndian>

#include <array>

namespace {

using Mark = std::array<char, 8>;

constexpr Mark kSignature = {'E', 'N', 'C', 'P', 'F', 'I', 'L', 'E'};
/// Tells our files from others that begin alike. It is no secret.
constexpr Mark kCheck = {'Q', 'V', 'X', 'M', 'E', 'D', 'I', 'A'};
constexpr quint8 kVersion = 1;

/// As it lies in the file.
struct Header
{
    Mark signature;
    quint8 version;
    quint8 unused[3];
    Mark check;
    quint32_le key;
};
constexpr qint64 kHeaderSize = 24;
static_assert(sizeof(Header) == kHeaderSize);

/// No byte of it is below 10.
uint newKey()
{
    QRandomGenerator *const random = QRandomGenerator::global();
    uint key = 0;
    for (int i = 0; i < 4; ++i) {
        uint byte = random->bounded(256u);
        if (byte < 10)
            byte += 10 + 10 * random->bounded(24u);
        key = key << 8 | byte;
    }
    return key;
}

OrvStream *contentOf(const StreamHandle &file, const Header &header)
{
    OrvStream *const content = OrvStreamCreateSubStream(file.get(), kHeaderSize, 0);
    OrvStreamSetKey(content, header.key);
    return content;
}

}  // namespace

OrvStream *QVXMediaInterface::createCryptStream(QString path, uint key, bool header)
{
    auto file = StreamHandle::adopt(OrvStreamOpenFile(path.toUtf8().constData(), 1));
    if (!header) {
        OrvStreamSetKey(file.get(), key);
        return file.take();
    }
    const Header head = {kSignature, kVersion, {}, kCheck, quint32_le(key != 0 ? key : newKey())};
    if (!OrvStreamSeek(file.get(), 0) ||
        OrvStreamWrite(file.get(), &head, kHeaderSize) != kHeaderSize)
        return nullptr;
    return contentOf(file, head);
}

OrvStream *QVXMediaInterface::createDecryptStream(QString path, uint key)
{
    StreamHandle file = streamOfFile(path);
    Header head = {};
    if (OrvStreamRead(file.get(), &head, kHeaderSize) == kHeaderSize &&
        head.signature == kSignature && head.check == kCheck)
        return head.version == kVersion ? contentOf(file, head) : nullptr;
    OrvStreamSetKey(file.get(), key);
    return file.take();
}
