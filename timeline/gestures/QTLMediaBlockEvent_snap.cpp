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
#include <QScrollBar>

#include <algorithm>
#include <cstdlib>
#include <limits>

namespace {

constexpr int s_snapPx = 9;
constexpr int s_refreshIntervalMs = 100;

constexpr int s_scrollIntervalMs = 100;
constexpr int s_slowScrollPx = 7;  // outside of the viewport
constexpr int s_scrollXPx = 20;
constexpr int s_scrollYPx = 4;
constexpr int s_shrinkPx = 10;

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
void QTLMediaBlockEvent::blockNearOperate(const QMouseEvent &event, MouseBlockOperate operate)
{
    if (event.modifiers() == Qt::ControlModifier)
        m_ctrlHeld = true;
    if (!m_view->blockMagnetEable() || m_ctrlHeld)
        return;
    std::vector<qint64> edges;
    for (const QMediaBlockChunk *block : m_blocks) {
        if (!appendEdges(*block, true, operate, fixedTimeLenght(), edges))
            return;
    }
    const qint64 offset = fineBlockNearOffest(m_view->getNearPosList(), edges);
    if (offset != 0 && TimelineInfo()->timeConvertVisiblePos(std::abs(offset)) <= s_snapPx)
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
    if (event->timerId() == m_scrollTimer.timerId()) {
        scrollGesture();
    } else if (event->timerId() == m_refreshTimer.timerId()) {
        const QPoint point = m_view->viewGlobalPos(viewport()->mapFromGlobal(QCursor::pos()));
        if (point.x() == m_lastPoint.x())
            return;
        m_lastPoint = point;
        updateOperateBlock();
    } else {
        QObject::timerEvent(event);
    }
}

void QTLMediaBlockEvent::updateTimers(const QPoint &position)
{
    if (viewport()->rect().contains(position))
        m_scrollTimer.stop();
    else if (!m_scrollTimer.isActive())
        m_scrollTimer.start(s_scrollIntervalMs, this);
    startRefreshTimer();
}

/// Goes on with the gesture while the mouse rests outside of the viewport and the tracks scroll
/// below it, the faster the further away it is.
void QTLMediaBlockEvent::scrollGesture()
{
    const QPoint global = QCursor::pos();
    const QPoint mouse = viewport()->mapFromGlobal(global);
    QMouseEvent move(QEvent::MouseMove, mouse, viewport()->window()->mapFromGlobal(global), global,
                     Qt::LeftButton, Qt::LeftButton, Qt::NoModifier);
    mouseMoveEvent(&move);
    if (!m_scrollTimer.isActive())
        return;  // the mouse is back inside, or the gesture is over

    const int right = viewport()->width() - 1;
    const int bottom = viewport()->height() - 1;
    const int outsideX = qMax(mouse.x(), right - mouse.x()) - right - 1;
    const int outsideY = qMax(mouse.y(), bottom - mouse.y()) - bottom - 1;
    const int distance = qMax(qMax(outsideX, outsideY), s_slowScrollPx);
    m_scrollTimer.start(
        s_scrollIntervalMs * s_slowScrollPx * s_slowScrollPx / (distance * distance), this);
    if (outsideY > 0) {
        const bool up = mouse.y() < bottom / 2;
        verticalScrollBar()->setValue(verticalScrollBar()->value() +
                                      (up ? -s_scrollYPx : s_scrollYPx));
    }
    if (outsideX > 0)
        scrollSideways(mouse.x() < right / 2);
}

void QTLMediaBlockEvent::scrollSideways(bool left)
{
    if (!left) {
        m_view->resizeMaxWidth();
    } else if (m_view->moveAutoResizeEnabled()) {
        // The room that dragging to the right made behind the last block goes first.
        const int width = m_view->horizontalSection() - s_shrinkPx;
        if (width >= m_view->clacMaxBlackWidth()) {
            m_view->horizontalResizeSection(width);
            return;
        }
    }
    viewHScrollBar()->setValue(viewHScrollBar()->value() + (left ? -s_scrollXPx : s_scrollXPx));
}

/// False when it runs already.
bool QTLMediaBlockEvent::startRefreshTimer()
{
    if (m_refreshTimer.isActive())
        return false;
    m_refreshTimer.start(s_refreshIntervalMs, this);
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
        const bool isPacked = track->getIsMainTrack() && (track->getMainTrackAttribute() & 2) != 0;
        if (!isPacked)  // packing reports all blocks of the track
            m_trackManager->blockMoveOperated(m_blocks[i], operate);
    }
}
