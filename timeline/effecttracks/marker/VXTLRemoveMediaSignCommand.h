#pragma once

#include "VXTLAddMediaSignCommand.h"

/// A marker was removed from a block, or is about to be.
class VXTLRemoveMediaSignCommand : public VXTLAddMediaSignCommand
{
public:
    using VXTLAddMediaSignCommand::VXTLAddMediaSignCommand;

    void undo() override;
    void redo() override;
};
