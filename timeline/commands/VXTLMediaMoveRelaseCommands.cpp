#include "VXTLMediaMoveRelaseCommands.h"

#include "QVXTLUndoManager.h"

VXTLMediaMoveRelaseCommands::VXTLMediaMoveRelaseCommands(QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
{
}

void VXTLMediaMoveRelaseCommands::redo()
{
    if (!canRedo())
        return;
    PrintCommands(QStringLiteral("VXTLMediaMoveRelaseCommands->redo-------------->"));
    QUndoCommand::redo();
}
