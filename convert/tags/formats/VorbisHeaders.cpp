#include "VorbisHeaders.h"

#include "AudioProbes.h"
#include "OggPageScanner.h"
#include "RangeReader.h"

namespace {

constexpr ByteView kIdentificationSignature = "\1vorbis";
constexpr int64_t kOffsetsTried = 4096;
constexpr int kHeaderCount = 3;
// Two of the largest pages. Every false start of a page costs a checksum.
constexpr int64_t kMostSkipped = 2 * 65307;

ByteView viewOf(const unsigned char *bytes, long count)
{
    return {reinterpret_cast<const char *>(bytes), static_cast<size_t>(count)};
}

/// Joins the packets of one logical stream.
class PacketJoiner
{
public:
    explicit PacketJoiner(int serial)
    {
        ogg_stream_init(&m_state, serial);
        // Else a first page whose number is not 0 counts as a gap.
        ogg_stream_reset_serialno(&m_state, serial);
    }
    ~PacketJoiner() { ogg_stream_clear(&m_state); }
    PacketJoiner(const PacketJoiner &) = delete;
    PacketJoiner &operator=(const PacketJoiner &) = delete;

    bool add(ogg_page &page) { return ogg_stream_pagein(&m_state, &page) == 0; }

    /// Its bytes last until the next page is added.
    std::optional<ByteView> next()
    {
        ogg_packet packet;
        int result = 0;
        while ((result = ogg_stream_packetout(&m_state, &packet)) < 0)
            m_hasGap = true;
        return result > 0 ? std::optional(viewOf(packet.packet, packet.bytes)) : std::nullopt;
    }

    bool hasGap() const { return m_hasGap; }

private:
    ogg_stream_state m_state;
    bool m_hasGap = false;
};

/// -1 when no page begins near the start.
int64_t findFirstPage(IByteStream &stream)
{
    const int64_t start = offsetBehindId3v2(stream);
    const size_t at = RangeReader(stream, start).takeAtMost(kOffsetsTried + 3).rest().find("OggS");
    return at == ByteString::npos ? -1 : start + static_cast<int64_t>(at);
}

/// Passes over the first pages of other logical streams.
bool findVorbisPage(OggPageScanner &scanner, ogg_page &page)
{
    while (scanner.next(page) && ogg_page_bos(&page)) {
        const ByteView body = viewOf(page.body, page.body_len);
        if (hasPrefix(body, kIdentificationSignature))
            return true;
        if (body.size() < kIdentificationSignature.size())
            break;
    }
    return false;
}

/// Reads on from `page`, the first of its stream. False when that holds no identification header.
bool findComment(OggPageScanner &scanner, ogg_page &page, VorbisHeaders &headers)
{
    const int serial = ogg_page_serialno(&page);
    PacketJoiner packets(serial);
    VorbisHeaders::Comment place;  // of the packet that is being joined
    int packetCount = 0;
    bool isInsidePacket = false;
    do {
        if (ogg_page_serialno(&page) != serial)
            continue;
        headers.isDamaged = !packets.add(page) || headers.isDamaged;
        if (!ogg_page_continued(&page))
            place = {{}, scanner.pageOffset()};
        isInsidePacket = page.header[page.header_len - 1] == 0xFF;  // the last lacing value
        size_t endedOnPage = 0;
        while (const std::optional<ByteView> packet = packets.next()) {
            headers.isDamaged = headers.isDamaged || packets.hasGap();
            if (packetCount == 0 && !hasPrefix(*packet, kIdentificationSignature))
                return false;
            if (hasPrefix(*packet, kVorbisCommentSignature)) {
                place.packet = *packet;
                place.lastPageOffset = scanner.pageOffset();
                headers.comment = std::move(place);
                return true;
            }
            if (++packetCount == kHeaderCount)
                return true;
            place = {{}, scanner.pageOffset(), 0, ++endedOnPage};
        }
        if (packetCount == 0)
            return false;
    } while (scanner.next(page));
    headers.isDamaged = headers.isDamaged || isInsidePacket;
    return true;
}

}  // namespace

std::optional<VorbisHeaders> VorbisHeaders::find(IByteStream &stream)
{
    const int64_t offset = findFirstPage(stream);
    if (offset < 0)
        return std::nullopt;
    OggPageScanner scanner(stream, offset, kMostSkipped);
    ogg_page page;
    if (!findVorbisPage(scanner, page))
        return std::nullopt;
    VorbisHeaders headers;
    headers.firstPageOffset = scanner.pageOffset();
    if (!findComment(scanner, page, headers))
        return std::nullopt;
    headers.isDamaged = headers.isDamaged || scanner.hasSkipped() || scanner.hasFailed();
    return headers;
}
