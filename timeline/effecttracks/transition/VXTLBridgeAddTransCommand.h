#pragma once

#include "VXTLBaseMediaCommand.h"

class QTransitionBlockChunk;
class QTransitionBridgeChunk;

/// A transition was added to one side of a bridge.
class VXTLBridgeAddTransCommand : public VXTLBaseMediaCommand
{
public:
    VXTLBridgeAddTransCommand(QVXTimeLineWgt *timeline, QTransitionBridgeChunk *bridge,
                              QTransitionBlockChunk *transition, bool select,
                              QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;
};
