#pragma once

#include "TransitionRecord.h"
#include "VXTLBaseMediaCommand.h"

class QTransitionBridgeChunk;

/// A bridge was selected or deselected.
class VXTLSetTransBridgeCheckCommand : public VXTLBaseMediaCommand
{
public:
    VXTLSetTransBridgeCheckCommand(QVXTimeLineWgt *timeline, QTransitionBridgeChunk *bridge,
                                   bool select, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    TransitionRecord m_side;
    bool m_select;
};
