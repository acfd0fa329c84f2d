#pragma once

#include "VXTLBaseSignCommand.h"

/// A marker was removed, or is about to be.
class VXTLRemoveSignCommand : public VXTLBaseSignCommand
{
public:
    using VXTLBaseSignCommand::VXTLBaseSignCommand;

    void undo() override;
    void redo() override;
};
