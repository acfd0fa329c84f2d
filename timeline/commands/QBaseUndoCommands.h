#pragma once

#include "VXTLBaseUndoCommand.h"

class QMediaBlockChunk;
class QVXTimeLineWgt;

/// Where a block lies on the timeline; by this a command finds it again.
struct VXTLMediaChunkInfo
{
    int trackIndex = -1;    // source row
    qint64 blockStart = 0;  // microseconds
    quint64 identity = 0;   // decides between blocks with equal starts
};

/// Base of the commands that change the subtitle line of a block.
class QBaseUndoCommands : public VXTLBaseUndoCommand
{
public:
    explicit QBaseUndoCommands(QUndoCommand *parent = nullptr);

    /// Now, in milliseconds since the epoch. Commands of one gesture share it and merge.
    static qint64 createOperateId();

    static VXTLMediaChunkInfo mediaInfo(const QVXTimeLineWgt *timeline,
                                        const QMediaBlockChunk *block);
    /// Null when no block of that track starts at that time any more.
    static QMediaBlockChunk *findMedia(const QVXTimeLineWgt *timeline,
                                       const VXTLMediaChunkInfo &info);
};
