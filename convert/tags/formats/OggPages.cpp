#include "OggPages.h"

#include "OggPageScanner.h"
#include "RangeReader.h"
#include "StreamEditing.h"

#include <array>
#include <numeric>
#include <optional>

namespace {

constexpr int64_t kHeaderSize = 27;
constexpr int kSequenceAt = 18;
constexpr int64_t kFullSegment = 255;
constexpr int64_t kFullBody = kFullSegment * OggPage::kMostLacingValues;
constexpr uint64_t kNoGranulePosition = ~uint64_t{0};

size_t bodySizeOf(ByteView lacing)
{
    return std::accumulate(lacing.begin(), lacing.end(), size_t{0},
                           [](size_t sum, unsigned char value) { return sum + value; });
}

/// How many of the lacing values belong to the first `count` packets.
size_t lacingOfPackets(ByteView lacing, size_t count)
{
    size_t end = 0;
    for (; count > 0 && end < lacing.size(); ++end)
        count -= lacing[end] == '\xFF' ? 0 : 1;
    return end;
}

/// The new header of a page, without its lacing values.
struct RenumberedPage
{
    int64_t offset;
    std::array<char, kHeaderSize> header;
};

/// None when the pages cannot be found.
std::optional<std::vector<RenumberedPage>> renumberedPages(IByteStream &stream, int64_t offset,
                                                           uint32_t serial, int64_t pageDelta)
{
    std::vector<RenumberedPage> pages;
    OggPageScanner scanner(stream, offset);
    for (ogg_page page; scanner.next(page);) {
        if (static_cast<uint32_t>(ogg_page_serialno(&page)) != serial)
            continue;
        // A chained file may use the serial number again.
        if (ogg_page_bos(&page))
            break;
        const ByteString sequence = littleEndian(ogg_page_pageno(&page) + pageDelta, 4);
        std::copy(sequence.begin(), sequence.end(), page.header + kSequenceAt);
        ogg_page_checksum_set(&page);
        pages.push_back({scanner.pageOffset(), {}});
        std::copy_n(page.header, kHeaderSize, pages.back().header.begin());
        if (ogg_page_eos(&page))
            break;
    }
    return scanner.hasFailed() ? std::nullopt : std::optional(std::move(pages));
}

}  // namespace

ByteString OggPage::lacingOf(size_t packetLength)
{
    return ByteString(packetLength / kFullSegment, '\xFF') +
           static_cast<char>(packetLength % kFullSegment);
}

ByteString OggPage::toBytes() const
{
    const bool endsPacket = lacing.find_first_not_of('\xFF') != ByteString::npos;
    ByteString bytes = "OggS" + zeroBytes(1) + littleEndian(flags, 1) +
                       littleEndian(endsPacket ? granulePosition : kNoGranulePosition, 8) +
                       littleEndian(serial, 4) + littleEndian(sequence, 4) + zeroBytes(4) +
                       littleEndian(lacing.size(), 1) + lacing + body;
    auto *start = reinterpret_cast<unsigned char *>(bytes.data());
    const long headerSize = kHeaderSize + sizeOf(lacing);
    ogg_page page = {start, headerSize, start + headerSize, sizeOf(body)};
    ogg_page_checksum_set(&page);
    return bytes;
}

std::vector<int32_t> OggPage::packetLengths() const
{
    std::vector<int32_t> lengths;
    bool beginsPacket = true;
    for (unsigned char value : lacing) {
        if (beginsPacket)
            lengths.push_back(0);
        lengths.back() += value;
        beginsPacket = value < kFullSegment;
    }
    return lengths;
}

OggPage OggPage::packetsBefore(size_t index) const
{
    OggPage part = *this;
    part.lacing.resize(lacingOfPackets(lacing, index));
    part.body.resize(bodySizeOf(part.lacing));
    return part;
}

OggPage OggPage::packetsFrom(size_t index) const
{
    OggPage part = *this;
    part.lacing.erase(0, lacingOfPackets(lacing, index));
    part.body.erase(0, body.size() - bodySizeOf(part.lacing));
    return part;
}

int ReadOggPage(IByteStream *stream, OggPage &page)
{
    if (!stream)
        return -1;
    RangeReader bytes(*stream, stream->Tell());
    if (bytes.bytes(4) != "OggS")
        return -1;
    bytes.skip(1);  // version
    page.flags = bytes.little(1);
    page.granulePosition = fromLittleEndian(bytes.bytes(8));
    page.serial = bytes.little(4);
    page.sequence = bytes.little(4);
    bytes.skip(4);  // checksum
    page.lacing = bytes.bytes(bytes.little(1));
    page.body = bytes.bytes(bodySizeOf(page.lacing));
    return bytes.isOk() ? 0 : -1;
}

int64_t oggPageCount(int64_t packetLength)
{
    return packetLength / kFullBody + 1;
}

int64_t oggPagesSize(int64_t packetLength)
{
    return oggPageCount(packetLength) * kHeaderSize + packetLength / kFullSegment + 1 +
           packetLength;
}

int64_t WriteOggPacketPages(IByteStream *stream, const OggPage &header, uint32_t firstSequence,
                            bool endsStream, ByteView packet)
{
    if (!stream)
        return -1;
    const int64_t start = stream->Tell();
    OggPage page = header;
    page.flags = 0;
    page.sequence = firstSequence;
    for (int64_t offset = start;; ++page.sequence, page.flags = OggPage::kContinued) {
        // A full page cannot end a packet, even if only the lacing value 0 is left for the next.
        const bool isLast = sizeOf(packet) < kFullBody;
        page.body = packet.substr(0, kFullBody);
        page.lacing = OggPage::lacingOf(page.body.size()).substr(0, OggPage::kMostLacingValues);
        if (isLast && endsStream)
            page.flags |= OggPage::kLast;
        const ByteString bytes = page.toBytes();
        if (!writeAt(*stream, offset, bytes))
            return -1;
        if (isLast)
            return offset - start;
        offset += sizeOf(bytes);
        packet.remove_prefix(kFullBody);
    }
}

int ResizeOggStreamRange(IByteStream *stream, int64_t offset, int64_t oldLength, int64_t newLength,
                         uint32_t serial, int64_t pageDelta)
{
    if (!stream)
        return -1;
    std::optional<std::vector<RenumberedPage>> pages(std::in_place);
    if (pageDelta != 0)
        pages = renumberedPages(*stream, offset + oldLength, serial, pageDelta);
    if (!pages || ResizeStreamRange(stream, offset, oldLength, newLength) != 0)
        return -1;
    const int64_t distance = newLength - oldLength;
    const bool isWritten = std::all_of(pages->begin(), pages->end(), [&](const auto &page) {
        return writeAt(*stream, page.offset + distance, {page.header.data(), page.header.size()});
    });
    return isWritten ? 0 : -1;
}
