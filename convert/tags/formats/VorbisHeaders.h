#pragma once

#include "ByteString.h"
#include "IByteStream.h"

#include <optional>

constexpr ByteView kVorbisCommentSignature = "\3vorbis";

/// Where the comment header of the first Vorbis stream in an Ogg file lies.
struct VorbisHeaders
{
    struct Comment
    {
        ByteString packet;
        int64_t firstPageOffset = 0;
        int64_t lastPageOffset = 0;
        size_t index = 0;  ///< among the packets of its first page
    };

    /// None when the first pages of the file begin no Vorbis stream.
    static std::optional<VorbisHeaders> find(IByteStream &stream);

    int64_t firstPageOffset = 0;  ///< of the logical stream
    std::optional<Comment> comment;
    bool isDamaged = false;  ///< the search met bytes that it could not read as pages and packets
};
