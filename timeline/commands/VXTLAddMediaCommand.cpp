#include "VXTLAddMediaCommand.h"

#include <QObject>

VXTLAddMediaCommand::VXTLAddMediaCommand(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                                         QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_record(timeline, block)
{
    setText(QObject::tr("add media"));
}

void VXTLAddMediaCommand::undo()
{
    m_record.takeAway();
}

void VXTLAddMediaCommand::redo()
{
    if (canRedo())
        m_record.putBack();
}
