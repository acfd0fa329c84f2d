#pragma once

#include "CTagHandler.h"

/// The tag at the start of a file. Reads ID3v2.2 to 2.4 and writes 2.3, without padding and without
/// the frames that it does not know.
class CId3v2TagHandler final : public CTagHandler
{
public:
    CId3v2TagHandler(IByteStream *stream, int &error);

private:
    bool readTag(IByteStream &stream, CTagFieldList &fields) const override;
    Result writeTag(IByteStream &stream, CTagFieldList &fields) const override;
};
