#include "AsfAttributes.h"

#include "CId3v2TagHandler.h"
#include "CWindowStream.h"
#include "TagKey.h"
#include "TagPicture.h"

#include <array>

namespace {

constexpr ByteView kTrackFromZero = "WM/Track";
constexpr ByteView kEmbeddedTag = "ID3";
constexpr TagKey kAttributes[] = {{"WM/AlbumTitle", kTagAlbum},
                                  {"WM/Genre", kTagGenre},
                                  {"WM/GenreID", kTagGenre},
                                  {"WM/Year", kTagYear},
                                  {"WM/TrackNumber", kTagTrack},
                                  {kTrackFromZero, kTagTrack},
                                  {"WM/ProviderCopyright", kTagCopyright},
                                  {"WM/Lyrics", kTagLyrics},
                                  {"WM/Picture", kTagPicture}};

// The strings of a content description; a rating follows them.
constexpr std::array<AudioTagFieldId, 4> kDescribed = {kTagTitle, kTagArtist, kTagCopyright,
                                                       kTagComment};

enum ValueType : uint32_t { kTextValue = 0, kBytesValue = 1, kBoolValue = 2, kWordValue = 5 };

constexpr size_t kLargestDescriptorValue = 0xFFFF;

std::wstring wideText(ByteView utf16)
{
    return *decodeTagText(utf16, TagTextEncoding::Utf16LE);
}

ByteString readName(RangeReader &data, int64_t length)
{
    return ConvertText(wideText(data.bytes(length)).c_str(), TagTextEncoding::Utf8).value_or("");
}

void readEmbeddedTag(CTagFieldList &fields, IByteStream &stream, const RangeReader &value)
{
    CWindowStream window(&stream, value.position(), value.left());
    int ignored = 0;
    CId3v2TagHandler handler(&window, ignored);
    const CTagFieldList &embedded = *handler.GetFieldList();
    for (int i = 0; i < embedded.GetCount(); ++i) {
        AudioTagField field = embedded.GetField(i);
        field.source = kTagSourceAsf;
        fields.AddField(field);
    }
}

void readPicture(CTagFieldList &fields, RangeReader value)
{
    value.skip(1);  // picture type
    const uint32_t length = value.little(4);
    value.untilZero(2);  // MIME type
    value.untilZero(2);  // description
    fields.AddBinary(kTagSourceAsf, kTagPicture, value.takeAtMost(length).rest());
}

void ReadAsfAttributeValue(CTagFieldList &fields, IByteStream &stream, ByteView name, uint32_t type,
                           RangeReader value)
{
    if (value.left() == 0)
        return;
    const AudioTagFieldId id = fieldIdOf(kAttributes, name, KeyCase::Ignored);
    const bool isNumber = type >= kBoolValue && type <= kWordValue;
    const bool countsFromZero = equalsIgnoringCase(name, kTrackFromZero);
    const auto number = [&value](int width) {
        return fromLittleEndian(value.takeAtMost(width).rest());
    };
    if (equalsIgnoringCase(name, kEmbeddedTag))
        readEmbeddedTag(fields, stream, value);
    else if (id == kTagNoField || !isReadableSize(id, value.left()))
        return;
    else if (id == kTagPicture)
        readPicture(fields, value);
    else if (isNumber && id == kTagTrack)
        fields.AddTrackNumber(kTagSourceAsf, number(4) + (countsFromZero ? 1 : 0));
    else if (isNumber && id == kTagGenre)
        fields.AddGenreIndex(kTagSourceAsf, number(4));
    else if (isNumber)
        fields.AddText(kTagSourceAsf, id, TagTextEncoding::Utf8, std::to_string(number(8)));
    else if (countsFromZero)
        fields.AddTrackNumber(kTagSourceAsf,
                              TextToInt(wideText(value.rest()).c_str()) + int64_t{1});
    else
        fields.AddText(kTagSourceAsf, id, TagTextEncoding::Utf16LE, value.rest());
}

/// A name or MIME type of ours as UTF-16, with its terminator.
ByteString terminated(ByteView ascii)
{
    ByteString utf16;
    for (char letter : ascii)
        utf16 += littleEndian(letter, 2);
    return utf16 + zeroBytes(2);
}

/// Terminated, and cut to what a length of 16 bits can tell. Empty when it does not convert.
ByteString textValue(const AudioTagField &field)
{
    constexpr size_t kLongest = kLargestDescriptorValue - 3;
    std::optional<ByteString> text = ConvertText(textOf(field), TagTextEncoding::Utf16LE);
    if (!text)
        return {};
    if (text->size() > kLongest) {
        const bool wouldSplitPair = (text->at(kLongest - 1) & 0xFC) == 0xD8;
        text->resize(wouldSplitPair ? kLongest - 2 : kLongest);
    }
    return *text + zeroBytes(2);
}

ByteString pictureValue(ByteView picture)
{
    ByteString value = littleEndian(kFrontCover, 1) + littleEndian(picture.size(), 4) +
                       terminated(pictureFormatOf(picture)->mimeType) + terminated("");
    return value.append(picture);
}

ByteString libraryOfOne(const ByteString &name, const ByteString &value)
{
    const ByteString languageAndStream = zeroBytes(4);
    return littleEndian(1, 2) + languageAndStream + littleEndian(name.size(), 2) +
           littleEndian(kBytesValue, 2) + littleEndian(value.size(), 4) + name + value;
}

ByteString contentDescription(const std::array<ByteString, kDescribed.size()> &strings)
{
    ByteString lengths;
    ByteString texts;
    for (const ByteString &text : strings) {
        lengths += littleEndian(text.size(), 2);
        texts += text;
    }
    return texts.empty() ? texts : lengths + zeroBytes(2) + texts;
}

}  // namespace

