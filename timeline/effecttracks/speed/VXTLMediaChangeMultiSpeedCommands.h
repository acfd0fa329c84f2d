#pragma once

#include "VXTLMediaAddMultiSpeedCommands.h"

/// The speed sections of a block, and with them its times, have changed.
class VXTLMediaChangeMultiSpeedCommands : public VXTLMediaAddMultiSpeedCommands
{
public:
    VXTLMediaChangeMultiSpeedCommands(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                                      const TLMediaMultiSpeed &before,
                                      const TLMediaMultiSpeed &after,
                                      QUndoCommand *parent = nullptr);
};
