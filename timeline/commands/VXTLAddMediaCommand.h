#pragma once

#include "BlockRecord.h"
#include "VXTLBaseUndoCommand.h"

/// A block was put on a track.
class VXTLAddMediaCommand : public VXTLBaseUndoCommand
{
public:
    VXTLAddMediaCommand(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                        QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    BlockRecord m_record;
};
