#include "CId3v1TagHandler.h"

#include "TagGenres.h"

namespace {

constexpr size_t kApeFooterSize = 32;
constexpr size_t kTrackMarkAt = 125;  // zero where a track number follows
constexpr size_t kTrackAt = 126;
constexpr size_t kGenreAt = 127;
constexpr int kOtherGenre = 12;

struct TextPlace
{
    AudioTagFieldId id;
    size_t offset;
    size_t size;
};

constexpr TextPlace kTexts[] = {
    {kTagTitle, 3, 30}, {kTagArtist, 33, 30}, {kTagAlbum, 63, 30}, {kTagYear, 93, 4}};

TextPlace commentPlace(ByteView tag)
{
    return {kTagComment, 97, tag[kTrackMarkAt] == 0 ? size_t{28} : size_t{30}};
}

void putText(ByteString &tag, const TextPlace &place, ByteView gbk, char filler)
{
    size_t length = 0;
    while (length < gbk.size()) {
        // 0x80 stands alone, for the euro sign.
        const size_t next = length + (static_cast<unsigned char>(gbk[length]) > 0x80 ? 2 : 1);
        if (next > place.size)
            break;
        length = next;
    }
    ByteString text(gbk.substr(0, length));
    text.resize(place.size, filler);
    tag.replace(place.offset, place.size, text);
}

void putField(ByteString &tag, const AudioTagField &field, ByteView gbk)
{
    if (field.id == kTagGenre) {
        const int genre = GenreIndexFromName(textOf(field));
        tag[kGenreAt] = static_cast<char>(genre < 0 ? kOtherGenre : genre);
    } else if (field.id == kTagTrack) {
        if (const int track = TextToInt(textOf(field)); track >= 0 && track <= 255)
            tag.replace(kTrackMarkAt, 2, bigEndian(track, 2));
    }
    for (const TextPlace &place : kTexts) {
        if (place.id == field.id)
            putText(tag, place, gbk, '\0');
    }
}

/// Empty when no field can be written.
ByteString buildTag(CTagFieldList &fields)
{
    ByteString tag = "TAG" + zeroBytes(CId3v1TagHandler::kSize - 3);
    tag[kTrackMarkAt] = ' ';
    tag[kGenreAt] = '\xFF';
    bool hasField = false;
    std::optional<ByteString> comment;
    fields.keepWritten([&](const AudioTagField &field) {
        if (field.id < kTagTitle || field.id > kTagComment)
            return false;
        if (const auto gbk = ConvertText(textOf(field), TagTextEncoding::Ansi)) {
            hasField = true;
            if (field.id == kTagComment)
                comment = gbk;
            else
                putField(tag, field, *gbk);
        }
        return true;
    });
    // Last, because a track number shortens its place.
    if (comment)
        putText(tag, commentPlace(tag), *comment, ' ');
    else
        tag[kTrackMarkAt] = '\0';
    return hasField ? tag : ByteString();
}

}  // namespace

CId3v1TagHandler::CId3v1TagHandler(IByteStream *stream, int &error)
    : CTagHandler(stream)
{
    error = Reload();
}

int64_t CId3v1TagHandler::tagOffset(IByteStream &stream)
{
    const int64_t size = stream.GetSize();
    if (size < kSize)
        return size;
    const ByteString tail = RangeReader(stream, size - kSize).rest();
    if (sizeOf(tail) != kSize)
        return -1;
    // An APE tag may have "TAG" at that place, in its own header or in a value.
    const bool endsWithApe = hasPrefix(tail.substr(kSize - kApeFooterSize), "APETAGEX");
    return hasPrefix(tail, "TAG") && !endsWithApe ? size - kSize : size;
}

bool CId3v1TagHandler::readTag(IByteStream &stream, CTagFieldList &fields) const
{
    const ByteString tag = RangeReader(stream, tagOffset(stream)).rest();
    if (sizeOf(tag) != kSize)
        return true;
    for (const TextPlace &place : kTexts) {
        fields.AddText(kTagSourceId3v1, place.id, TagTextEncoding::Ansi,
                       tag.substr(place.offset, place.size));
    }
    if (tag[kTrackMarkAt] == 0 && tag[kTrackAt] != 0)
        fields.AddTrackNumber(kTagSourceId3v1, static_cast<unsigned char>(tag[kTrackAt]));
    const TextPlace place = commentPlace(tag);
    ByteString comment = tag.substr(place.offset, place.size);
    comment.erase(comment.find_last_not_of(ByteView(" \0", 2)) + 1);
    fields.AddText(kTagSourceId3v1, kTagComment, TagTextEncoding::Ansi, comment);
    fields.AddGenreIndex(kTagSourceId3v1, static_cast<unsigned char>(tag[kGenreAt]));
    return true;
}

CTagHandler::Result CId3v1TagHandler::writeTag(IByteStream &stream, CTagFieldList &fields) const
{
    const RangeReader old(stream, tagOffset(stream));
    return old.isOk() ? replaceTag(stream, old.position(), old.left(), buildTag(fields)) : kFailed;
}
