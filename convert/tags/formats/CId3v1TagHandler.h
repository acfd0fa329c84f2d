#pragma once

#include "CTagHandler.h"

/// The 128 bytes of ID3v1 or ID3v1.1 at the end of a file. Its texts are GBK.
class CId3v1TagHandler final : public CTagHandler
{
public:
    static constexpr int64_t kSize = 128;

    CId3v1TagHandler(IByteStream *stream, int &error);

    /// Where the tag begins; the size of a stream that has none; -1 when it cannot be read.
    static int64_t tagOffset(IByteStream &stream);

private:
    bool readTag(IByteStream &stream, CTagFieldList &fields) const override;
    Result writeTag(IByteStream &stream, CTagFieldList &fields) const override;
};
