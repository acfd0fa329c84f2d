#pragma once

#include "VXTLMediaTimeChangeCommand.h"

/// The times of a block are about to change: made before the new ones are written into it.
class VXTLSetMediaTimeCommand : public VXTLMediaTimeChangeCommand
{
public:
    VXTLSetMediaTimeCommand(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                            const VXTLMediaTimeInfo &after, int operate,
                            QUndoCommand *parent = nullptr);
};
