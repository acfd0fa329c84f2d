#pragma once

#include "HeadTailPlace.h"
#include "VXTLBaseMediaCommand.h"

#include <memory>

/// A head or tail effect was put on a block. Made when it is there.
class VXTLAddHeadTailCommand : public VXTLBaseMediaCommand
{
public:
    VXTLAddHeadTailCommand(QVXTimeLineWgt *timeline, QEffectHeadTailChunk *effect,
                           QUndoCommand *parent = nullptr);
    ~VXTLAddHeadTailCommand() override;

    // Whichever comes first is skipped, so that the removal can use them the other way round.
    void undo() override;
    void redo() override;

private:
    HeadTailPlace m_place;
    std::unique_ptr<QEffectHeadTailChunk> m_copy;  // null when the place is not valid
};
