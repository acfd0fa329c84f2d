#include "VorbisComments.h"

#include "Base64.h"
#include "CTagHandler.h"
#include "StreamEditing.h"
#include "TagKey.h"
#include "TagPicture.h"

namespace {

constexpr TagKey kKeys[] = {{"TITLE", kTagTitle},         {"ARTIST", kTagArtist},
                            {"AUTHOR", kTagArtist},       {"PERFORMER", kTagArtist},
                            {"ALBUM", kTagAlbum},         {"GENRE", kTagGenre},
                            {"DATE", kTagYear},           {"YEAR", kTagYear},
                            {"TRACKNUMBER", kTagTrack},   {"COMMENT", kTagComment},
                            {"DESCRIPTION", kTagComment}, {"COPYRIGHT", kTagCopyright},
                            {"LYRICIST", kTagLyrics},     {"METADATA_BLOCK_PICTURE", kTagPicture}};

constexpr int64_t kLongestKey = 32;
constexpr int64_t kLongestKeptVendor = 60;
constexpr int kLengthSize = 4;

ByteString withLength(const ByteString &bytes)
{
    return littleEndian(bytes.size(), kLengthSize) + bytes;
}

void completeVendor(ByteString &block, int source)
{
    if (sizeOf(block) > kLengthSize)
        return;
    if (source == kTagSourceOgg)
        block = withLength("Xiph.Org libVorbis I 20120203 (Omnipresent)");
    else if (source == kTagSourceFlac)
        block = withLength("reference libFLAC 1.2.1 20070917");
    else
        block = withLength("libnone");
}

void readComment(CTagFieldList &fields, RangeReader comment, int source)
{
    const ByteString start = RangeReader(comment).takeAtMost(kLongestKey + 1).rest();
    const ByteString key = start.substr(0, start.find('='));
    const AudioTagFieldId id = fieldIdOf(kKeys, key, KeyCase::Ignored);
    if (id == kTagNoField || !comment.skip(sizeOf(key) + 1) || !isReadableSize(id, comment.left()))
        return;
    const ByteString value = comment.rest();
    if (id != kTagPicture) {
        fields.AddText(source, id, TagTextEncoding::Utf8, value);
        return;
    }
    const auto length = static_cast<int32_t>(value.size());
    ByteString structure = zeroBytes(length);
    structure.resize(std::max(Base64Decode(value.data(), length, structure.data(), length), 0));
    readFlacPicture(fields, RangeReader(structure), source);
}

int readBlock(CTagFieldList *fields, RangeReader block, int source)
{
    block.skip(block.little(kLengthSize));
    uint32_t count = block.little(kLengthSize);
    if (!fields || !block.isOk())
        return -1;
    for (; count > 0 && block.isOk(); --count)
        readComment(*fields, block.take(block.little(kLengthSize)), source);
    return 0;
}

std::optional<ByteString> base64Of(ByteView bytes)
{
    const int64_t capacity = sizeOf(bytes) / 3 * 4 + 8;
    if (capacity > kLargestTransfer)
        return std::nullopt;
    ByteString text = zeroBytes(capacity);
    text.resize(Base64Encode(bytes.data(), static_cast<int32_t>(bytes.size()), text.data(),
                             static_cast<int32_t>(capacity)));
    return text;
}

bool hasOwnBlock(const AudioTagField &field, int source)
{
    return field.id == kTagPicture && source == kTagSourceFlac;
}

/// With its length; empty for a field that makes no comment.
ByteString commentBytes(const AudioTagField &field, int source)
{
    const ByteString key = keyNameOf(kKeys, field.id);
    if (key.empty() || hasOwnBlock(field, source))
        return {};
    const auto value = field.id == kTagPicture ? base64Of(flacPictureBytes(bytesOf(field)))
                                               : ConvertText(textOf(field), TagTextEncoding::Utf8);
    return value ? withLength(key + '=' + *value) : ByteString();
}

/// A block that grows by one comment after the other.
class CommentBlock
{
public:
    /// `vendor` is completed; the count follows it.
    CommentBlock(ByteString vendor, int source, int64_t capacity)
        : m_bytes(std::move(vendor))
        , m_source(source)
        , m_capacity(capacity)
    {
        completeVendor(m_bytes, source);
        m_countAt = m_bytes.size();
        m_bytes += zeroBytes(kLengthSize);
    }

