#include "COggTagHandler.h"

#include "CMemoryStream.h"
#include "OggPages.h"
#include "StreamEditing.h"
#include "VorbisComments.h"
#include "VorbisHeaders.h"

namespace {

// The pages of such a block can still be written in one call.
constexpr int64_t kLargestBlock = kLargestTransfer / 2;

/// New bytes for a range of the file, made before anything in it changes.
struct PageEdit
{
    int64_t offset = 0;
    int64_t oldLength = 0;
    ByteString bytes;
    uint32_t serial = 0;
    int64_t pageDelta = 0;  ///< for the later pages of the logical stream
};

/// The pages from the first to the last of the old comment.
struct OldPages
{
    OggPage first;
    OggPage last;
    int64_t count = 0;  ///< of the comment's own stream
    ByteString others;  ///< the pages of other streams between them
    int64_t end = 0;
};

ByteView blockOf(const VorbisHeaders::Comment &comment)
{
    return ByteView(comment.packet).substr(kVorbisCommentSignature.size());
}

ByteString packetPages(const OggPage &header, uint32_t sequence, bool endsStream, ByteView packet)
{
    ByteString bytes = zeroBytes(oggPagesSize(sizeOf(packet)));
    CMemoryStream memory(bytes.data(), static_cast<int32_t>(bytes.size()));
    WriteOggPacketPages(&memory, header, sequence, endsStream, packet);
    return bytes;
}

std::optional<PageEdit> insertComment(IByteStream &stream, int64_t firstPageOffset, ByteView packet)
{
    OggPage first;
    if (stream.Seek(firstPageOffset) != firstPageOffset || ReadOggPage(&stream, first) != 0 ||
        first.endsInsidePacket() || first.flags & OggPage::kLast)
        return std::nullopt;
    OggPage header;
    header.serial = first.serial;
    return PageEdit{stream.Tell(), 0, packetPages(header, first.sequence + 1, false, packet),
                    first.serial, oggPageCount(sizeOf(packet))};
}

std::optional<OldPages> readOldPages(IByteStream &stream, const VorbisHeaders::Comment &comment)
{
    OldPages old;
    for (old.end = comment.firstPageOffset; old.end <= comment.lastPageOffset;) {
        const int64_t offset = old.end;
        OggPage page;
        if (stream.Seek(offset) != offset || ReadOggPage(&stream, page) != 0)
            return std::nullopt;
        old.end = stream.Tell();
        if (old.count == 0)
            old.first = page;
        if (page.serial == old.first.serial) {
            old.last = std::move(page);
            ++old.count;
            continue;
        }
        RangeReader other(stream, offset);
        old.others += other.bytes(old.end - offset);
        if (!other.isOk())
            return std::nullopt;
    }
    if (old.first.packetLengths().size() <= comment.index)
        return std::nullopt;
    return old;
}

std::optional<PageEdit> replaceComment(IByteStream &stream, const VorbisHeaders::Comment &comment,
                                       ByteView packet)
{
    const std::optional<OldPages> old = readOldPages(stream, comment);
    if (!old)
        return std::nullopt;
    PageEdit edit{
        comment.firstPageOffset, old->end - comment.firstPageOffset, {}, old->first.serial};
    OggPage before = old->first.packetsBefore(comment.index);
    OggPage after = old->last.packetsFrom(old->count == 1 ? comment.index + 1 : 1);

    const ByteString lacing = before.lacing + OggPage::lacingOf(packet.size()) + after.lacing;
    if (old->count == 1 && lacing.size() <= OggPage::kMostLacingValues) {
        before.lacing = lacing;
        before.body.append(packet).append(after.body);
        edit.bytes = before.toBytes();
        return edit;
    }

    // Headers have the granule position 0; the page that comes last keeps what the old one had.
    const bool endsStream = old->last.flags & OggPage::kLast;
    const bool hasAfter = !after.lacing.empty();
    uint32_t sequence = old->first.sequence;
    if (!before.lacing.empty()) {
        before.flags &= ~OggPage::kLast;
        before.granulePosition = 0;
        edit.bytes = before.toBytes();
        ++sequence;
    }
    OggPage header;
    header.serial = edit.serial;
    header.granulePosition = hasAfter ? 0 : old->last.granulePosition;
    edit.bytes += old->others + packetPages(header, sequence, endsStream && !hasAfter, packet);
    sequence += static_cast<uint32_t>(oggPageCount(sizeOf(packet)));
    if (hasAfter) {
        after.flags &= OggPage::kLast;
        after.sequence = sequence++;
        edit.bytes += after.toBytes();
    }
    edit.pageDelta = endsStream ? 0 : (sequence - old->first.sequence) - old->count;
    return edit;
}

}  // namespace

COggTagHandler::COggTagHandler(IByteStream *stream, int &error)
    : CTagHandler(stream)
{
    error = Reload();
}

bool COggTagHandler::readTag(IByteStream &stream, CTagFieldList &fields) const
{
    const std::optional<VorbisHeaders> headers = VorbisHeaders::find(stream);
    if (headers && headers->comment) {
        const ByteView block = blockOf(*headers->comment);
        ParseVorbisComments(&fields, block.data(), kTagSourceOgg, sizeOf(block));
    }
    return headers.has_value();
}

CTagHandler::Result COggTagHandler::writeTag(IByteStream &stream, CTagFieldList &fields) const
{
    const std::optional<VorbisHeaders> headers = VorbisHeaders::find(stream);
    if (!headers || headers->isDamaged)
        return kFailed;
    const auto &old = headers->comment;
    const ByteString vendor = old ? keptVorbisVendor(RangeReader(blockOf(*old))) : ByteString();
    const ByteString packet = ByteString(kVorbisCommentSignature) +
                              buildVorbisComments(fields, vendor, kTagSourceOgg, kLargestBlock) +
                              '\1';  // framing bit
    if (fields.GetCount() == 0 && !old)
        return kNothingToWrite;

    const std::optional<PageEdit> edit =
        old ? replaceComment(stream, *old, packet)
            : insertComment(stream, headers->firstPageOffset, packet);
    const bool isWritten =
        edit &&
        ResizeOggStreamRange(&stream, edit->offset, edit->oldLength, sizeOf(edit->bytes),
                             edit->serial, edit->pageDelta) == 0 &&
        writeAt(stream, edit->offset, edit->bytes);
    return isWritten ? kDone : kFailed;
}
