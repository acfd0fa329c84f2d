#pragma once

#include "CTagHandler.h"

/// The content descriptions and the metadata library in the header of an ASF file.
class CAsfTagHandler final : public CTagHandler
{
public:
    CAsfTagHandler(IByteStream *stream, int &error);

private:
    bool readTag(IByteStream &stream, CTagFieldList &fields) const override;
    Result writeTag(IByteStream &stream, CTagFieldList &fields) const override;
};