    bool fits() const { return sizeOf(m_bytes) <= m_capacity; }

    /// False when there is no room left. A field that makes no comment is passed over.
    bool add(const AudioTagField &field)
    {
        const ByteString comment = commentBytes(field, m_source);
        if (sizeOf(m_bytes) + sizeOf(comment) > m_capacity)
            return false;
        m_bytes += comment;
        m_count += comment.empty() ? 0 : 1;
        return true;
    }

    ByteString bytes()
    {
        m_bytes.replace(m_countAt, kLengthSize, littleEndian(m_count, kLengthSize));
        return std::move(m_bytes);
    }

private:
    ByteString m_bytes;
    const int m_source;
    const int64_t m_capacity;
    size_t m_countAt = 0;
    uint32_t m_count = 0;
};

}  // namespace

int ReadVorbisComments(CTagFieldList *fields, IByteStream *stream, int source, int64_t length)
{
    if (!stream)
        return -1;
    return readBlock(fields, RangeReader(*stream, stream->Tell()).takeAtMost(length), source);
}

int ParseVorbisComments(CTagFieldList *fields, const void *memory, int source, int64_t length)
{
    if (!memory || length < 0)
        return -1;
    const ByteView block(static_cast<const char *>(memory), length);
    return readBlock(fields, RangeReader(block), source);
}

int64_t WriteVorbisComments(const CTagFieldList *fields, ByteString &block, int source,
                            int64_t capacity)
{
    CommentBlock comments(std::move(block), source, capacity);
    const bool canWrite = fields && comments.fits();
    for (int i = 0; canWrite && i < fields->GetCount(); ++i)
        comments.add(fields->GetField(i));
    block = comments.bytes();
    return canWrite ? sizeOf(block) : -1;
}

ByteString keptVorbisVendor(RangeReader oldBlock)
{
    const int64_t length = oldBlock.little(kLengthSize);
    return withLength(oldBlock.takeAtMost(std::min(length, kLongestKeptVendor)).rest());
}

ByteString buildVorbisComments(CTagFieldList &fields, ByteString vendor, int source,
                               int64_t capacity)
{
    CommentBlock comments(std::move(vendor), source, capacity);
    fields.keepWritten([&](const AudioTagField &field) {
        if (hasOwnBlock(field, source))
            return sizeOf(flacPictureBytes(bytesOf(field))) <= capacity;
        return !keyNameOf(kKeys, field.id).empty() && comments.add(field);
    });
    return comments.bytes();
}

void readFlacPicture(CTagFieldList &fields, RangeReader structure, int source)
{
    structure.skip(4);                 // picture type
    structure.skip(structure.big(4));  // MIME type
    structure.skip(structure.big(4));  // description
    structure.skip(16);                // width, height, depth and count of colours
    fields.AddBinary(source, kTagPicture, structure.takeAtMost(structure.big(4)).rest());
}

ByteString flacPictureBytes(ByteView picture)
{
    const TagPictureFormat *format = pictureFormatOf(picture);
    const ByteString mimeType = format ? format->mimeType : "image/jpeg";
    const TagPictureSize size = format ? format->measure(picture) : TagPictureSize();
    ByteString structure = bigEndian(kFrontCover, 4) + bigEndian(mimeType.size(), 4) + mimeType +
                           zeroBytes(4) + bigEndian(size.width, 4) + bigEndian(size.height, 4) +
                           bigEndian(size.bitsPerPixel, 4) + zeroBytes(4) +
                           bigEndian(picture.size(), 4);
    return structure.append(picture);
}
