#include "CApeTagHandler.h"

#include "CId3v1TagHandler.h"
#include "TagKey.h"
#include "TagPicture.h"

namespace {

constexpr TagKey kKeys[] = {{"Title", kTagTitle},     {"Artist", kTagArtist},
                            {"Album", kTagAlbum},     {"Genre", kTagGenre},
                            {"Year", kTagYear},       {"Track", kTagTrack},
                            {"Comment", kTagComment}, {"Copyright", kTagCopyright},
                            {"Lyrics", kTagLyrics},   {"Cover Art (front)", kTagPicture}};

constexpr int64_t kFrameSize = 32;
constexpr int64_t kLargestItems = 0x1000000;
constexpr uint32_t kMostItems = 65536;
constexpr uint32_t kVersion2 = 2000;
constexpr uint32_t kHasHeader = 1u << 31;
constexpr uint32_t kIsHeader = 1u << 29;
constexpr uint32_t kBinaryItem = 2;

/// What header and footer both say.
struct ApeFrame
{
    uint32_t version = 0;
    int64_t itemsSize = 0;
    uint32_t itemCount = 0;
    uint32_t flags = 0;

    ByteString toBytes() const
    {
        return "APETAGEX" + littleEndian(version, 4) + littleEndian(itemsSize + kFrameSize, 4) +
               littleEndian(itemCount, 4) + littleEndian(flags, 4) + zeroBytes(8);
    }
};

struct ApeTag
{
    int64_t offset;
    ApeFrame footer;
    RangeReader items;
};

struct ApeItem
{
    ByteString key;
    RangeReader value;
};

std::optional<ApeFrame> frameAt(IByteStream &stream, int64_t offset, bool isHeader)
{
    RangeReader bytes = RangeReader(stream, offset).take(kFrameSize);
    if (bytes.bytes(8) != "APETAGEX")
        return std::nullopt;
    const ApeFrame frame{bytes.little(4), bytes.little(4) - kFrameSize, bytes.little(4),
                         bytes.little(4)};
    const bool isValid = bytes.isOk() && frame.version <= kVersion2 && frame.itemsSize >= 0 &&
                         frame.itemsSize <= kLargestItems && frame.itemCount <= kMostItems &&
                         ((frame.flags & kIsHeader) != 0) == isHeader;
    return isValid ? std::optional(frame) : std::nullopt;
}

std::optional<ApeTag> findTag(IByteStream &stream, int64_t end)
{
    const std::optional<ApeFrame> footer = frameAt(stream, end - kFrameSize, false);
    if (!footer)
        return std::nullopt;
    const int64_t itemsOffset = end - kFrameSize - footer->itemsSize;
    const bool hasHeader = footer->flags & kHasHeader;
    const int64_t offset = itemsOffset - (hasHeader ? kFrameSize : 0);
    if (offset < 0 || (hasHeader && !frameAt(stream, offset, true)))
        return std::nullopt;
    return ApeTag{offset, *footer, RangeReader(stream, itemsOffset).take(footer->itemsSize)};
}

/// Leaves `items` failed when the item does not fit.
ApeItem takeItem(RangeReader &items)
{
    const uint32_t size = items.little(4);
    items.skip(4);  // flags
    return {items.untilZero(), items.take(size)};
}

/// Without a header only the items can confirm the footer's size. If that is wrong, what would be
/// replaced begins in the sound.
bool hasCertainStart(ApeTag tag)
{
    if (tag.footer.flags & kHasHeader)
        return true;
    for (uint32_t i = 0; i < tag.footer.itemCount; ++i) {
        if (takeItem(tag.items).key.empty())
            return false;
    }
    return tag.items.isAtEnd();
}

AudioTagFieldId idOfKey(ByteView key)
{
    constexpr ByteView kCover = "Cover Art";
    const bool isCover =
        equalsIgnoringCase(key.substr(0, kCover.size()), kCover) &&
        (key.size() == kCover.size() || key[kCover.size()] == ' ' || key[kCover.size()] == '(');
    return isCover ? kTagPicture : fieldIdOf(kKeys, key, KeyCase::Ignored);
}

/// Empty for a text that does not convert.
ByteString itemBytes(const ByteString &key, const AudioTagField &field)
{
    const bool isPicture = field.id == kTagPicture;
    std::optional<ByteString> value;
    if (isPicture) {
        value = ByteString("conver.") + pictureFormatOf(bytesOf(field))->extension + '\0';
        value->append(bytesOf(field));
    } else {
        value = ConvertText(textOf(field), TagTextEncoding::Utf8);
    }
    if (!value)
        return {};
    return littleEndian(value->size(), 4) + littleEndian(isPicture ? kBinaryItem : 0, 4) + key +
           '\0' + *value;
}

ByteString buildTag(CTagFieldList &fields)
{
    ByteString items;
    uint32_t count = 0;
    fields.keepWritten([&](const AudioTagField &field) {
        const ByteString key = keyNameOf(kKeys, field.id);
        if (key.empty())
            return false;
        const ByteString item = itemBytes(key, field);
        if (sizeOf(items) + sizeOf(item) > kLargestItems)
            return false;
        items += item;
        count += item.empty() ? 0 : 1;
        return true;
    });
    if (fields.GetCount() == 0)
        return {};
    return ApeFrame{kVersion2, sizeOf(items), count, kHasHeader | kIsHeader}.toBytes() + items +
           ApeFrame{kVersion2, sizeOf(items), count, kHasHeader}.toBytes();
}

}  // namespace

CApeTagHandler::CApeTagHandler(IByteStream *stream, int &error)
    : CTagHandler(stream)
{
    error = Reload();
}

bool CApeTagHandler::readTag(IByteStream &stream, CTagFieldList &fields) const
{
    std::optional<ApeTag> tag = findTag(stream, CId3v1TagHandler::tagOffset(stream));
    if (!tag)
        return true;
    const auto encoding =
        tag->footer.version < kVersion2 ? TagTextEncoding::Auto : TagTextEncoding::Utf8;
    for (uint32_t i = 0; i < tag->footer.itemCount && tag->items.isOk(); ++i) {
        auto [key, value] = takeItem(tag->items);
        const AudioTagFieldId id = idOfKey(key);
        if (id == kTagNoField || !isReadableSize(id, value.left()))
            continue;
        if (id == kTagPicture) {
            value.untilZero();  // description
            fields.AddBinary(kTagSourceApe, id, value.rest());
        } else {
            fields.AddText(kTagSourceApe, id, encoding, value.rest());
        }
    }
    return true;
}

CTagHandler::Result CApeTagHandler::writeTag(IByteStream &stream, CTagFieldList &fields) const
{
    const int64_t end = CId3v1TagHandler::tagOffset(stream);
    const std::optional<ApeTag> old = findTag(stream, end);
    if (end < 0 || (old && !hasCertainStart(*old)))
        return kFailed;
    const ByteString tag = buildTag(fields);
    int64_t offset = old ? old->offset : end;
    // An ID3v1 tag that the old one has hidden would come to light at the end of the file.
    const int64_t hiddenOffset = offset - CId3v1TagHandler::kSize;
    if (old && tag.empty() && RangeReader(stream, hiddenOffset).startsWith("TAG"))
        offset = hiddenOffset;
    return replaceTag(stream, offset, end - offset, tag);
}
