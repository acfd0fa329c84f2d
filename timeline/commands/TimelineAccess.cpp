#include "TimelineAccess.h"

#include "QMediaBlockChunk.h"
#include "QTLTransitionEventFilter.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"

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

void TimelineAccess::deselectAll(const QVXTimeLineWgt &timeline)
{
    QTrackView *view = timeline.trackViewView();
    view->deSelectAllBlock();
    if (view->transitionFilter())
        view->transitionFilter()->deSelectAllBlock();
}
