#pragma once

#include "BridgeRecord.h"
#include "VXTLBaseMediaCommand.h"

/// A transition lies on its block and is about to become one side of a bridge.
class VXTLBridgeAddTransCommand : public VXTLBaseMediaCommand
{
public:
    VXTLBridgeAddTransCommand(QVXTimeLineWgt *timeline, QTransitionBridgeChunk *bridge,
                              QTransitionBlockChunk *transition, bool select,
                              QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    BridgeRecord m_record;
    bool m_head;
    bool m_select;
};
