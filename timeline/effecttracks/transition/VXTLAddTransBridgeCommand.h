#pragma once

#include "BridgeRecord.h"
#include "VXTLBaseMediaCommand.h"

/// A bridge was added, with its transitions.
class VXTLAddTransBridgeCommand : public VXTLBaseMediaCommand
{
public:
    VXTLAddTransBridgeCommand(QVXTimeLineWgt *timeline, QTransitionBridgeChunk *bridge,
                              QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    BridgeRecord m_record;
};
