#pragma once

#include "SpeedCommandBlock.h"
#include "TLMediaMultiSpeed.h"
#include "VXTLBaseUndoCommand.h"

/// The speed sections of a block, and with them its times, are about to change.
class VXTLMediaAddMultiSpeedCommands : public VXTLBaseUndoCommand
{
public:
    VXTLMediaAddMultiSpeedCommands(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                                   const TLMediaMultiSpeed &after, QUndoCommand *parent = nullptr);

    void undo() override;
    void redo() override;

protected:
    void setBefore(const TLMediaMultiSpeed &before) { m_before = before; }

private:
    SpeedCommandBlock m_block;
    TLMediaMultiSpeed m_before;
    TLMediaMultiSpeed m_after;
};
