#include "VXTLTrimTransitionCommand.h"

VXTLTrimTransitionCommand::VXTLTrimTransitionCommand(QVXTimeLineWgt *timeline,
                                                     QTransitionBlockChunk *, qint64,
                                                     QUndoCommand *parent)
    : VXTLBaseMediaCommand(timeline, parent)
{
}

void VXTLTrimTransitionCommand::undo() {}

void VXTLTrimTransitionCommand::redo() {}
