#include "VXTLAddTransBridgeCommand.h"

VXTLAddTransBridgeCommand::VXTLAddTransBridgeCommand(QVXTimeLineWgt *timeline,
                                                     QTransitionBridgeChunk *bridge,
                                                     QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
    , m_record(timeline, bridge)
{
    setText(QObject::tr("Add Transition bridge"));
}

void VXTLAddTransBridgeCommand::undo()
{
    m_record.tearDown();
}

void VXTLAddTransBridgeCommand::redo()
{
    if (canRedo())
        m_record.rebuild();
}
