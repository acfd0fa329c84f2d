#include "VXTLRemoveKeyframeCommand.h"

VXTLRemoveKeyframeCommand::VXTLRemoveKeyframeCommand(QVXTimeLineWgt *timeline,
                                                     const QMediaBlockChunk *block,
                                                     const QKeyframeChunk *keyframe,
                                                     QUndoCommand *parent)
    : VXTLBaseMediaSignCommand(timeline, block, parent)
    , m_record(keyframe)
{
}

void VXTLRemoveKeyframeCommand::undo()
{
    replay([this](QTrackView &view, QMediaBlockChunk *block) { m_record.putBack(view, block); });
}

void VXTLRemoveKeyframeCommand::redo()
{
    if (canRedo())
        replay(
            [this](QTrackView &view, QMediaBlockChunk *block) { m_record.takeAway(view, block); });
}
