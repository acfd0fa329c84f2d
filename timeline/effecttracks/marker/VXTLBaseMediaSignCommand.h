#pragma once

#include "QBaseUndoCommands.h"
#include "VXTLBaseMediaCommand.h"

#include <functional>

class QTrackView;

/// Base of the commands for the markers and key frames of a block: finds the block again.
class VXTLBaseMediaSignCommand : public VXTLBaseMediaCommand
{
public:
    VXTLBaseMediaSignCommand(QVXTimeLineWgt *timeline, const QMediaBlockChunk *block,
                             QUndoCommand *parent);

protected:
    /// Calls `edit(view, block)` with recording off, unless the block or the timeline is gone.
    void replay(const std::function<void(QTrackView &, QMediaBlockChunk *)> &edit) const;

private:
    VXTLMediaChunkInfo m_block;
};
