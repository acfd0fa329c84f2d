#include "VXTLSetMediaTimeCommand.h"

#include "QMediaBlockChunk.h"

VXTLSetMediaTimeCommand::VXTLSetMediaTimeCommand(QVXTimeLineWgt *timeline, QMediaBlockChunk *block,
                                                 const VXTLMediaTimeInfo &after, int operate,
                                                 QUndoCommand *parent)
    : VXTLMediaTimeChangeCommand(timeline, block,
                                 block ? block->getCurrtTimeInfo() : VXTLMediaTimeInfo(), after,
                                 operate, parent)
{
}
