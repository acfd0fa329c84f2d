#include "VXTLRemoveMediaSignCommand.h"

void VXTLRemoveMediaSignCommand::undo()
{
    putBack();
}

void VXTLRemoveMediaSignCommand::redo()
{
    if (canRedo())
        takeAway();
}
