#pragma once

#include "QBaseUndoCommands.h"

#include <QPointer>

#include <memory>

class QMotionBlockChunk;

/// A copy of a motion and its place in the list of its block, from which it can be made again and
/// by which it is taken away. Without a timeline, or for a motion of no block, it does nothing.
class MotionRecord
{
public:
    MotionRecord(QVXTimeLineWgt *timeline, QMotionBlockChunk *motion);
    ~MotionRecord();

    bool isEmpty() const { return !m_copy; }
    void putBack() const;
    void takeAway() const;

private:
    Q_DISABLE_COPY(MotionRecord)

    QPointer<QVXTimeLineWgt> m_timeline;  // null while there is no copy
    VXTLMediaChunkInfo m_block;
    int m_index = -1;
    std::unique_ptr<QMotionBlockChunk> m_copy;
};
