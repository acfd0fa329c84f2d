#pragma once

#include "VXTLBaseUndoCommand.h"

/// Parent of what is recorded while media is added to a combined block.
class VXTLAddCombinedMediaCommands : public VXTLBaseUndoCommand
{
public:
    explicit VXTLAddCombinedMediaCommands(QUndoCommand *parent = nullptr);

    void redo() override;
};
