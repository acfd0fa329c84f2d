#pragma once

#include "CTagFieldList.h"
#include "RangeReader.h"

// The contents of the three ASF objects that hold tags, without their GUIDs and sizes. The readers
// of `stream` are given with it, for a tag that is embedded in a value.

void readAsfContentDescription(CTagFieldList &fields, RangeReader data);
void readAsfExtendedDescription(CTagFieldList &fields, IByteStream &stream, RangeReader data);
void readAsfMetadataLibrary(CTagFieldList &fields, IByteStream &stream, RangeReader data);

/// Each is empty when its object is not needed.
struct AsfTagContents
{
    ByteString contentDescription;
    ByteString extendedDescription;
    ByteString metadataLibrary;  ///< for a picture that is too large for the description
};

/// Prunes the list.
AsfTagContents buildAsfTagContents(CTagFieldList &fields);
