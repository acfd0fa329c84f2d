#include "VXTLSetTrackEmptyCommand.h"

#include "QTrackItemChunk.h"
#include "QVXTLUndoManager.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"

VXTLSetTrackEmptyCommand::VXTLSetTrackEmptyCommand(QVXTimeLineWgt *timeline, QTrackItemChunk *track,
                                                   bool empty, QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_timeline(track ? timeline : nullptr)
{
    if (!m_timeline)
        return;
    m_row = TimelineAccess::rowOf(timeline, track);
    m_before = track->getIsEmptyTrack();
    m_after = empty;
    setText(QObject::tr("set Track empty:%1,id:%2").arg(m_row).arg(track->GetID()));
}

void VXTLSetTrackEmptyCommand::undo()
{
    PrintCommands(QStringLiteral("VXTLSetTrackEmptyCommand->undo:%1").arg(int(m_before)));
    apply(m_before);
}

void VXTLSetTrackEmptyCommand::redo()
{
    if (!canRedo())
        return;
    PrintCommands(QStringLiteral("VXTLSetTrackEmptyCommand->redo:%1").arg(int(m_before)));
    apply(m_after);
}

void VXTLSetTrackEmptyCommand::apply(bool empty) const
{
    QTrackItemChunk *track = TimelineAccess::trackAt(m_timeline, m_row);
    if (!track)
        return;
    track->setIsEmptyTrack(empty);
    m_timeline->refreshTrackItem(track);
}
