#pragma once

#include "QTransitionBridgeChunk.h"

/// A bridge in the clipboard. Its id is the address of the block from which its first side came.
class QCopyTransitionBridgeChunk : public QTransitionBridgeChunk
{
public:
    void refreshTransId() {}  // the id never changes
};
