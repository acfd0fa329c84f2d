#pragma once

#include "QTransitionBlockChunk.h"
#include "QTransitionBridgeChunk.h"

/// A transition that is dragged over the tracks. Its own duration is the one that the application
/// proposes; its two sides, which it owns, preview the drop on the blocks.
class QDragTransitionBridgeChunk : public QTransitionBridgeChunk
{
public:
    QDragTransitionBridgeChunk();

    qint64 getBlockDuration() const override { return QTLMediaChunk::getBlockDuration(); }
    /// Takes only its own two.
    void setTransitionNote(QTransitionBlockChunk *transition, bool left) override;
    virtual void setTransitionDuration(qint64 duration) { setBlockDuration(duration); }

    /// Takes the previews out of their blocks. Comes before `resetBridge`, which forgets those.
    void resetTrans();
    /// Describes nothing again.
    void resetBridge();

private:
    QTransitionBlockChunk m_ownLeft;
    QTransitionBlockChunk m_ownRight;
};
