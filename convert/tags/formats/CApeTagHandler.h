#pragma once

#include "CTagHandler.h"

/// The tag at the end of a file, before an ID3v1 tag. Reads APEv1 and APEv2, and writes APEv2.
class CApeTagHandler final : public CTagHandler
{
public:
    CApeTagHandler(IByteStream *stream, int &error);

private:
    bool readTag(IByteStream &stream, CTagFieldList &fields) const override;
    Result writeTag(IByteStream &stream, CTagFieldList &fields) const override;
};
