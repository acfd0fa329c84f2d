#include "VXTLSetTrackVisibleCommand.h"

VXTLSetTrackVisibleCommand::VXTLSetTrackVisibleCommand(QVXTimeLineWgt *timeline,
                                                       const QTrackItemChunk *track, bool visible,
                                                       QUndoCommand *parent)
    : TrackValueCommand(timeline, track, track && track->trackIsVisible(), visible, parent)
{
    if (track)
        setText(QObject::tr("set Track Visible:%1,id:%2").arg(row()).arg(track->GetID()));
}

void VXTLSetTrackVisibleCommand::apply(QVXTimeLineWgt &timeline, QTrackItemChunk &track,
                                       const bool &visible)
{
    timeline.setTrackVisible(timeline.indexForRow(timeline.indexOf(&track)), visible);
}
