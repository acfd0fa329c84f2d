#include "QBaseUndoCommands.h"

#include "QMediaBlockChunk.h"
#include "TimelineAccess.h"
#include "VXTLBaseMediaCommand.h"

#include <QDateTime>

QBaseUndoCommands::QBaseUndoCommands(QUndoCommand *parent)
    : VXTLBaseUndoCommand(parent)
{
}

qint64 QBaseUndoCommands::createOperateId()
{
    return QDateTime::currentMSecsSinceEpoch();
}

VXTLMediaChunkInfo QBaseUndoCommands::mediaInfo(const QVXTimeLineWgt *timeline,
                                                const QMediaBlockChunk *block)
{
    if (!timeline || !block)
        return {};
    return {TimelineAccess::rowOfBlock(timeline, block), block->getBlockStartTime(),
            block->identity()};
}

QMediaBlockChunk *QBaseUndoCommands::findMedia(const QVXTimeLineWgt *timeline,
                                               const VXTLMediaChunkInfo &info)
{
    return VXTLBaseMediaCommand::findMedia(TimelineAccess::trackAt(timeline, info.trackIndex),
                                           info.blockStart, info.identity);
}
