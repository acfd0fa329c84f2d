#include "VXTLRemoveSignCommand.h"

void VXTLRemoveSignCommand::undo()
{
    putBack();
}

void VXTLRemoveSignCommand::redo()
{
    if (canRedo())
        takeAway();
}
