#include "CId3v2TagHandler.h"

#include "Id3v2Header.h"
#include "TagKey.h"
#include "TagLanguage.h"
#include "TagPicture.h"

namespace {

using namespace std::string_literals;

constexpr TagKey kFrames[] = {
    {"TIT2", kTagTitle},       {"TPE1", kTagArtist},   {"TALB", kTagAlbum},   {"TCON", kTagGenre},
    {"TYER", kTagYear},        {"TDRC", kTagYear},     {"TRCK", kTagTrack},   {"COMM", kTagComment},
    {"TCOP", kTagCopyright},   {"USLT", kTagLyrics},   {"APIC", kTagPicture}, {"GEOB", kTagPicture},
    {"TPE2", kTagAlbumArtist}, {"TCOM", kTagComposer}, {"TPOS", kTagDisc}};

constexpr TagKey kVersion2Frames[] = {
    {"TT2", kTagTitle},    {"TP1", kTagArtist},  {"TAL", kTagAlbum},   {"TCO", kTagGenre},
    {"TYE", kTagYear},     {"TRK", kTagTrack},   {"COM", kTagComment}, {"TCR", kTagCopyright},
    {"ULT", kTagLyrics},   {"PIC", kTagPicture}, {"GEO", kTagPicture}, {"TP2", kTagAlbumArtist},
    {"TCM", kTagComposer}, {"TPA", kTagDisc}};

enum FrameEncoding : uint32_t { kEightBit = 0, kMarkedUtf16 = 1, kUtf16BE = 2, kUtf8 = 3 };

/// What each version of the format means by the flags of a frame.
struct FrameFlags
{
    uint32_t compressedOrEncrypted;
    uint32_t hasGroup;
    uint32_t unsynchronised;
    uint32_t hasDataLength;
};

constexpr FrameFlags kVersion3Flags = {0xC0, 0x20, 0, 0};
constexpr FrameFlags kVersion4Flags = {0x0C, 0x40, 0x02, 0x01};

std::optional<Id3v2Header> readHeader(RangeReader &file)
{
    std::optional<Id3v2Header> header = Id3v2Header::read(file);
    if (!header || header->version > 4)
        return std::nullopt;
    if (header->version < 3)
        header->flags &= ~Id3v2Header::kFooter;
    return header;
}

/// Takes out the zeros that unsynchronisation puts behind FF, so that nothing looks like sound.
/// Where something does, the writer has only claimed to do so, and the bytes are as they should be.
ByteString resynchronised(ByteString bytes)
{
    ByteString plain;
    for (size_t i = 0; i < bytes.size(); ++i) {
        const bool isBehindFF = i > 0 && bytes[i - 1] == '\xFF';
        if (isBehindFF && static_cast<unsigned char>(bytes[i]) >= 0xE0)
            return bytes;
        if (!isBehindFF || bytes[i] != 0)
            plain += bytes[i];
    }
    return plain;
}

bool hasLanguage(int id)
{
    return id == kTagComment || id == kTagLyrics;
}

/// Cuts a byte-order mark off the text: it holds over what the frame says.
TagTextEncoding takeEncoding(ByteView &text, uint32_t frameEncoding)
{
    if (const auto marked = takeUtf16Mark(text))
        return *marked;
    if (hasPrefix(text, "\xEF\xBB\xBF")) {
        text.remove_prefix(3);
        return TagTextEncoding::Utf8;
    }
    switch (frameEncoding) {
    case kEightBit:
        return TagTextEncoding::Ansi;
    case kMarkedUtf16:
        // The mark is missing. Most texts begin with a letter whose other byte is zero.
        if (text.size() >= 2 && text[1] == 0)
            return TagTextEncoding::Utf16LE;
        if (text.size() >= 2 && text[0] == 0)
            return TagTextEncoding::Utf16BE;
        return TagTextEncoding::Auto;
    case kUtf16BE:
        return TagTextEncoding::Utf16BE;
    case kUtf8:
        return TagTextEncoding::Utf8;
    default:
        return TagTextEncoding::Auto;
    }
}

/// Passes over what stands before the image. False for an object that is no picture.
bool skipPictureHeader(RangeReader &frame, ByteView name, int unitSize)
{
    if (hasPrefix(name, "GEO")) {
        if (!equalsIgnoringCase<char>(frame.untilZero().substr(0, 6), "image/"))
            return false;
        frame.untilZero(unitSize);  // file name
    } else if (name == "PIC") {
        frame.skip(3 + 1);  // format, picture type
    } else {
        frame.untilZero();  // MIME type
        frame.skip(1);      // picture type
    }
    frame.untilZero(unitSize);  // description
    return true;
}

void readValue(RangeReader frame, ByteView name, AudioTagFieldId id, CTagFieldList &fields)
{
    const uint32_t frameEncoding = frame.big(1);
    const int unitSize = frameEncoding == kMarkedUtf16 || frameEncoding == kUtf16BE ? 2 : 1;
    if (id == kTagPicture && !skipPictureHeader(frame, name, unitSize))
        return;
    if (hasLanguage(id)) {
        frame.skip(3);
        frame.untilZero(unitSize);  // content descriptor
    }
    if (!isReadableSize(id, frame.left()))
        return;
    const ByteString value = frame.rest();
    if (id == kTagPicture) {
        fields.AddBinary(kTagSourceId3v2, id, value);
    } else {
        ByteView text = value;
        const TagTextEncoding encoding = takeEncoding(text, frameEncoding);
        fields.AddText(kTagSourceId3v2, id, encoding, text);
    }
}

/// False at the padding, and for a frame that does not fit.
bool readFrame(RangeReader &body, const Id3v2Header &header, CTagFieldList &fields)
{
    const bool isOld = header.version < 3;
    const ByteString name = body.bytes(isOld ? 3 : 4);
    const uint32_t size =
        header.version == 4 ? Id3v2Header::readSyncsafe(body) : body.big(isOld ? 3 : 4);
    uint32_t flags = isOld ? 0 : body.big(2);
    RangeReader frame = body.take(size);
    if (!frame.isOk() || (fromBigEndian(name) == 0 && size == 0 && flags == 0))
        return false;

    const FrameFlags &meaning = header.version == 4 ? kVersion4Flags : kVersion3Flags;
    const AudioTagFieldId id = isOld ? fieldIdOf(kVersion2Frames, name, KeyCase::Exact)
                                     : fieldIdOf(kFrames, name, KeyCase::Exact);
    if (id == kTagNoField || flags & meaning.compressedOrEncrypted)
        return true;
    if (header.flags & Id3v2Header::kUnsynchronised)
        flags |= meaning.unsynchronised;
    ByteString plain;
    if (flags & meaning.unsynchronised) {
        plain = resynchronised(frame.rest());
        frame = RangeReader(plain);
    }
    frame.skip((flags & meaning.hasGroup ? 1 : 0) + (flags & meaning.hasDataLength ? 4 : 0));
    readValue(frame, name, id, fields);
    return true;
}

void readFrames(RangeReader body, const Id3v2Header &header, CTagFieldList &fields)
{
    if (header.flags & Id3v2Header::kExtended) {
        if (header.version < 3)
            return;  // there the flag says that all is compressed
        body.skip(header.version == 3 ? body.big(4) : Id3v2Header::readSyncsafe(body) - int64_t{4});
    }
    while (readFrame(body, header, fields)) {
    }
}

/// Empty for a text that does not convert.
ByteString frameContent(const AudioTagField &field)
{
    const ByteString mark = "\xFF\xFE";
    ByteString content = bigEndian(kMarkedUtf16, 1);
    if (field.id == kTagPicture) {
        content += pictureFormatOf(bytesOf(field))->mimeType + zeroBytes(1);
        content += bigEndian(kFrontCover, 1) + mark + "e\0\0\0"s;  // with its description
        return content.append(bytesOf(field));
    }
    if (hasLanguage(field.id)) {
        const char *language = LocaleLanguageCode();
        content += (language ? language : "eng") + mark + zeroBytes(2);
    }
    const auto text = ConvertText(textOf(field), TagTextEncoding::Utf16LE);
    return text ? content + mark + *text : ByteString();
}

ByteString buildTag(CTagFieldList &fields)
{
    ByteString body;
    fields.keepWritten([&body](const AudioTagField &field) {
        const ByteString name = keyNameOf(kFrames, field.id);
        if (name.empty())
            return false;
        const ByteString content = frameContent(field);
        const ByteString header = name + bigEndian(content.size(), 4) + zeroBytes(2);
        if (sizeOf(body) + sizeOf(header) + sizeOf(content) > Id3v2Header::kLargestBody)
            return false;
        if (!content.empty())
            body.append(header).append(content);
        return true;
    });
    return body.empty() ? body : Id3v2Header{3, 0, sizeOf(body)}.toBytes() + body;
}

}  // namespace

CId3v2TagHandler::CId3v2TagHandler(IByteStream *stream, int &error)
    : CTagHandler(stream)
{
    error = Reload();
}

bool CId3v2TagHandler::readTag(IByteStream &stream, CTagFieldList &fields) const
{
    RangeReader file(stream);
    if (const auto header = readHeader(file)) {
        RangeReader body = file.takeAtMost(header->bodySize);
        if (header->version < 4 && header->flags & Id3v2Header::kUnsynchronised)
            readFrames(RangeReader(resynchronised(body.rest())), *header, fields);
        else
            readFrames(body, *header, fields);
    }
    return true;
}

CTagHandler::Result CId3v2TagHandler::writeTag(IByteStream &stream, CTagFieldList &fields) const
{
    RangeReader file(stream);
    const ByteString start = file.bytes(std::min<int64_t>(file.left(), Id3v2Header::kSize));
    if (!file.isOk())
        return kFailed;
    RangeReader startReader(start);
    const auto old = readHeader(startReader);
    if (old && !old->hasCertainSize)
        return kFailed;
    const int64_t oldLength = old ? Id3v2Header::kSize + old->bodySize + old->footerSize() : 0;
    return replaceTag(stream, 0, oldLength, buildTag(fields));
}
