#pragma once

#include "RangeReader.h"

#include <optional>

/// A box of the ISO base media file format.
struct Mp4Atom
{
    static constexpr int64_t kHeaderSize = 8;  ///< twice as much with a size of 64 bits

    /// Also one that claims more than `parent` has left: `data` is what there is of it.
    static std::optional<Mp4Atom> nextMaybeCut(RangeReader &parent);
    /// None at the end of `parent`, which is then `isAtEnd`; or at damage, and then it is not.
    static std::optional<Mp4Atom> next(RangeReader &parent);
    /// The next one of this type, as `next`.
    static std::optional<Mp4Atom> find(RangeReader &parent, ByteView type);
    static ByteString toBytes(ByteView type, ByteView data);

    int64_t size() const { return data.end() - offset; }

    int64_t offset;
    ByteString type;
    RangeReader data;
    bool isCut;
};
