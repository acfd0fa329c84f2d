#pragma once

#include "MotionRecord.h"
#include "VXTLBaseMediaCommand.h"

/// A motion was put on a block. Made when it is there.
class VXTLAddMotionCommand : public VXTLBaseMediaCommand
{
public:
    VXTLAddMotionCommand(QVXTimeLineWgt *timeline, QMotionBlockChunk *motion,
                         QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    MotionRecord m_record;
};
