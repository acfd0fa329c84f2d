#pragma once

#include "TransitionRecord.h"
#include "VXTLBaseMediaCommand.h"

/// The duration of a transition is about to change, and with it that of its partner.
class VXTLTrimTransitionCommand : public VXTLBaseMediaCommand
{
public:
    VXTLTrimTransitionCommand(QVXTimeLineWgt *timeline, QTransitionBlockChunk *transition,
                              qint64 newDuration, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

protected:
    TransitionRecord m_before;
    qint64 m_newDuration;
    int m_checkAfter;  // of the bridge; undo always selects it
};