void readAsfContentDescription(CTagFieldList &fields, RangeReader data)
{
    RangeReader lengths = data.take(10);
    for (AudioTagFieldId id : kDescribed)
        fields.AddText(kTagSourceAsf, id, TagTextEncoding::Utf16LE, data.bytes(lengths.little(2)));
}

void readAsfExtendedDescription(CTagFieldList &fields, IByteStream &stream, RangeReader data)
{
    for (uint32_t count = data.little(2); count > 0 && data.isOk(); --count) {
        const ByteString name = readName(data, data.little(2));
        const uint32_t type = data.little(2);
        ReadAsfAttributeValue(fields, stream, name, type, data.take(data.little(2)));
    }
}

void readAsfMetadataLibrary(CTagFieldList &fields, IByteStream &stream, RangeReader data)
{
    for (uint32_t count = data.little(2); count > 0 && data.isOk(); --count) {
        data.skip(4);  // language and stream
        const uint32_t nameLength = data.little(2);
        const uint32_t type = data.little(2);
        const uint32_t length = data.little(4);
        const ByteString name = readName(data, nameLength);
        ReadAsfAttributeValue(fields, stream, name, type, data.take(length));
    }
}

AsfTagContents buildAsfTagContents(CTagFieldList &fields)
{
    AsfTagContents contents;
    std::array<ByteString, kDescribed.size()> strings;
    ByteString descriptors;
    int descriptorCount = 0;
    fields.keepWritten([&](const AudioTagField &field) {
        if (field.id < kTagTitle || field.id > kTagPicture)
            return false;
        const bool isPicture = field.id == kTagPicture;
        const ByteString name = terminated(keyNameOf(kAttributes, field.id));
        const ByteString value = isPicture ? pictureValue(bytesOf(field)) : textValue(field);
        const auto described = std::find(kDescribed.begin(), kDescribed.end(), field.id);
        if (described != kDescribed.end()) {
            strings[described - kDescribed.begin()] = value;
        } else if (value.size() > kLargestDescriptorValue) {
            contents.metadataLibrary = libraryOfOne(name, value);
        } else if (!value.empty()) {
            descriptors += littleEndian(name.size(), 2) + name +
                           littleEndian(isPicture ? kBytesValue : kTextValue, 2) +
                           littleEndian(value.size(), 2) + value;
            ++descriptorCount;
        }
        return true;
    });
    contents.contentDescription = contentDescription(strings);
    if (descriptorCount > 0)
        contents.extendedDescription = littleEndian(descriptorCount, 2) + descriptors;
    return contents;
}
