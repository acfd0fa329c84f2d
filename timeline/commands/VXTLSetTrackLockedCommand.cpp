#include "VXTLSetTrackLockedCommand.h"

#include "QTrackItemChunk.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"

VXTLSetTrackLockedCommand::VXTLSetTrackLockedCommand(QVXTimeLineWgt *timeline,
                                                     QTrackItemChunk *track, bool locked,
                                                     QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_timeline(track ? timeline : nullptr)
{
    if (!m_timeline)
        return;
    m_row = TimelineAccess::rowOf(timeline, track);
    m_before = track->trackIsLocked();
    m_after = locked;
    setText(QObject::tr("set Track Locked:%1,id:%2").arg(m_row).arg(track->GetID()));
}

void VXTLSetTrackLockedCommand::undo()
{
    apply(m_before);
}

void VXTLSetTrackLockedCommand::redo()
{
    if (canRedo())
        apply(m_after);
}

void VXTLSetTrackLockedCommand::apply(bool locked) const
{
    if (m_timeline)
        m_timeline->setTrackLocked(m_timeline->indexForRow(m_timeline->sourceToSortIndex(m_row)),
                                   locked);
}
