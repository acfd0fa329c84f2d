#pragma once

#include "CTagHandler.h"

/// The first "LIST" chunk of type "INFO" in a RIFF WAVE file. Its texts are GBK.
class CWavTagHandler final : public CTagHandler
{
public:
    CWavTagHandler(IByteStream *stream, int &error);

private:
    bool readTag(IByteStream &stream, CTagFieldList &fields) const override;
    Result writeTag(IByteStream &stream, CTagFieldList &fields) const override;
};
