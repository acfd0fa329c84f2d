#pragma once

#include "VXTLTrimTransitionCommand.h"

/// A transition was resized with the mouse, from the press to now. One is pushed for each move;
/// those with the same gesture id merge into one.
class VXTLMoveTransitionCommand : public VXTLTrimTransitionCommand
{
public:
    VXTLMoveTransitionCommand(QVXTimeLineWgt *timeline, QTransitionBlockChunk *transition,
                              qint64 oldDuration, qint64 newDuration, int gestureId,
                              QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;
    int id() const override { return m_gestureId; }
    bool mergeWith(const QUndoCommand *other) override;

private:
    int m_gestureId;
};
