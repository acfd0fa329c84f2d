#include "VXTLHeadTailMoveCommand.h"

VXTLHeadTailMoveCommand::VXTLHeadTailMoveCommand(QVXTimeLineWgt *timeline,
                                                 const std::vector<QEffectHeadTailChunk *> &,
                                                 unsigned int gestureId, QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
    , m_gestureId(int(gestureId))
{
    setMergeWithType(QStringLiteral("HeadTailType"));
}

void VXTLHeadTailMoveCommand::undo() {}

void VXTLHeadTailMoveCommand::redo() {}

int VXTLHeadTailMoveCommand::id() const
{
    return m_gestureId;
}
