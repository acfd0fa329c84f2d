#pragma once

#include "VXTLAddHeadTailCommand.h"

/// A head or tail effect is taken from its block. Made while it is still there.
class VXTLRemoveHeadTailCommand : public VXTLAddHeadTailCommand
{
public:
    VXTLRemoveHeadTailCommand(QVXTimeLineWgt *timeline, QEffectHeadTailChunk *effect,
                              QUndoCommand *parent = nullptr);

    void undo() override { VXTLAddHeadTailCommand::redo(); }
    void redo() override { VXTLAddHeadTailCommand::undo(); }
};
