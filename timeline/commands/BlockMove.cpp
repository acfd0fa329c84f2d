#include "BlockMove.h"

#include "QMediaBlockChunk.h"
#include "QTrackItemChunk.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "QVXTimeLineWgt.h"
#include "TimelineAccess.h"
#include "TreeRange.h"

#include <algorithm>

bool BlockMove::applyAll(const std::vector<BlockMove> &moves, const QVXTimeLineWgt &timeline,
                         bool forward, int operate)
{
    // Blocks of equal length that moved by that length lie where others began, so all must be found
    // before the first one moves.
    std::vector<QMediaBlockChunk *> blocks;
    for (const BlockMove &move : moves) {
        QMediaBlockChunk *block = move.find(timeline, forward, blocks);
        if (!block)
            break;
        blocks.push_back(block);
    }
    for (size_t i = 0; i < blocks.size(); ++i)
        moves[i].apply(timeline, blocks[i], forward, operate);
    return blocks.size() == moves.size();
}

QMediaBlockChunk *BlockMove::find(const QVXTimeLineWgt &timeline, bool forward,
                                  const std::vector<QMediaBlockChunk *> &taken) const
{
    const TLMediaTimeRect &from = forward ? before : after;
    QTrackItemChunk *track = TimelineAccess::trackAt(&timeline, from.row);
    if (!track)
        return nullptr;
    const auto [start, duration] = std::pair(from.timeInfo.start, from.timeInfo.duration);
    QMediaBlockChunk *block = track->timeIndex().findBlock(start, duration, identity);
    if (!block || block->identity() == identity)
        return block;
    // Not the same block, but one that looks like it. It may stand for one record only.
    for (QMediaBlockChunk *other : blocksOf(*track)) {
        if (other->getBlockStartTime() == start && other->getBlockDuration() == duration &&
            std::find(taken.begin(), taken.end(), other) == taken.end())
            return other;
    }
    return nullptr;
}

void BlockMove::apply(const QVXTimeLineWgt &timeline, QMediaBlockChunk *block, bool forward,
                      int operate) const
{
    const TLMediaTimeRect &to = forward ? after : before;
    QTrackItemChunk *track = TimelineAccess::trackAt(&timeline, to.row);
    if (track && track != block->getParent()) {
        QTrackManager *tracks = timeline.trackManager(false);
        tracks->removeBlockChunk(static_cast<QTrackItemChunk *>(block->getParent()), block, false);
        tracks->addTrackBlockChunk(track, block);
    }
    block->SetCheck(check);
    timeline.trackViewView()->refreshMediaTimeInfo(&to.timeInfo, block, operate);
}
