#include "CAsfTagHandler.h"

#include "AsfAttributes.h"

namespace {

using namespace std::string_view_literals;

// GUIDs, as files hold them.
constexpr ByteView kHeaderObject =
    "\x30\x26\xB2\x75\x8E\x66\xCF\x11\xA6\xD9\x00\xAA\x00\x62\xCE\x6C"sv;
constexpr ByteView kFileProperties =
    "\xA1\xDC\xAB\x8C\x47\xA9\xCF\x11\x8E\xE4\x00\xC0\x0C\x20\x53\x65"sv;
constexpr ByteView kContentDescription =
    "\x33\x26\xB2\x75\x8E\x66\xCF\x11\xA6\xD9\x00\xAA\x00\x62\xCE\x6C"sv;
constexpr ByteView kExtendedDescription =
    "\x40\xA4\xD0\xD2\x07\xE3\xD2\x11\x97\xF0\x00\xA0\xC9\x5E\xA8\x50"sv;
constexpr ByteView kHeaderExtension =
    "\xB5\x03\xBF\x5F\x2E\xA9\xCF\x11\x8E\xE3\x00\xC0\x0C\x20\x53\x65"sv;
constexpr ByteView kMetadataLibrary =
    "\x94\x1C\x23\x44\x98\x94\xD1\x49\xA1\x41\x1D\x13\x4E\x45\x70\x54"sv;
constexpr ByteView kReserved1 =
    "\x11\xD2\xD3\xAB\xBA\xA9\xCF\x11\x8E\xE6\x00\xC0\x0C\x20\x53\x65"sv;

constexpr int64_t kGuidSize = 16;
constexpr int64_t kObjectHeaderSize = 24;
constexpr int64_t kHeaderStartSize = 30;
constexpr int64_t kExtensionReservedSize = kGuidSize + 2;
constexpr int64_t kFileSizeAt = 16;  // in the data of the file properties

struct AsfObject
{
    ByteString guid;
    RangeReader data;
};

/// A run of objects, to be walked once.
class AsfObjects
{
public:
    AsfObjects(RangeReader &parent, int64_t size)
        : m_isCut(size > parent.left())
        , m_bytes(parent.takeAtMost(size))
    {
    }

    std::optional<AsfObject> next()
    {
        if (m_bytes.left() == 0)
            return std::nullopt;
        ++m_walked;
        AsfObject object{m_bytes.bytes(kGuidSize),
                         m_bytes.take(m_bytes.littleLength() - kObjectHeaderSize)};
        return m_bytes.isOk() ? std::optional(object) : std::nullopt;
    }

    int64_t walked() const { return m_walked; }

