#pragma once

#include "VXTLBaseMediaCommand.h"

class QTransitionBlockChunk;

/// The duration of a transition is about to change.
class VXTLTrimTransitionCommand : public VXTLBaseMediaCommand
{
public:
    VXTLTrimTransitionCommand(QVXTimeLineWgt *timeline, QTransitionBlockChunk *transition,
                              qint64 newDuration, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;
};
