#pragma once

#include "VXTLBaseMediaCommand.h"

class QTransitionBlockChunk;

/// A transition is removed from its side of a bridge.
class VXTLBridgeRemoveTransCommand : public VXTLBaseMediaCommand
{
public:
    VXTLBridgeRemoveTransCommand(QVXTimeLineWgt *timeline, QTransitionBlockChunk *transition,
                                 bool select, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;
};
