#include "VXTLSetTrackNameCommand.h"

#include "QTrackItemChunk.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"

VXTLSetTrackNameCommand::VXTLSetTrackNameCommand(QVXTimeLineWgt *timeline, QTrackItemChunk *track,
                                                 const QString &name, QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_timeline(track ? timeline : nullptr)
{
    if (!m_timeline)
        return;
    m_row = TimelineAccess::rowOf(timeline, track);
    m_before = track->getTrackName();
    m_after = name.toStdString();
    setText(
        QObject::tr("change Track name:%1,id:%2,name:%3").arg(m_row).arg(track->GetID()).arg(name));
}

void VXTLSetTrackNameCommand::undo()
{
    apply(m_before);
}

void VXTLSetTrackNameCommand::redo()
{
    if (canRedo())
        apply(m_after);
}

void VXTLSetTrackNameCommand::apply(const std::string &name) const
{
    QTrackItemChunk *track = TimelineAccess::trackAt(m_timeline, m_row);
    if (!track)
        return;
    track->setTrackName(name);
    m_timeline->refreshTrackItem(track);
}
