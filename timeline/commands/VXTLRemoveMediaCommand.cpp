#include "VXTLRemoveMediaCommand.h"

#include <QObject>

VXTLRemoveMediaCommand::VXTLRemoveMediaCommand(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                                               QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
    , m_record(timeline, block)
{
    setText(QObject::tr("remove media"));
}

void VXTLRemoveMediaCommand::undo()
{
    m_record.putBack();
}

void VXTLRemoveMediaCommand::redo()
{
    if (canRedo())
        m_record.takeAway();
}
