#include "VXTLSetTrackLockedCommand.h"

VXTLSetTrackLockedCommand::VXTLSetTrackLockedCommand(QVXTimeLineWgt *timeline,
                                                     const QTrackItemChunk *track, bool locked,
                                                     QUndoCommand *parent)
    : TrackValueCommand(timeline, track, track && track->trackIsLocked(), locked, parent)
{
    if (track)
        setText(QObject::tr("set Track Locked:%1,id:%2").arg(row()).arg(track->GetID()));
}

void VXTLSetTrackLockedCommand::apply(QVXTimeLineWgt &timeline, QTrackItemChunk &track,
                                      const bool &locked)
{
    timeline.setTrackLocked(timeline.indexForRow(timeline.indexOf(&track)), locked);
}
