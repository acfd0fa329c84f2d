#pragma once

#include "KeyframeRecord.h"
#include "VXTLBaseMediaSignCommand.h"

/// A key frame was added to a block.
class VXTLAddKeyframeCommand : public VXTLBaseMediaSignCommand
{
public:
    VXTLAddKeyframeCommand(QVXTimeLineWgt *timeline, const QMediaBlockChunk *block,
                           const QKeyframeChunk *keyframe, QUndoCommand *parent);

    void undo() override;
    void redo() override;

private:
    KeyframeRecord m_record;
};
