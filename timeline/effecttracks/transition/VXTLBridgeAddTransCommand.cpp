#include "VXTLBridgeAddTransCommand.h"

VXTLBridgeAddTransCommand::VXTLBridgeAddTransCommand(QVXTimeLineWgt *timeline,
                                                     QTransitionBridgeChunk *,
                                                     QTransitionBlockChunk *, bool,
                                                     QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
{
}

void VXTLBridgeAddTransCommand::undo() {}

void VXTLBridgeAddTransCommand::redo() {}
