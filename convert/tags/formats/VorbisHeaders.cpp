#include "VorbisHeaders.h"

#include "AudioProbes.h"
#include "OggPageScanner.h"
#include "RangeReader.h"

#include <utility>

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

/// The packets of one logical stream in their order, and where they lie.
class PlacedPackets
{
public:
    /// `page` is the first of the stream; the scanner has just found it.
    PlacedPackets(OggPageScanner &scanner, ogg_page page)
        : m_scanner(scanner)
        , m_page(page)
        , m_serial(ogg_page_serialno(&page))
    {
        ogg_stream_init(&m_state, m_serial);
        // Else a first page whose number is not 0 counts as a gap.
        ogg_stream_reset_serialno(&m_state, m_serial);
        addPage();
    }
    ~PlacedPackets() { ogg_stream_clear(&m_state); }
    PlacedPackets(const PlacedPackets &) = delete;
    PlacedPackets &operator=(const PlacedPackets &) = delete;

    /// None at the end of the file.
    std::optional<VorbisHeaders::Comment> next()
    {
        ogg_packet packet;
        for (int result; (result = ogg_stream_packetout(&m_state, &packet)) <= 0;) {
            if (result < 0)
                m_isDamaged = true;  // a gap
            else if (!findPage())
                return std::nullopt;
        }
        m_next.packet = viewOf(packet.packet, packet.bytes);
        m_next.lastPageOffset = m_scanner.pageOffset();
        // The one behind it begins on this page, unless that ends here.
        ++m_endedOnPage;
        return std::exchange(m_next, {{}, m_scanner.pageOffset(), 0, m_endedOnPage});
    }

    /// Pages or packets are missing.
    bool isDamaged() const { return m_isDamaged; }

private:
    bool findPage()
    {
        while (m_scanner.next(m_page)) {
            if (ogg_page_serialno(&m_page) == m_serial) {
                addPage();
                return true;
            }
        }
        m_isDamaged = m_isDamaged || m_endsInsidePacket;
        return false;
    }

    void addPage()
    {
        if (ogg_stream_pagein(&m_state, &m_page) != 0)
            m_isDamaged = true;
        if (!ogg_page_continued(&m_page))
            m_next = {{}, m_scanner.pageOffset()};
        m_endsInsidePacket = m_page.header[m_page.header_len - 1] == 0xFF;  // the last lacing value
        m_endedOnPage = 0;
    }

    OggPageScanner &m_scanner;
    ogg_page m_page;
    const int m_serial;
    ogg_stream_state m_state;
    VorbisHeaders::Comment m_next;  // where the next packet begins
    size_t m_endedOnPage = 0;
    bool m_endsInsidePacket = false;
    bool m_isDamaged = false;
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
    PlacedPackets packets(scanner, page);
    const std::optional<Comment> identification = packets.next();
    if (!identification || identification->lastPageOffset != headers.firstPageOffset)
        return std::nullopt;
    for (int count = 1; count < kHeaderCount && !headers.comment; ++count) {
        std::optional<Comment> header = packets.next();
        if (!header)
            break;
        if (hasPrefix(header->packet, kVorbisCommentSignature))
            headers.comment = std::move(header);
    }
    headers.isDamaged = packets.isDamaged() || scanner.hasSkipped() || scanner.hasFailed();
    return headers;
}
