#pragma once

#include "VXTLBaseUndoCommand.h"

/// Parent of what the end of a drag in copy mode records.
class VXTLMediaMoveRelaseCommands : public VXTLBaseUndoCommand
{
public:
    explicit VXTLMediaMoveRelaseCommands(QUndoCommand *parent = nullptr);

    void redo() override;
};
