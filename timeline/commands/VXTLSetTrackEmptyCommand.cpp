#include "VXTLSetTrackEmptyCommand.h"

#include "QVXTLUndoManager.h"

VXTLSetTrackEmptyCommand::VXTLSetTrackEmptyCommand(QVXTimeLineWgt *timeline,
                                                   const QTrackItemChunk *track, bool empty,
                                                   QUndoCommand *parent)
    : TrackValueCommand(timeline, track, track && track->getIsEmptyTrack(), empty, parent)
{
    if (track)
        setText(QObject::tr("set Track empty:%1,id:%2").arg(row()).arg(track->GetID()));
}

void VXTLSetTrackEmptyCommand::undo()
{
    PrintCommands(QStringLiteral("VXTLSetTrackEmptyCommand->undo:%1").arg(int(before())));
    TrackValueCommand::undo();
}

void VXTLSetTrackEmptyCommand::redo()
{
    if (!canRedo())
        return;
    PrintCommands(QStringLiteral("VXTLSetTrackEmptyCommand->redo:%1").arg(int(before())));
    TrackValueCommand::redo();
}

void VXTLSetTrackEmptyCommand::apply(QVXTimeLineWgt &timeline, QTrackItemChunk &track,
                                     const bool &empty)
{
    track.setIsEmptyTrack(empty);
    timeline.refreshTrackItem(&track);
}
