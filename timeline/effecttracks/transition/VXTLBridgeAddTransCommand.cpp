#include "VXTLBridgeAddTransCommand.h"

#include "QTransitionBlockChunk.h"

VXTLBridgeAddTransCommand::VXTLBridgeAddTransCommand(QVXTimeLineWgt *timeline,
                                                     QTransitionBridgeChunk *bridge,
                                                     QTransitionBlockChunk *transition, bool select,
                                                     QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
    , m_record(timeline, transition ? bridge : nullptr, transition)
    , m_head(transition && transition->getIsHeadTransition())
    , m_select(select)
{
}

void VXTLBridgeAddTransCommand::undo()
{
    m_record.takeOff(m_head, m_select);
    m_record.restoreDuration(!m_head);
}

void VXTLBridgeAddTransCommand::redo()
{
    if (canRedo())
        m_record.putOn(m_head, m_select);
}
