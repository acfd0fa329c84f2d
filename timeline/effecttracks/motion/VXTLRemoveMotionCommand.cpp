#include "VXTLRemoveMotionCommand.h"

VXTLRemoveMotionCommand::VXTLRemoveMotionCommand(QVXTimeLineWgt *timeline,
                                                 QMotionBlockChunk *motion, QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
    , m_record(timeline, motion)
{
}

void VXTLRemoveMotionCommand::undo()
{
    m_record.putBack();
}

void VXTLRemoveMotionCommand::redo()
{
    if (canRedo())
        m_record.takeAway();
}
