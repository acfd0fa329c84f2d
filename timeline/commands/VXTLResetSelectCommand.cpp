#include "VXTLResetSelectCommand.h"

#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"

VXTLResetSelectCommand::VXTLResetSelectCommand(QVXTimeLineWgt *timeline, QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_timeline(timeline)
{
    setText(QObject::tr("reset Media Select"));
}

void VXTLResetSelectCommand::undo()
{
    deselectAll();
}

void VXTLResetSelectCommand::redo()
{
    if (canRedo())
        deselectAll();
}

void VXTLResetSelectCommand::deselectAll() const
{
    if (m_timeline)
        TimelineAccess::deselectAll(*m_timeline);
}
