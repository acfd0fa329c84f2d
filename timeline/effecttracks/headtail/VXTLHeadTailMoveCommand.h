#pragma once

#include "VXTLBaseMediaCommand.h"

#include <vector>

class QEffectHeadTailChunk;

/// Head and tail effects that a gesture resized. Those with the same gesture id merge into one.
class VXTLHeadTailMoveCommand : public VXTLBaseMediaCommand
{
public:
    VXTLHeadTailMoveCommand(QVXTimeLineWgt *timeline,
                            const std::vector<QEffectHeadTailChunk *> &effects,
                            unsigned int gestureId, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;
    int id() const override;

private:
    int m_gestureId;
};
