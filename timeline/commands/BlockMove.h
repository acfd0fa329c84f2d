#pragma once

#include "TLMediaTimeRect.h"

#include <vector>

class QMediaBlockChunk;
class QVXTimeLineWgt;

/// A block that changed its times and perhaps its track, for undo and redo.
struct BlockMove
{
    quint64 identity = 0;
    int check = 0;
    TLMediaTimeRect before;
    TLMediaTimeRect after;

    /// Moves the blocks there (`forward`) or back and reports `operate` with each. False when one
    /// is not found: it and those that follow stay where they are.
    static bool applyAll(const std::vector<BlockMove> &moves, const QVXTimeLineWgt &timeline,
                         bool forward, int operate);

private:
    QMediaBlockChunk *find(const QVXTimeLineWgt &timeline, bool forward,
                           const std::vector<QMediaBlockChunk *> &taken) const;
    void apply(const QVXTimeLineWgt &timeline, QMediaBlockChunk *block, bool forward,
               int operate) const;
};
