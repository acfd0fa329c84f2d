#include "VXTLAddSignCommand.h"

void VXTLAddSignCommand::undo()
{
    takeAway();
}

void VXTLAddSignCommand::redo()
{
    if (canRedo())
        putBack();
}
