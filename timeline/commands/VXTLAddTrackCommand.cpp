#include "VXTLAddTrackCommand.h"

#include "QVXTimeLineWgt.h"
#include "UndoPause.h"

VXTLAddTrackCommand::VXTLAddTrackCommand(QVXTimeLineWgt *timeline, int row, QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_timeline(timeline)
    , m_row(row)
{
    setText(QObject::tr("add Track id %1").arg(row));
}

void VXTLAddTrackCommand::undo()
{
    PrintCommands(QStringLiteral("VXTLAddTrackCommand->undo:%1").arg(m_row));
    if (!m_timeline)
        return;
    const UndoPause pause(m_timeline->undoManager());
    m_timeline->removeTrackItemChunk(m_timeline->sourceToSortIndex(m_row));
}

void VXTLAddTrackCommand::redo()
{
    PrintCommands(QStringLiteral("VXTLAddTrackCommand->redo:%1").arg(m_row));
    if (!canRedo() || !m_timeline)
        return;
    const UndoPause pause(m_timeline->undoManager());
    m_timeline->refreshTrackItem(m_timeline->insertTrackItemChunk(TrackItemAny, m_row));
}
