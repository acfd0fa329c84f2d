#pragma once

#include "RangeReader.h"

#include <optional>

/// The ten bytes that begin an ID3v2 tag.
struct Id3v2Header
{
    static constexpr int kSize = 10;
    static constexpr int64_t kLargestBody = (1 << 28) - 1;
    enum Flag : uint32_t { kUnsynchronised = 0x80, kExtended = 0x40, kFooter = 0x10 };

    /// None when the bytes do not begin with `signature`.
    static std::optional<Id3v2Header> read(RangeReader &file, ByteView signature = "ID3");
    /// A number in four bytes of seven bits each.
    static uint32_t readSyncsafe(RangeReader &reader);

    ByteString toBytes() const;
    int64_t footerSize() const { return flags & kFooter ? kSize : 0; }

    uint32_t version = 0;  ///< 3 for ID3v2.3
    uint32_t flags = 0;
    int64_t bodySize = 0;        ///< as claimed; without header and footer
    bool hasCertainSize = true;  ///< all its bytes have seven bits
};
