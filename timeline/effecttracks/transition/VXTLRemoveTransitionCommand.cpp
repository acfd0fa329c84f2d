#include "VXTLRemoveTransitionCommand.h"

VXTLRemoveTransitionCommand::VXTLRemoveTransitionCommand(QVXTimeLineWgt *timeline,
                                                         QTransitionBridgeChunk *bridge,
                                                         bool disconnected, QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
    , m_record(timeline, bridge)
{
    if (bridge && disconnected)
        m_record.expectBlocksTogether(*bridge);
    setText(QObject::tr("remove Transition bridge"));
}

void VXTLRemoveTransitionCommand::undo()
{
    m_record.rebuild();
}

void VXTLRemoveTransitionCommand::redo()
{
    if (canRedo())
        m_record.tearDown();
}