    /// After the walk: the objects have filled the size exactly.
    bool wereIntact() const { return !m_isCut && m_bytes.isAtEnd(); }

private:
    bool m_isCut;
    RangeReader m_bytes;
    int64_t m_walked = 0;
};

struct AsfHeader
{
    int64_t size;
    uint32_t count;  ///< of the objects, as claimed
    ByteString reserved;
    AsfObjects objects;
};

/// What a new header takes over from the old one.
struct KeptObjects
{
    ByteString objects;
    uint32_t count = 0;
    std::optional<size_t> fileSizeAt;  ///< in `objects`
    ByteString extensionReserved;
    ByteString nestedObjects;
    bool hadMetadata = false;
    bool isIntact = true;
};

std::optional<AsfHeader> readHeader(IByteStream &stream)
{
    RangeReader file(stream);
    const bool isAsf = file.bytes(kGuidSize) == kHeaderObject;
    const int64_t size = file.littleLength();
    const uint32_t count = file.little(4);
    const ByteString reserved = file.bytes(2);
    if (!isAsf || !file.isOk() || size < kHeaderStartSize || count == 0)
        return std::nullopt;
    return AsfHeader{size, count, reserved, AsfObjects(file, size - kHeaderStartSize)};
}

ByteString objectBytes(ByteView guid, const ByteString &data)
{
    return ByteString(guid) + littleEndian(kObjectHeaderSize + data.size(), 8) + data;
}

void keepExtension(RangeReader data, KeptObjects &kept)
{
    const ByteString reserved = data.bytes(kExtensionReservedSize);
    if (kept.extensionReserved.empty())
        kept.extensionReserved = reserved;
    AsfObjects nested(data, data.little(4));
    while (std::optional<AsfObject> object = nested.next()) {
        if (object->guid == kMetadataLibrary)
            kept.hadMetadata = true;
        else
            kept.nestedObjects += objectBytes(object->guid, object->data.rest());
        kept.isIntact = kept.isIntact && object->data.isOk();
    }
    kept.isIntact = kept.isIntact && nested.wereIntact() && data.isAtEnd();
}

/// Also the objects that the header does not count: FFmpeg leaves out the one with the chapters.
KeptObjects keepObjects(const AsfHeader &header)
{
    KeptObjects kept;
    AsfObjects objects = header.objects;
    while (std::optional<AsfObject> object = objects.next()) {
        auto &[guid, data] = *object;
        if (guid == kContentDescription || guid == kExtendedDescription) {
            kept.hadMetadata = true;
        } else if (guid == kHeaderExtension) {
            keepExtension(data, kept);
        } else {
            if (guid == kFileProperties && !kept.fileSizeAt && data.left() >= kFileSizeAt + 8)
                kept.fileSizeAt = kept.objects.size() + kObjectHeaderSize + kFileSizeAt;
            kept.objects += objectBytes(guid, data.rest());
            ++kept.count;
            kept.isIntact = kept.isIntact && data.isOk();
        }
    }
    kept.isIntact = kept.isIntact && objects.wereIntact() && objects.walked() >= header.count;
    return kept;
}

ByteString buildHeader(const AsfHeader &old, KeptObjects kept, const AsfTagContents &contents)
{
    const auto add = [&kept](ByteView guid, const ByteString &data) {
        if (!data.empty()) {
            kept.objects += objectBytes(guid, data);
            ++kept.count;
        }
    };
    add(kContentDescription, contents.contentDescription);
    add(kExtendedDescription, contents.extendedDescription);
    ByteString &nested = kept.nestedObjects;
    if (!contents.metadataLibrary.empty())
        nested += objectBytes(kMetadataLibrary, contents.metadataLibrary);
    if (kept.extensionReserved.empty())
        kept.extensionReserved = ByteString(kReserved1) + littleEndian(6, 2);
    if (!nested.empty())
        add(kHeaderExtension, kept.extensionReserved + littleEndian(nested.size(), 4) + nested);

    if (kept.fileSizeAt) {
        const int64_t growth = kHeaderStartSize + sizeOf(kept.objects) - old.size;
        const uint64_t fileSize = fromLittleEndian(kept.objects.substr(*kept.fileSizeAt, 8));
        kept.objects.replace(*kept.fileSizeAt, 8, littleEndian(fileSize + growth, 8));
    }
    return objectBytes(kHeaderObject, littleEndian(kept.count, 4) + old.reserved + kept.objects);
}

}  // namespace

CAsfTagHandler::CAsfTagHandler(IByteStream *stream, int &error)
    : CTagHandler(stream)
{
    error = Reload();
}

bool CAsfTagHandler::readTag(IByteStream &stream, CTagFieldList &fields) const
{
    std::optional<AsfHeader> header = readHeader(stream);
    if (!header)
        return false;
    while (std::optional<AsfObject> object = header->objects.next()) {
        if (header->objects.walked() > header->count)
            break;
        auto &[guid, data] = *object;
        if (guid == kContentDescription) {
            readAsfContentDescription(fields, data);
        } else if (guid == kExtendedDescription) {
            readAsfExtendedDescription(fields, stream, data);
        } else if (guid == kHeaderExtension) {
            data.skip(kExtensionReservedSize);
            AsfObjects nested(data, data.little(4));
            while (const std::optional<AsfObject> inner = nested.next()) {
                if (inner->guid == kMetadataLibrary)
                    readAsfMetadataLibrary(fields, stream, inner->data);
            }
        }
    }
    return true;
}

CTagHandler::Result CAsfTagHandler::writeTag(IByteStream &stream, CTagFieldList &fields) const
{
    const AsfTagContents contents = buildAsfTagContents(fields);
    const std::optional<AsfHeader> old = readHeader(stream);
    if (!old)
        return kFailed;
    KeptObjects kept = keepObjects(*old);
    if (!kept.isIntact)
        return kFailed;
    if (fields.GetCount() == 0 && !kept.hadMetadata)
        return kNothingToWrite;
    return replaceTag(stream, 0, old->size, buildHeader(*old, std::move(kept), contents));
}
