#include "VXTLSetTrackVisibleCommand.h"

#include "QTrackItemChunk.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"

VXTLSetTrackVisibleCommand::VXTLSetTrackVisibleCommand(QVXTimeLineWgt *timeline,
                                                       QTrackItemChunk *track, bool visible,
                                                       QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_timeline(track ? timeline : nullptr)
{
    if (!m_timeline)
        return;
    m_row = TimelineAccess::rowOf(timeline, track);
    m_before = track->trackIsVisible();
    m_after = visible;
    setText(QObject::tr("set Track Visible:%1,id:%2").arg(m_row).arg(track->GetID()));
}

void VXTLSetTrackVisibleCommand::undo()
{
    apply(m_before);
}

void VXTLSetTrackVisibleCommand::redo()
{
    if (canRedo())
        apply(m_after);
}

void VXTLSetTrackVisibleCommand::apply(bool visible) const
{
    if (m_timeline)
        m_timeline->setTrackVisible(m_timeline->indexForRow(m_timeline->sourceToSortIndex(m_row)),
                                    visible);
}
