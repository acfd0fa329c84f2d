#pragma once

#include "CTagHandler.h"

/// The "udta" atom of an MP4 file. Reads its item list and the older atoms directly under it, and
/// writes an item list. Fragmented files are only read.
class CMp4TagHandler final : public CTagHandler
{
public:
    CMp4TagHandler(IByteStream *stream, int &error);

private:
    bool readTag(IByteStream &stream, CTagFieldList &fields) const override;
    Result writeTag(IByteStream &stream, CTagFieldList &fields) const override;
};
