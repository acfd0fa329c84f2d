#pragma once

#include "QBaseUndoCommands.h"
#include "QMediaBlockChunk.h"
#include "QTLAudioEventFilter.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"
#include "UndoPause.h"
#include "VXTLBaseMediaCommand.h"

/// Base of the commands for one value of a block's sound, which has changed. They replay it through
/// the audio filter; for a block without a track they do nothing.
template <class Value>
class AudioValueCommand : public VXTLBaseMediaCommand
{
public:
    AudioValueCommand(QVXTimeLineWgt *timeline, const QMediaBlockChunk *block, Value before,
                      Value after, QUndoCommand *parent = nullptr)
        : VXTLBaseMediaCommand(block && block->getParent() ? timeline : nullptr, parent)
        , m_block(QBaseUndoCommands::mediaInfo(timeline, block))
        , m_before(before)
        , m_after(after)
    {
    }

    void undo() override { replay(m_before); }
    void redo() override
    {
        if (canRedo())
            replay(m_after);
    }

protected:
    virtual void apply(QTLAudioEventFilter &filter, QMediaBlockChunk *block, Value value) const = 0;

private:
    void replay(Value value) const
    {
        QMediaBlockChunk *block = TimelineAccess::blockOf(timeline(), m_block);
        if (!block)
            return;
        const UndoPause pause(timeline()->undoManager());
        apply(*timeline()->trackViewView()->audioFilter(), block, value);
    }

    VXTLMediaChunkInfo m_block;
    Value m_before;
    Value m_after;
};
