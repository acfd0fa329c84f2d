#include "VXTLAddMotionCommand.h"

#include <QObject>

VXTLAddMotionCommand::VXTLAddMotionCommand(QVXTimeLineWgt *timeline, QMotionBlockChunk *motion,
                                           QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
    , m_record(timeline, motion)
{
    if (!m_record.isEmpty())
        setText(QObject::tr("VXTLAddMotionCommand"));
}

void VXTLAddMotionCommand::undo()
{
    m_record.takeAway();
}

void VXTLAddMotionCommand::redo()
{
    if (canRedo())
        m_record.putBack();
}
