#include "VXTLSetTrackNameCommand.h"

VXTLSetTrackNameCommand::VXTLSetTrackNameCommand(QVXTimeLineWgt *timeline,
                                                 const QTrackItemChunk *track, const QString &name,
                                                 QUndoCommand *parent)
    : TrackValueCommand(timeline, track, track ? track->getTrackName() : std::string(),
                        name.toStdString(), parent)
{
    if (track)
        setText(QObject::tr("change Track name:%1,id:%2,name:%3")
                    .arg(row())
                    .arg(track->GetID())
                    .arg(name));
}

void VXTLSetTrackNameCommand::apply(QVXTimeLineWgt &timeline, QTrackItemChunk &track,
                                    const std::string &name)
{
    track.setTrackName(name);
    timeline.refreshTrackItem(&track);
}
