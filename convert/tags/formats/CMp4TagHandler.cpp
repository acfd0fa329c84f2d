#include "CMp4TagHandler.h"

#include "Mp4Atom.h"
#include "Mp4ChunkOffsets.h"
#include "StreamEditing.h"
#include "TagKey.h"
#include "TagPicture.h"

#include <cwchar>

namespace {

// \251 is the sign ©.
constexpr TagKey kItems[] = {
    {"\251nam", kTagTitle},    {"\251ART", kTagArtist},   {"\251aut", kTagArtist},
    {"\251alb", kTagAlbum},    {"\251gen", kTagGenre},    {"gnre", kTagGenre},
    {"\251day", kTagYear},     {"trkn", kTagTrack},       {"\251cmt", kTagComment},
    {"\251inf", kTagComment},  {"\251des", kTagComment},  {"\251cpy", kTagCopyright},
    {"cprt", kTagCopyright},   {"\251lyr", kTagLyrics},   {"covr", kTagPicture},
    {"aART", kTagAlbumArtist}, {"\251wrt", kTagComposer}, {"\251grp", kTagGrouping},
    {"disk", kTagDisc}};

constexpr ByteView kFirstAtoms[] = {"ftyp", "moov", "mdat", "free", "junk", "skip",
                                    "wide", "pnot", "udta", "pict", "uuid", "prfl"};

constexpr uint32_t kImplicitData = 0;
constexpr uint32_t kUtf8Data = 1;
constexpr int64_t kLargestShortSize = 0xFFFFFFFF;

AudioTagFieldId idOfAtom(const Mp4Atom &atom)
{
    return fieldIdOf(kItems, atom.type, KeyCase::Exact);
}

/// None when the file is not MP4.
std::optional<Mp4Atom> findMoov(IByteStream &stream)
{
    RangeReader file(stream);
    std::optional<Mp4Atom> atom = Mp4Atom::next(file);
    if (!atom || std::count(std::begin(kFirstAtoms), std::end(kFirstAtoms), atom->type) == 0)
        return std::nullopt;
    for (; atom && isPrintable(atom->type); atom = Mp4Atom::nextMaybeCut(file)) {
        if (atom->type == "moov")
            return atom;
    }
    return std::nullopt;
}

/// When bytes are missing from "moov", it seems to end inside the media data behind it.
bool hidesMedia(IByteStream &stream)
{
    RangeReader file(stream);
    do {
        // Its own size does not matter: it may be 0, for "to the end".
        if (RangeReader header = file; header.skip(4) && header.startsWith("mdat"))
            return false;
    } while (Mp4Atom::next(file));
    return !file.isAtEnd();
}

std::optional<Mp4Atom> childOf(RangeReader parent, ByteView type)
{
    return Mp4Atom::find(parent, type);
}

void readNumberPair(CTagFieldList &fields, RangeReader payload, AudioTagFieldId id)
{
    payload.skip(2);
    ByteString text = std::to_string(payload.big(2));
    if (!payload.isOk())
        return;
    if (const uint32_t total = payload.big(2))
        text += '/' + std::to_string(total);
    fields.AddText(kTagSourceMp4, id, TagTextEncoding::Utf8, text);
}

void ReadMp4ItemValue(CTagFieldList &fields, RangeReader payload, ByteView key, AudioTagFieldId id)
{
    if (key == "gnre") {
        // It counts from 1.
        fields.AddGenreIndex(kTagSourceMp4, (payload.big(2) & 0xFF) - int64_t{1});
    } else if (id == kTagTrack || id == kTagDisc) {
        readNumberPair(fields, payload, id);
    } else if (id == kTagPicture) {
        fields.AddBinary(kTagSourceMp4, id, payload.rest());
    } else {
        const ByteString bytes = payload.rest();
        ByteView text = bytes;
        const TagTextEncoding encoding = takeUtf16Mark(text).value_or(TagTextEncoding::Auto);
        fields.AddText(kTagSourceMp4, id, encoding, text);
    }
}

bool isReadable(const Mp4Atom &item)
{
    const AudioTagFieldId id = idOfAtom(item);
    return id != kTagNoField && isReadableSize(id, item.data.left());
}

void readItemList(CTagFieldList &fields, RangeReader meta)
{
    meta.skip(4);  // version and flags
    std::optional<Mp4Atom> list = Mp4Atom::find(meta, "ilst");
    if (!list)
        return;
    while (std::optional<Mp4Atom> item = Mp4Atom::next(list->data)) {
        if (!isReadable(*item))
            continue;
        while (std::optional<Mp4Atom> value = Mp4Atom::find(item->data, "data")) {
            value->data.skip(8);  // type and locale
            if (value->data.left() > 0) {
                ReadMp4ItemValue(fields, value->data, item->type, idOfAtom(*item));
                break;
            }
        }
    }
}

ByteString numberPair(const wchar_t *text)
{
    const auto number = [](const wchar_t *digits) {
        return bigEndian(std::clamp(TextToInt(digits), 0, 0xFFFF), 2);
    };
    const wchar_t *slash = std::wcschr(text, L'/');
    return zeroBytes(2) + number(text) + number(slash ? slash + 1 : L"") + zeroBytes(2);
}

/// Empty for a text that does not convert.
ByteString itemBytes(ByteView key, const AudioTagField &field)
{
    const auto item = [key](uint32_t type, ByteView payload) {
        const ByteString typeAndLocale = bigEndian(type, 4) + zeroBytes(4);
        return Mp4Atom::toBytes(key, Mp4Atom::toBytes("data", typeAndLocale + ByteString(payload)));
    };
    if (field.id == kTagPicture)
        return item(pictureFormatOf(bytesOf(field))->mp4DataType, bytesOf(field));
    if (field.id == kTagTrack || field.id == kTagDisc)
        return item(kImplicitData, numberPair(textOf(field)));
    const auto text = ConvertText(textOf(field), TagTextEncoding::Utf8);
    return text ? item(kUtf8Data, *text) : ByteString();
}

/// Empty without fields.
ByteString buildMeta(CTagFieldList &fields)
{
    ByteString items;
    fields.keepWritten([&items](const AudioTagField &field) {
        const ByteString key = keyNameOf(kItems, field.id);
        if (!key.empty())
            items += itemBytes(key, field);
        return !key.empty();
    });
    if (fields.GetCount() == 0)
        return {};
    const ByteString handler = Mp4Atom::toBytes("hdlr", zeroBytes(8) + "mdirappl" + zeroBytes(10));
    return Mp4Atom::toBytes("meta", zeroBytes(4) + handler + Mp4Atom::toBytes("ilst", items));
}

/// The children that are no tags, such as chapters; none when they cannot be told apart.
std::optional<ByteString> otherChildren(IByteStream &stream, RangeReader udta)
{
    ByteString others;
    while (const std::optional<Mp4Atom> child = Mp4Atom::next(udta)) {
        if (child->type == "meta" || idOfAtom(*child) != kTagNoField)
            continue;
        RangeReader whole(stream, child->offset);
        others += whole.bytes(child->size());
        if (!whole.isOk())
            return std::nullopt;
    }
    return udta.isAtEnd() ? std::optional(others) : std::nullopt;
}

/// Behind the last child, but before the zeros that may close the list.
int64_t endOfChildren(RangeReader parent)
{
    int64_t end = parent.position();
    while (const std::optional<Mp4Atom> child = Mp4Atom::next(parent))
        end = child->data.end();
    return end;
}

}  // namespace

