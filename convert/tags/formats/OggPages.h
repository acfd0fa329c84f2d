#pragma once

#include "ByteString.h"
#include "IByteStream.h"

#include <vector>

/// A page of an Ogg file (RFC 3533).
struct OggPage
{
    enum Flag : uint32_t { kContinued = 1, kFirst = 2, kLast = 4 };
    static constexpr size_t kMostLacingValues = 255;

    /// The lacing values of a whole packet.
    static ByteString lacingOf(size_t packetLength);

    /// With its checksum, and with the granule position -1 when no packet ends on it.
    ByteString toBytes() const;
    /// A packet that is continued from or on another page counts with its bytes on this one.
    std::vector<int32_t> packetLengths() const;
    bool endsInsidePacket() const { return !lacing.empty() && lacing.back() == '\xFF'; }
    /// The same header, with only the packets before `index`; or only those from it on.
    OggPage packetsBefore(size_t index) const;
    OggPage packetsFrom(size_t index) const;

    uint32_t flags = 0;
    uint64_t granulePosition = 0;
    uint32_t serial = 0;
    uint32_t sequence = 0;
    ByteString lacing;
    ByteString body;
};

/// Reads the page at the position of the stream and leaves that behind it. Returns 0 or -1.
int ReadOggPage(IByteStream *stream, OggPage &page);

/// What `WriteOggPacketPages` makes of a packet.
int64_t oggPageCount(int64_t packetLength);
int64_t oggPagesSize(int64_t packetLength);

/// Writes a packet on pages of its own at the position of the stream, with the serial number and
/// granule position of `header`. Returns the bytes of all pages but the last, or -1.
int64_t WriteOggPacketPages(IByteStream *stream, const OggPage &header, uint32_t firstSequence,
                            bool endsStream, ByteView packet);

/// `ResizeStreamRange`; then the later pages of one logical stream, up to its last, get sequence
/// numbers that are higher by `pageDelta`. Damaged pages stay as they are. Returns 0; or -1, with
/// nothing changed when the pages cannot be found.
[[nodiscard]] int ResizeOggStreamRange(IByteStream *stream, int64_t offset, int64_t oldLength,
                                       int64_t newLength, uint32_t serial, int64_t pageDelta);
