#pragma once

#include "BridgeRecord.h"
#include "VXTLBaseMediaCommand.h"

/// A bridge is about to be deleted, with its transitions; `disconnected` when its blocks came
/// apart.
class VXTLRemoveTransitionCommand : public VXTLBaseMediaCommand
{
public:
    VXTLRemoveTransitionCommand(QVXTimeLineWgt *timeline, QTransitionBridgeChunk *bridge,
                                bool disconnected, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    BridgeRecord m_record;
};
