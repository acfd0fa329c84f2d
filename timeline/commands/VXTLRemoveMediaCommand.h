#pragma once

#include "BlockRecord.h"
#include "VXTLBaseUndoCommand.h"

/// A block is removed. Made while it still lies on its track.
class VXTLRemoveMediaCommand : public VXTLBaseUndoCommand
{
public:
    VXTLRemoveMediaCommand(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                           QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    BlockRecord m_record;
};
