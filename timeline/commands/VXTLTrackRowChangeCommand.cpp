#include "VXTLTrackRowChangeCommand.h"

#include "QVXTimeLineWgt.h"
#include "UndoPause.h"

VXTLTrackRowChangeCommand::VXTLTrackRowChangeCommand(QVXTimeLineWgt *timeline, int fromRow,
                                                     int toRow, QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_timeline(timeline)
    , m_fromRow(fromRow)
    , m_toRow(toRow)
{
}

void VXTLTrackRowChangeCommand::undo()
{
    move(m_toRow, m_fromRow);
}

void VXTLTrackRowChangeCommand::redo()
{
    if (canRedo())
        move(m_fromRow, m_toRow);
}

void VXTLTrackRowChangeCommand::move(int fromRow, int toRow) const
{
    if (!m_timeline)
        return;
    const UndoPause pause(m_timeline->undoManager());
    m_timeline->trackMoveTo(fromRow, toRow);
}
