#include "VXTLBridgeRemoveTransCommand.h"

VXTLBridgeRemoveTransCommand::VXTLBridgeRemoveTransCommand(QVXTimeLineWgt *timeline,
                                                           QTransitionBlockChunk *, bool,
                                                           QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
{
}

void VXTLBridgeRemoveTransCommand::undo() {}

void VXTLBridgeRemoveTransCommand::redo() {}
