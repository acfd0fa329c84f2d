#pragma once

#include <QPointer>
#include <QtGlobal>

#include <memory>

class QMediaBlockChunk;
class QVXTimeLineWgt;

/// A copy of a block and the track it lies on, from which the block can be made again and by which
/// it is found to be taken away. Without a timeline, or for a block on no track, it does nothing.
class BlockRecord
{
public:
    BlockRecord(QVXTimeLineWgt *timeline, QMediaBlockChunk *block);
    ~BlockRecord();

    void putBack() const;
    /// With the bridges and motions that it still has; that is not recorded.
    void takeAway() const;

private:
    Q_DISABLE_COPY(BlockRecord)

    QPointer<QVXTimeLineWgt> m_timeline;
    int m_row = -1;
    bool m_muted = false;  // copies are not
    std::unique_ptr<QMediaBlockChunk> m_copy;
};
