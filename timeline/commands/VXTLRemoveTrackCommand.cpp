#include "VXTLRemoveTrackCommand.h"

#include "QTrackItemChunk.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"
#include "UndoPause.h"

VXTLRemoveTrackCommand::VXTLRemoveTrackCommand(QVXTimeLineWgt *timeline, QTrackItemChunk *track,
                                               QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_timeline(track ? timeline : nullptr)
{
    if (!m_timeline)
        return;
    m_row = TimelineAccess::rowOf(timeline, track);
    m_info = {track->getTrackName(), track->getItemHeight(), track->trackIsVisible(),
              track->trackIsLocked(), track->getIsEmptyTrack()};
    setText(QObject::tr("remove Track row:%1,id:%2,name:%3")
                .arg(m_row)
                .arg(track->GetID())
                .arg(QString::fromStdString(m_info.name)));
}

void VXTLRemoveTrackCommand::undo()
{
    if (!m_timeline)
        return;
    {
        const UndoPause pause(m_timeline->undoManager());
        QTrackItemChunk *track = m_timeline->insertTrackItemChunk(TrackItemAny, m_row);
        if (!track)
            return;
        track->setTrackName(m_info.name);
        track->setIsEmptyTrack(m_info.isEmptyTrack);
        m_timeline->refreshTrackItem(track);
        const QModelIndex index = m_timeline->indexForRow(m_timeline->indexOf(track));
        m_timeline->setTrackVisible(index, m_info.isVisible);
        m_timeline->setTrackLocked(index, m_info.isLocked);
    }
    QUndoCommand::undo();
}

void VXTLRemoveTrackCommand::redo()
{
    if (!canRedo() || !m_timeline)
        return;
    const UndoPause pause(m_timeline->undoManager());
    m_timeline->removeTrackItemChunk(m_timeline->sourceToSortIndex(m_row));
}
