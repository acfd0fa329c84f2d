#pragma once

#include "GestureItem.h"

/// The subtitle blocks of the timeline as boxes on the picture.
class QGestureSubject
{
public:
    /// Fills in the box of the block's subtitle line. False, and nothing changed, for null and for
    /// a block without a line. Fields that a line does not have keep their values.
    static bool getGestureInfo(GestureItem &item, QMediaBlockChunk *block);
};
