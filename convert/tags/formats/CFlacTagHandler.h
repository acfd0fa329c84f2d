#pragma once

#include "CTagHandler.h"

/// The comment and picture blocks of a native FLAC stream. Padding is kept, and not used up.
class CFlacTagHandler final : public CTagHandler
{
public:
    CFlacTagHandler(IByteStream *stream, int &error);

private:
    bool readTag(IByteStream &stream, CTagFieldList &fields) const override;
    Result writeTag(IByteStream &stream, CTagFieldList &fields) const override;
};
