#pragma once

#include "BridgeRecord.h"
#include "VXTLBaseMediaCommand.h"

/// A transition is about to be removed from its side of a bridge.
class VXTLBridgeRemoveTransCommand : public VXTLBaseMediaCommand
{
public:
    VXTLBridgeRemoveTransCommand(QVXTimeLineWgt *timeline, QTransitionBlockChunk *transition,
                                 bool select, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    BridgeRecord m_record;
    bool m_head;
    bool m_select;
};
