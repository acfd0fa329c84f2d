#pragma once

#include "QBaseUndoCommands.h"

class QTransitionBlockChunk;

/// A transition as a command keeps it: by its block and side, with its durations in microseconds.
/// The record of null, or of a transition on no block, is empty and finds nothing.
struct TransitionRecord
{
    TransitionRecord() = default;
    TransitionRecord(const QVXTimeLineWgt *timeline, const QTransitionBlockChunk *transition);

    bool isEmpty() const { return block.identity == 0; }
    /// What lies at that end of the block now. `timeline` may be null.
    QTransitionBlockChunk *find(const QVXTimeLineWgt *timeline) const;
    /// Puts it on its block again, without a bridge. Null when the block is gone.
    QTransitionBlockChunk *make(const QVXTimeLineWgt *timeline) const;

    VXTLMediaChunkInfo block;
    bool head = true;
    qint64 duration = 0;
    qint64 bridgeDuration = 0;
};
