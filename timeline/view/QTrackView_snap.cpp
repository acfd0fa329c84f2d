#include "BlockTimes.h"
#include "QAuxiliaryLineDelegate.h"
#include "QEffectController.h"
#include "QEffectHeadTailChunk.h"
#include "QTLMediaBlockEvent.h"
#include "QTLMediaSignEventFilter.h"
#include "QTLPlayControl.h"
#include "QTimeSignInfo.h"
#include "QTimeSignView.h"
#include "QTimelinePrivate.h"
#include "QTrackItemChunk.h"
#include "QTrackView.h"
#include "TreeRange.h"

#include <utility>

void QTrackView::saveBlockPressPos(bool saveUndo)
{
    m_nearPositions.assign(1, 0);
    int row = -1;
    for (const QTrackItemChunk *track : tracksByRow()) {
        ++row;
        const bool snaps = track->trackIsVisible() || m_trackOperateMode == EditAllTracks;
        for (QMediaBlockChunk *block : blocksOf(*track)) {
            if (isSelected(*block)) {
                if (saveUndo) {
                    block->savePressUndoRow(row);
                    block->savePressUndoValue();
                }
                block->savePressValue();
            } else {
                if (snaps) {
                    m_nearPositions.push_back(block->getBlockStartTime());
                    m_nearPositions.push_back(endOf(*block));
                }
                QTLMediaSignEventFilter::getMediaValidSignTime(block, m_nearPositions);
            }
            saveEffectPressValues(*block);
        }
    }
    if (m_playControl && m_playControl->playEnable())
        m_nearPositions.push_back(m_playControl->playTime());
    if (m_timeSigns)
        m_timeSigns->getAllNearSignPos(m_nearPositions);
}

void QTrackView::saveEffectPressValues(const QMediaBlockChunk &block)
{
    const QEffectController *effects = block.effectControllerIfAny();
    if (!effects)
        return;
    for (const bool head : {true, false}) {
        QEffectHeadTailChunk *effect = effects->getHeadTail(head);
        if (effect && isSelected(*effect))
            effect->savePressValue();
    }
}

void QTrackView::getAllMediaTimeList(std::vector<qint64> &times) const
{
    const auto everyEdge = QTLMediaBlockEvent::MouseBlockOperate(0);
    m_blockEvent->getBlockTimeList(times, true, everyEdge);
    m_blockEvent->getBlockTimeList(times, false, everyEdge);
}

qint64 QTrackView::fineBlockNearOffest(std::vector<qint64> &from, std::vector<qint64> &to) const
{
    return m_blockEvent->fineBlockNearOffest(from, to);
}

/// Gives the overlay the lines through edges that lie on one another while something is dragged.
void QTrackView::drawBlockNearLine()
{
    if (!m_nearLines)
        return;
    m_nearLines->clearNearLine();
    const bool moving = m_blockEvent->getBlockMoveState() != 0 || m_draggingBlocks;
    if (moving && m_blockMagnet && !m_ctrlHeld) {
        const int left = hScrollValue();
        int row = -1;
        for (const QTrackItemChunk *track : tracksByRow()) {
            ++row;
            if (track->getCheckCount() == 0)
                continue;
            std::pair<int, int> last{-1, -1};  // zoomed out, many blocks lie on the same pixels
            for (const QMediaBlockChunk *block :
                 blocksBetween(*track, left, left + viewport()->width())) {
                if (!isSelected(*block))
                    continue;
                const int x = block->getVisibleStartX(TimelineInfo(), false);
                const std::pair<int, int> edges(x,
                                                x + block->getVisibleLength(TimelineInfo(), false));
                if (edges != std::exchange(last, edges))
                    findDrawBearLine(row, edges.first, edges.second);
            }
        }
    }
    if (m_timeSigns)
        m_timeSigns->updateNearLine(m_nearLines);
    m_mediaSignFilter->updateNearLine(m_nearLines);
    m_nearLines->nearLineRefresh();
}

/// Adds a line at each end of a dragged block, `left` and `right`, that something else shares.
void QTrackView::findDrawBearLine(int row, int left, int right)
{
    const QTimelinePrivate *scale = TimelineInfo();
    int otherRow = -1;
    for (const QTrackItemChunk *track : tracksByRow()) {
        ++otherRow;
        if (!track->trackIsVisible() && m_trackOperateMode == EditVisibleTracks)
            continue;
        const bool besides = otherRow == row && m_blockOperateMode != OperateCopies;
        for (const int x : {left, right}) {
            for (QMediaBlockChunk *block : blocksBetween(*track, x - 1, x)) {
                if (isSelected(*block))
                    continue;
                const int start = block->getVisibleStartX(scale, false);
                const int end = start + block->getVisibleLength(scale, false);
                // Blocks on one track can only touch from outside.
                if ((end == x && !(besides && x == right)) ||
                    (start == x && !(besides && x == left)))
                    m_nearLines->addNearLine(x);
                std::vector<qint64> signs;
                QTLMediaSignEventFilter::getMediaValidSignTime(block, signs);
                for (const qint64 time : signs) {
                    if (scale->timeConvertVisiblePos(time) == x)
                        m_nearLines->addNearLine(x);
                }
            }
        }
    }
    for (int i = 0; m_timeSigns && m_timeSigns->isVisible() && i < m_timeSigns->count(); ++i) {
        const int x = scale->timeConvertVisiblePos(m_timeSigns->at(i)->time);
        if (x == left || x == right)
            m_nearLines->addNearLine(x);
    }
}
