#include "VXTLBridgeRemoveTransCommand.h"

#include "TransitionLinks.h"

VXTLBridgeRemoveTransCommand::VXTLBridgeRemoveTransCommand(QVXTimeLineWgt *timeline,
                                                           QTransitionBlockChunk *transition,
                                                           bool select, QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
    , m_record(timeline, bridgeOf(transition))
    , m_head(transition && transition->getIsHeadTransition())
    , m_select(select)
{
}

void VXTLBridgeRemoveTransCommand::undo()
{
    m_record.putOn(m_head, m_select);
}

void VXTLBridgeRemoveTransCommand::redo()
{
    if (canRedo())
        m_record.takeOff(m_head, m_select);
}
