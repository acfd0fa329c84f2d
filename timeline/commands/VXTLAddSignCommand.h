#pragma once

#include "VXTLBaseSignCommand.h"

/// A marker was added.
class VXTLAddSignCommand : public VXTLBaseSignCommand
{
public:
    using VXTLBaseSignCommand::VXTLBaseSignCommand;

    void undo() override;
    void redo() override;
};
