#pragma once

#include <QPointer>
#include <QtGlobal>

#include <memory>

class QMediaBlockChunk;
class QVXTimeLineWgt;

/// A copy of a block and the track it lies on, from which the block can be made again. Without a
/// timeline, or for a block on no track, it does nothing.
class BlockRecord
{
public:
    BlockRecord(QVXTimeLineWgt *timeline, QMediaBlockChunk *block);
    ~BlockRecord();

    void putBack() const;
    /// Whatever its times are now, and with the bridges and motions that it still has; that is not
    /// recorded. Some edits of blocks are not either, so the copy is made anew: the block will come
    /// back as it is now.
    void takeAway();

private:
    Q_DISABLE_COPY(BlockRecord)

    void copyBlock(QMediaBlockChunk *block);

    QPointer<QVXTimeLineWgt> m_timeline;
    int m_row = -1;
    bool m_muted = false;  // copies are not
    std::unique_ptr<QMediaBlockChunk> m_copy;
};
