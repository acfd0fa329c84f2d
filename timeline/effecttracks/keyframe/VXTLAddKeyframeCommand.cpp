#include "VXTLAddKeyframeCommand.h"

VXTLAddKeyframeCommand::VXTLAddKeyframeCommand(QVXTimeLineWgt *timeline,
                                               const QMediaBlockChunk *block,
                                               const QKeyframeChunk *keyframe, QUndoCommand *parent)
    : VXTLBaseMediaSignCommand(timeline, block, parent)
    , m_record(keyframe)
{
}

void VXTLAddKeyframeCommand::undo()
{
    replay([this](QTrackView &view, QMediaBlockChunk *block) { m_record.takeAway(view, block); });
}

void VXTLAddKeyframeCommand::redo()
{
    if (canRedo())
        replay(
            [this](QTrackView &view, QMediaBlockChunk *block) { m_record.putBack(view, block); });
}
