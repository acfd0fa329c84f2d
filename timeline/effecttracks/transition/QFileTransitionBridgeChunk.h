#pragma once

#include "QTransitionBridgeChunk.h"

/// Describes a bridge that is still to be made: each side names its block and its duration, but the
/// blocks do not know of it.
class QFileTransitionBridgeChunk : public QTransitionBridgeChunk
{
};
