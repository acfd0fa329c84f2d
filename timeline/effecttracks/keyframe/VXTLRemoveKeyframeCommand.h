#pragma once

#include "KeyframeRecord.h"
#include "VXTLBaseMediaSignCommand.h"

/// A key frame was removed from a block, or is about to be.
class VXTLRemoveKeyframeCommand : public VXTLBaseMediaSignCommand
{
public:
    VXTLRemoveKeyframeCommand(QVXTimeLineWgt *timeline, const QMediaBlockChunk *block,
                              const QKeyframeChunk *keyframe, QUndoCommand *parent);

    void undo() override;
    void redo() override;

private:
    KeyframeRecord m_record;
};
