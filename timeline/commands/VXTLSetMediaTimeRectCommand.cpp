#include "VXTLSetMediaTimeRectCommand.h"

#include "QMediaBlockChunk.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"

VXTLSetMediaTimeRectCommand::VXTLSetMediaTimeRectCommand(QVXTimeLineWgt *timeline,
                                                         QMediaBlockChunk *block,
                                                         const TLMediaTimeRect &before, int operate,
                                                         QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_timeline(block && block->getParent() ? timeline : nullptr)
    , m_operate(operate)
{
    if (!m_timeline)
        return;
    m_move = {block->identity(),
              block->GetCheck(),
              before,
              {TimelineAccess::rowOfBlock(timeline, block), block->getCurrtTimeInfo()}};
    setText(QObject::tr("operate media Time Rect :%1").arg(operate));
}

void VXTLSetMediaTimeRectCommand::undo()
{
    if (m_timeline)
        BlockMove::applyAll({m_move}, *m_timeline, false, m_operate);
}

void VXTLSetMediaTimeRectCommand::redo()
{
    if (canRedo() && m_timeline)
        BlockMove::applyAll({m_move}, *m_timeline, true, m_operate);
}
