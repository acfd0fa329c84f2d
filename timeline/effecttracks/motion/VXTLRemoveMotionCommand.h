#pragma once

#include "MotionRecord.h"
#include "VXTLBaseMediaCommand.h"

/// A motion is taken from its block. Made while it is still there.
class VXTLRemoveMotionCommand : public VXTLBaseMediaCommand
{
public:
    VXTLRemoveMotionCommand(QVXTimeLineWgt *timeline, QMotionBlockChunk *motion,
                            QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    MotionRecord m_record;
};
