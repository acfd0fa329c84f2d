#include "BlockTimes.h"
#include "QEffectHeadTailChunk.h"
#include "QTLHeadTailManager.h"
#include "QTLMediaBlockEvent.h"
#include "QTimelinePrivate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "TimelineBatch.h"
#include "TreeRange.h"

#include <QMouseEvent>

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace {

constexpr int kSnapPx = 9;
constexpr int kRefreshIntervalMs = 100;

/// Appends the edges of a block that can snap. False when it cannot be trimmed any further.
bool appendEdges(const QMediaBlockChunk &block, bool selected,
                 QTLMediaBlockEvent::MouseBlockOperate operate, qint64 fixedLength,
                 std::vector<qint64> &times)
{
    const qint64 start = block.getBlockStartTime();
    const qint64 end = endOf(block);
    const bool trimsStart = operate == QTLMediaBlockEvent::OperateTrimStart;
    const bool trimsEnd = operate == QTLMediaBlockEvent::OperateTrimEnd;
    if ((trimsStart && start <= 0) ||
        (trimsEnd && (block.getBlockDuration() <= block.getMinimumDuration() ||
                      (fixedLength > 0 && end >= fixedLength))))
        return false;
    if (!selected || !trimsEnd)
        times.push_back(start);
    if (!selected || !trimsStart)
        times.push_back(end);
    return true;
}

}  // namespace

void QTLMediaBlockEvent::getBlockTimeList(std::vector<qint64> &times, bool selected,
                                          MouseBlockOperate operate) const
{
    for (const QTrackItemChunk *track : m_view->tracksByRow()) {
        for (const QMediaBlockChunk *block : blocksOf(*track)) {
            if (isSelected(*block) == selected &&
                !appendEdges(*block, selected, operate, fixedTimeLenght(), times)) {
                times.clear();
                return;
            }
        }
    }
}

qint64 QTLMediaBlockEvent::fineBlockNearOffest(const std::vector<qint64> &first,
                                               const std::vector<qint64> &second)
{
    if (first.empty() || second.empty())
        return 0;
    // With its place in the list, which decides between equally near times.
    using Place = std::pair<qint64, size_t>;
    std::vector<Place> sorted;
    sorted.reserve(second.size());
    for (size_t i = 0; i < second.size(); ++i)
        sorted.emplace_back(second[i], i);
    std::sort(sorted.begin(), sorted.end());
    const auto firstPlaceFrom = [&sorted](qint64 time) {
        return std::lower_bound(sorted.begin(), sorted.end(), Place(time, 0));
    };

    qint64 best = second.front() - first.front();
    for (const qint64 time : first) {
        const auto after = firstPlaceFrom(time);
        const qint64 right =
            after == sorted.end() ? std::numeric_limits<qint64>::max() : after->first - time;
        const qint64 left = after == sorted.begin() ? std::numeric_limits<qint64>::max()
                                                    : time - std::prev(after)->first;
        if (std::min(left, right) >= std::abs(best))
            continue;
        const bool leftWins =
            left < right || (left == right && firstPlaceFrom(time - left)->second < after->second);
        best = leftWins ? -left : right;
    }
    return best;
}

/// Pulls the dragged edges to the nearest place where others are.
void QTLMediaBlockEvent::blockNearOperate(const QMouseEvent *event, MouseBlockOperate operate)
{
    if (event->modifiers() == Qt::ControlModifier)
        m_ctrlHeld = true;
    if (!m_view->blockMagnetEable() || m_ctrlHeld)
        return;
    std::vector<qint64> edges;
    for (const QMediaBlockChunk *block : m_blocks) {
        if (!appendEdges(*block, true, operate, fixedTimeLenght(), edges))
            return;
    }
    const qint64 offset = fineBlockNearOffest(m_view->getNearPosList(), edges);
    if (offset != 0 && TimelineInfo()->timeConvertVisiblePos(std::abs(offset)) <= kSnapPx)
        blockOffestToTime(offset, operate);
}

void QTLMediaBlockEvent::blockOffestToTime(qint64 offset, MouseBlockOperate operate)
{
    if (operate != OperateMove) {
        for (size_t i = 0; i < m_blocks.size(); ++i) {
            const VXTLMediaTimeInfo times = m_blocks[i]->getCurrtTimeInfo();
            if (operate == OperateTrimStart)
                m_trims[i].moveStart(times, -offset);
            else
                m_trims[i].moveEnd(times, -offset);
        }
        return;
    }
    // What snaps with one edge must not land on a block with the other.
    const QMediaBlockChunk &block = *m_blocks.front();
    const qint64 moved = block.getBlockStartTime() - block.getPressStartTime() - offset;
    const MoveSolver::Move move = m_solver->moveTo(moved);
    if (!move.possible || move.offset != moved)
        return;
    for (QMediaBlockChunk *dragged : m_blocks)
        dragged->setBlockStartTime(dragged->getBlockStartTime() - offset);
}

void QTLMediaBlockEvent::timerEvent(QTimerEvent *event)
{
    if (event->timerId() == m_refreshTimer.timerId()) {
        const HeldGesture::Turn turn(m_gesture);
        const QPoint point = m_view->viewGlobalPos(m_mouse);
        if (point.x() == m_lastPoint.x())
            return;
        m_lastPoint = point;
        updateOperateBlock();
    } else {
        QObject::timerEvent(event);
    }
}

/// False when it runs already.
bool QTLMediaBlockEvent::startRefreshTimer()
{
    if (m_refreshTimer.isActive())
        return false;
    m_refreshTimer.start(kRefreshIntervalMs, this);
    return true;
}

/// Reports what happened since the last time.
void QTLMediaBlockEvent::stopRefreshTimer()
{
    if (!m_refreshTimer.isActive())
        return;
    m_refreshTimer.stop();
    updateOperateBlock();
}

void QTLMediaBlockEvent::updateOperateBlock()
{
    if (m_zone == ZoneHeadEdge || m_zone == ZoneTailEdge) {
        qDebug("headTail Duration change----->%d", int(m_zone));
        std::vector<IBaseChunk *> effects;
        m_view->headTailManager()->getHeadTailSelectList(effects);
        for (IBaseChunk *effect : effects)
            m_view->headTailManager()->headTailkMoveOperated(
                static_cast<QEffectHeadTailChunk *>(effect));
        return;
    }
    const int operate = m_dragFile ? int(BlockMoved) : int(m_zone);
    const TimelineBatch batch(m_trackManager);
    // A receiver may end the gesture, which empties the list.
    for (size_t i = 0; i < m_blocks.size(); ++i) {
        const auto *track = static_cast<const QTrackItemChunk *>(m_blocks[i]->getParent());
        if (!track->isPackedMainTrack())  // packing reports all blocks of the track
            m_trackManager->blockMoveOperated(m_blocks[i], operate);
    }
}
