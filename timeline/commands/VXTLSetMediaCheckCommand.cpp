#include "VXTLSetMediaCheckCommand.h"

#include "BlockTimes.h"
#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"

VXTLSetMediaCheckCommand::VXTLSetMediaCheckCommand(QVXTimeLineWgt *timeline,
                                                   QMediaBlockChunk *block, bool select,
                                                   QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_timeline(block && block->getParent() ? timeline : nullptr)
    , m_select(select)
{
    if (!m_timeline)
        return;
    m_row = TimelineAccess::rowOfBlock(timeline, block);
    m_identity = block->identity();
    m_childIndex = block->getParent()->indexOf(block);
}

void VXTLSetMediaCheckCommand::undo()
{
    select(!m_select);
}

void VXTLSetMediaCheckCommand::redo()
{
    if (canRedo())
        select(m_select);
}

void VXTLSetMediaCheckCommand::select(bool select) const
{
    QTrackItemChunk *track = TimelineAccess::trackAt(m_timeline, m_row);
    if (!track)
        return;
    QMediaBlockChunk *block = track->blockWithIdentity(m_identity);
    if (!block)
        block = static_cast<QMediaBlockChunk *>(track->getChildren(unsigned(m_childIndex)));
    if (block)
        m_timeline->trackViewView()->changeBkChunkCheck(block, select ? kCheckSelected : 0);
}
