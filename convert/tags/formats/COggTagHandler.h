#pragma once

#include "CTagHandler.h"

/// The comment header of the first Vorbis stream in an Ogg file.
class COggTagHandler final : public CTagHandler
{
public:
    COggTagHandler(IByteStream *stream, int &error);

private:
    bool readTag(IByteStream &stream, CTagFieldList &fields) const override;
    Result writeTag(IByteStream &stream, CTagFieldList &fields) const override;
};
