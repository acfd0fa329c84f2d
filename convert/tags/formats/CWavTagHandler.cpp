#include "CWavTagHandler.h"

#include "StreamEditing.h"
#include "TagKey.h"

namespace {

constexpr TagKey kKeys[] = {{"INAM", kTagTitle},   {"TITL", kTagTitle},   {"IART", kTagArtist},
                            {"IPRD", kTagAlbum},   {"IGNR", kTagGenre},   {"GENR", kTagGenre},
                            {"ICRD", kTagYear},    {"YEAR", kTagYear},    {"IPRT", kTagTrack},
                            {"ITRK", kTagTrack},   {"TRCK", kTagTrack},   {"ICMT", kTagComment},
                            {"CMNT", kTagComment}, {"COMM", kTagComment}, {"ICOP", kTagCopyright}};

constexpr int64_t kChunkHeaderSize = 8;
constexpr int64_t kRiffSizeAt = 4;
constexpr int64_t kLargestRiffSize = 0xFFFFFFFF;

struct RiffChunk
{
    ByteString id;
    RangeReader data;
};

struct WaveLayout
{
    std::optional<RangeReader> info;  ///< the sub-chunks of the tag
    int64_t tagOffset = 0;            ///< of the chunk, or where a new one goes
    int64_t tagEnd = 0;               ///< with its pad byte
    int64_t riffEnd = 0;              ///< with a last pad byte, if the file has it
    bool isIntact = false;            ///< the sizes are right, so that it can be rewritten
};

/// None at the end, and for a chunk that does not fit. The last one may lack its pad byte.
std::optional<RiffChunk> nextChunk(RangeReader &chunks)
{
    if (chunks.left() == 0)
        return std::nullopt;
    RiffChunk chunk{chunks.bytes(4), chunks.take(chunks.little(4))};
    chunks.takeAtMost(chunk.data.left() % 2);
    return chunks.isOk() ? std::optional(chunk) : std::nullopt;
}

/// A recorder that never came back to its header leaves a size of 0 before all the samples.
bool hidesSamples(IByteStream &stream, const RiffChunk &data)
{
    RangeReader behind(stream, data.data.end());
    if (data.data.left() > 0 || behind.isAtEnd())
        return false;
    const std::optional<RiffChunk> next = nextChunk(behind);
    return !next || !isPrintable(next->id);
}

/// None when the file is not RIFF WAVE.
std::optional<WaveLayout> findLayout(IByteStream &stream)
{
    RangeReader file(stream);
    const bool isRiff = file.bytes(4) == "RIFF";
    const int64_t chunksSize = file.little(4) - int64_t{4};
    if (!isRiff || file.bytes(4) != "WAVE")
        return std::nullopt;

    WaveLayout layout;
    layout.isIntact = chunksSize <= file.left();
    RangeReader chunks = file.takeAtMost(chunksSize);
    bool hasData = false;
    while (std::optional<RiffChunk> chunk = nextChunk(chunks)) {
        if (chunk->id == "data") {
            hasData = true;
            layout.isIntact = layout.isIntact && !hidesSamples(stream, *chunk);
        } else if (!layout.info && chunk->id == "LIST" && chunk->data.startsWith("INFO")) {
            layout.tagOffset = chunk->data.position() - kChunkHeaderSize;
            layout.tagEnd = chunks.position();
            chunk->data.skip(4);
            layout.info = chunk->data;
        }
    }
    layout.isIntact = layout.isIntact && chunks.isAtEnd() && (hasData || file.isAtEnd());

    // Some writers leave the last pad byte out of the RIFF size.
    const bool hasUncountedPad = chunks.end() % 2 != 0 && file.startsWith(zeroBytes(1));
    layout.riffEnd = chunks.end() + (hasUncountedPad ? 1 : 0);
    if (!layout.info)
        layout.tagOffset = layout.tagEnd = layout.riffEnd;
    else if (layout.tagEnd == chunks.end())
        layout.tagEnd = layout.riffEnd;
    return layout;
}

ByteString chunkBytes(const ByteString &id, const ByteString &data)
{
    return id + littleEndian(data.size(), 4) + data;
}

ByteString buildTag(CTagFieldList &fields)
{
    ByteString list = "INFO";
    fields.keepWritten([&list](const AudioTagField &field) {
        const ByteString id = keyNameOf(kKeys, field.id);
        if (id.empty())
            return false;
        if (const auto text = ConvertText(textOf(field), TagTextEncoding::Ansi))
            list += chunkBytes(id, *text + zeroBytes(2 - text->size() % 2));
        return true;
    });
    return fields.GetCount() == 0 ? ByteString() : chunkBytes("LIST", list);
}

}  // namespace

CWavTagHandler::CWavTagHandler(IByteStream *stream, int &error)
    : CTagHandler(stream)
{
    error = Reload();
}

bool CWavTagHandler::readTag(IByteStream &stream, CTagFieldList &fields) const
{
    std::optional<WaveLayout> layout = findLayout(stream);
    if (!layout || !layout->info)
        return layout.has_value();
    while (std::optional<RiffChunk> chunk = nextChunk(*layout->info)) {
        const AudioTagFieldId id = fieldIdOf(kKeys, chunk->id, KeyCase::Exact);
        if (id != kTagNoField && isReadableSize(id, chunk->data.left()))
            fields.AddText(kTagSourceWav, id, TagTextEncoding::Ansi, chunk->data.rest());
    }
    return true;
}

CTagHandler::Result CWavTagHandler::writeTag(IByteStream &stream, CTagFieldList &fields) const
{
    const std::optional<WaveLayout> layout = findLayout(stream);
    if (!layout)
        return kFailed;
    ByteString tag = buildTag(fields);
    if (tag.empty() && !layout->info)
        return kNothingToWrite;
    if (layout->tagOffset % 2 != 0)
        tag.insert(0, zeroBytes(1));  // the pad byte that the last chunk lacks

    const int64_t oldLength = layout->tagEnd - layout->tagOffset;
    const int64_t riffSize = layout->riffEnd - kChunkHeaderSize + sizeOf(tag) - oldLength;
    const bool isWritten = layout->isIntact && riffSize <= kLargestRiffSize &&
                           replaceTag(stream, layout->tagOffset, oldLength, tag) == kDone &&
                           writeAt(stream, kRiffSizeAt, littleEndian(riffSize, 4));
    return isWritten ? kDone : kFailed;
}
