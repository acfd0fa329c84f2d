#include "VXTLMediaTimeChangeCommand.h"

#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"

VXTLMediaTimeChangeCommand::VXTLMediaTimeChangeCommand(QVXTimeLineWgt *timeline,
                                                       QMediaBlockChunk *block,
                                                       const VXTLMediaTimeInfo &before,
                                                       const VXTLMediaTimeInfo &after, int operate,
                                                       QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    // What is dragged in is recorded where it is dropped, if it is.
    , m_timeline(block && block->getParent() && !block->isDraggedIn() ? timeline : nullptr)
    , m_before(before)
    , m_after(after)
    , m_operate(operate)
{
    if (!m_timeline)
        return;
    m_row = TimelineAccess::rowOfBlock(timeline, block);
    m_identity = block->identity();
    setText(QObject::tr("operate media :%1").arg(operate));
}

void VXTLMediaTimeChangeCommand::undo()
{
    if (!change(m_after, m_before))
        qDebug("------VXTLSetMediaTimeCommand::undo--no----");
}

void VXTLMediaTimeChangeCommand::redo()
{
    if (canRedo())
        change(m_before, m_after);
}

bool VXTLMediaTimeChangeCommand::change(const VXTLMediaTimeInfo &from,
                                        const VXTLMediaTimeInfo &to) const
{
    QTrackItemChunk *track = TimelineAccess::trackAt(m_timeline, m_row);
    QMediaBlockChunk *block =
        track ? track->timeIndex().findBlock(from.start, from.duration, m_identity) : nullptr;
    if (!block)
        return false;
    m_timeline->trackViewView()->refreshMediaTimeInfo(&to, block, m_operate);
    m_timeline->trackManager(false)->checkStateChanged();
    return true;
}
