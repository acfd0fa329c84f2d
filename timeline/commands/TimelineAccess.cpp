#include "TimelineAccess.h"

#include "QBaseUndoCommands.h"
#include "QMediaBlockChunk.h"
#include "QTLTransitionEventFilter.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "TreeRange.h"

int TimelineAccess::rowOf(const QVXTimeLineWgt *timeline, const QTreeNode *track)
{
    // Only tracks of the manager are searched for, whatever node is given.
    return timeline && track
               ? timeline->trackManager(false)->indexOf(static_cast<const QTrackItemChunk *>(track))
               : -1;
}

int TimelineAccess::rowOfBlock(const QVXTimeLineWgt *timeline, const QMediaBlockChunk *block)
{
    return block ? rowOf(timeline, block->getParent()) : -1;
}

QTrackItemChunk *TimelineAccess::trackAt(const QVXTimeLineWgt *timeline, int row)
{
    return timeline ? timeline->trackItemChunkAt(timeline->sourceToSortIndex(row)) : nullptr;
}

QMediaBlockChunk *TimelineAccess::blockOf(const QVXTimeLineWgt *timeline,
                                          const VXTLMediaChunkInfo &info)
{
    if (!timeline)
        return nullptr;
    QMediaBlockChunk *inPlace = QBaseUndoCommands::findMedia(timeline, info);
    if (inPlace && inPlace->identity() == info.identity)
        return inPlace;
    const QTrackItemChunk *noted = trackAt(timeline, info.trackIndex);
    if (QMediaBlockChunk *block = noted ? noted->blockWithIdentity(info.identity) : nullptr)
        return block;
    for (const QTrackItemChunk *track : tracksOf(*timeline->trackManager(false)->trackChunks())) {
        if (QMediaBlockChunk *block =
                track == noted ? nullptr : track->blockWithIdentity(info.identity))
            return block;
    }
    return inPlace;
}

QMediaBlockChunk *TimelineAccess::blockOf(const QVXTimeLineWgt *timeline,
                                          const VXTLMediaChunkInfo &info, qint64 duration)
{
    QMediaBlockChunk *block = blockOf(timeline, info);
    if (!block || block->identity() == info.identity)
        return block;
    const QTrackItemChunk *track = trackAt(timeline, info.trackIndex);
    return track->timeIndex().findBlock(info.blockStart, duration, info.identity);
}

QTLTransitionEventFilter &TimelineAccess::transitionFilter(const QVXTimeLineWgt &timeline)
{
    return *timeline.trackViewView()->transitionFilter();
}

void TimelineAccess::deselectAll(const QVXTimeLineWgt &timeline)
{
    timeline.trackViewView()->deSelectAllBlock();
    transitionFilter(timeline).deSelectAllBlock();
}
