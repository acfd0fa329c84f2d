#pragma once

#include "SpeedCommandBlock.h"
#include "TLMediaTimeSpeed.h"
#include "VXTLBaseUndoCommand.h"

/// The speed of a block, and with it its times, is about to change.
class VXTLMediaSpeedCommands : public VXTLBaseUndoCommand
{
public:
    VXTLMediaSpeedCommands(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                           const TLMediaTimeSpeed &after, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

private:
    /// False when no block has the times that the step begins with.
    bool change(bool forward) const;

    SpeedCommandBlock m_block;
    TLMediaTimeSpeed m_before;
    TLMediaTimeSpeed m_after;
};
