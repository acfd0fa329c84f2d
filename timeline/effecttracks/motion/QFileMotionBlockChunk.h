#pragma once

#include "QMotionBlockChunk.h"

/// A motion brought in from outside, before it is copied onto its block.
class QFileMotionBlockChunk : public QMotionBlockChunk
{
};
