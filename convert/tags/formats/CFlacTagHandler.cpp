#include "CFlacTagHandler.h"

#include "AudioProbes.h"
#include "VorbisComments.h"

namespace {

enum BlockType : uint32_t { kStreamInfo = 0, kComments = 4, kPicture = 6, kForbidden = 127 };

constexpr ByteView kMarker = "fLaC";
constexpr uint32_t kLastBlock = 0x80;
constexpr int64_t kLargestBlock = 0xFFFFFF;
constexpr int64_t kMostLeadingZeros = 4095;
constexpr size_t kMostBlocksRead = 10;  // of each type

struct FlacBlock
{
    uint32_t type;
    RangeReader data;  ///< as much of it as the file has
};

/// The metadata blocks, to be walked once.
class FlacBlocks
{
public:
    FlacBlocks(IByteStream &stream, int64_t markerOffset)
        : m_rest(stream, markerOffset + sizeOf(kMarker))
    {
    }

    std::optional<FlacBlock> next()
    {
        if (m_isPastLast)
            return std::nullopt;
        const uint32_t header = m_rest.big(1);
        const int64_t length = m_rest.big(3);
        const FlacBlock block{header & ~kLastBlock, m_rest.takeAtMost(length)};
        m_isPastLast = header & kLastBlock;
        m_isDamaged = m_isDamaged || block.type == kForbidden || block.data.left() != length;
        return m_rest.isOk() ? std::optional(block) : std::nullopt;
    }

    int64_t position() const { return m_rest.position(); }

    /// After the walk: it has ended where the sound begins, or a file without sound ends.
    bool wereIntact() const
    {
        const bool isAtFrame = m_rest.startsWith("\xFF\xF8") || m_rest.startsWith("\xFF\xF9");
        return !m_isDamaged && (isAtFrame || m_rest.isAtEnd() || m_rest.startsWith("TAG"));
    }

private:
    RangeReader m_rest;
    bool m_isPastLast = false;
    bool m_isDamaged = false;
};

/// The offset of "fLaC", or -1.
int64_t findMarker(IByteStream &stream)
{
    RangeReader file(stream, offsetBehindId3v2(stream));
    for (int64_t zeros = 0; zeros < kMostLeadingZeros && file.startsWith(zeroBytes(1)); ++zeros)
        file.skip(1);
    // The start of FLAC's first Ogg packet: version 1.x and a count of headers.
    if (file.startsWith("FLAC\1"))
        file.skip(8);
    return file.startsWith(kMarker) ? file.position() : -1;
}

bool isPlausibleStreamInfo(RangeReader info)
{
    if (info.left() < 34)
        return false;
    info.skip(10);  // sizes of blocks and frames
    const uint32_t bits = info.big(4);
    const uint32_t sampleRate = bits >> 12;
    const uint32_t bitsPerSample = (bits >> 4 & 31) + 1;
    return sampleRate >= 1 && sampleRate <= 655350 && bitsPerSample >= 4;
}

ByteString blockBytes(uint32_t typeAndFlag, const ByteString &data)
{
    return bigEndian(typeAndFlag, 1) + bigEndian(data.size(), 3) + data;
}

/// The last blocks of the metadata. Prunes the list.
ByteString buildTagBlocks(CTagFieldList &fields, const ByteString &vendor)
{
    const ByteString comments = buildVorbisComments(fields, vendor, kTagSourceFlac, kLargestBlock);
    for (int i = 0; i < fields.GetCount(); ++i) {
        if (const AudioTagField field = fields.GetField(i); field.id == kTagPicture) {
            return blockBytes(kComments, comments) +
                   blockBytes(kPicture | kLastBlock, flacPictureBytes(bytesOf(field)));
        }
    }
    return blockBytes(kComments | kLastBlock, comments);
}

}  // namespace

CFlacTagHandler::CFlacTagHandler(IByteStream *stream, int &error)
    : CTagHandler(stream)
{
    error = Reload();
}

bool CFlacTagHandler::readTag(IByteStream &stream, CTagFieldList &fields) const
{
    const int64_t marker = findMarker(stream);
    if (marker < 0)
        return false;
    bool hasStreamInfo = false;
    std::vector<RangeReader> comments;
    std::vector<RangeReader> pictures;
    FlacBlocks blocks(stream, marker);
    while (const std::optional<FlacBlock> block = blocks.next()) {
        if (block->type == kStreamInfo) {
            if (!isPlausibleStreamInfo(block->data))
                return false;
            hasStreamInfo = true;
        } else if (block->type == kComments && comments.size() < kMostBlocksRead) {
            comments.push_back(block->data);
        } else if (block->type == kPicture && pictures.size() < kMostBlocksRead) {
            pictures.push_back(block->data);
        }
    }
    if (!hasStreamInfo)
        return false;
    for (const RangeReader &data : comments) {
        if (stream.Seek(data.position()) == data.position())
            ReadVorbisComments(&fields, &stream, kTagSourceFlac, data.left());
    }
    for (const RangeReader &data : pictures)
        readFlacPicture(fields, data, kTagSourceFlac);
    return true;
}

CTagHandler::Result CFlacTagHandler::writeTag(IByteStream &stream, CTagFieldList &fields) const
{
    const int64_t marker = findMarker(stream);
    if (marker < 0)
        return kFailed;
    ByteString metadata(kMarker);
    ByteString vendor;
    bool hadTag = false;
    FlacBlocks blocks(stream, marker);
    while (std::optional<FlacBlock> block = blocks.next()) {
        if (block->type == kComments && vendor.empty() && block->data.left() >= 4)
            vendor = keptVorbisVendor(block->data);
        if (block->type == kComments || block->type == kPicture)
            hadTag = true;
        else
            metadata += blockBytes(block->type, block->data.rest());
        if (!block->data.isOk())
            return kFailed;
    }
    if (!blocks.wereIntact())
        return kFailed;
    metadata += buildTagBlocks(fields, vendor);
    if (fields.GetCount() == 0 && !hadTag)
        return kNothingToWrite;
    return replaceTag(stream, marker, blocks.position() - marker, metadata);
}
