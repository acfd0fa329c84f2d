#include "VXTLAddCombinedMediaCommands.h"

#include "QVXTLUndoManager.h"

VXTLAddCombinedMediaCommands::VXTLAddCombinedMediaCommands(QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
{
}

void VXTLAddCombinedMediaCommands::redo()
{
    if (!canRedo())
        return;
    PrintCommands(QStringLiteral("VXTLAddCombinedMediaCommands->redo-------------->"));
    QUndoCommand::redo();
}