CMp4TagHandler::CMp4TagHandler(IByteStream *stream, int &error)
    : CTagHandler(stream)
{
    error = Reload();
}

bool CMp4TagHandler::readTag(IByteStream &stream, CTagFieldList &fields) const
{
    const std::optional<Mp4Atom> moov = findMoov(stream);
    std::optional<Mp4Atom> udta = moov ? childOf(moov->data, "udta") : std::nullopt;
    if (!udta)
        return moov.has_value();
    while (std::optional<Mp4Atom> child = Mp4Atom::next(udta->data)) {
        if (child->type == "meta") {
            readItemList(fields, child->data);
        } else if (isReadable(*child)) {
            // Length and language; or version, flags and language.
            child->data.skip(child->type == "cprt" ? 6 : 4);
            ReadMp4ItemValue(fields, child->data, child->type, idOfAtom(*child));
        }
    }
    return true;
}

CTagHandler::Result CMp4TagHandler::writeTag(IByteStream &stream, CTagFieldList &fields) const
{
    const std::optional<Mp4Atom> moov = findMoov(stream);
    if (!moov)
        return kFailed;
    const std::optional<Mp4Atom> old = childOf(moov->data, "udta");
    const std::optional<ByteString> others = old ? otherChildren(stream, old->data) : ByteString();
    if (!others)
        return kFailed;
    const ByteString children = buildMeta(fields) + *others;
    if (children.empty() && !old)
        return kNothingToWrite;

    const ByteString udta = children.empty() ? children : Mp4Atom::toBytes("udta", children);
    const int64_t offset = old ? old->offset : endOfChildren(moov->data);
    const int64_t oldLength = old ? old->size() : 0;
    const int64_t delta = sizeOf(udta) - oldLength;
    const int64_t start = moov->data.position();
    const int64_t moovSize = moov->size() + delta;
    const bool hasLongSize = start - moov->offset > Mp4Atom::kHeaderSize;
    if (moov->isCut || hidesMedia(stream) || (!hasLongSize && moovSize > kLargestShortSize) ||
        !canFixMp4ChunkOffsets(stream, start, moov->data.left(), delta))
        return kFailed;

    const bool isWritten = replaceTag(stream, offset, oldLength, udta) == kDone &&
                           writeAt(stream, moov->offset + (hasLongSize ? Mp4Atom::kHeaderSize : 0),
                                   bigEndian(moovSize, hasLongSize ? 8 : 4)) &&
                           FixMp4ChunkOffsets(stream, start, moov->data.left() + delta, delta);
    return isWritten ? kDone : kFailed;
}
