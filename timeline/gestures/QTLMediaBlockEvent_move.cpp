#include "BlockTimes.h"
#include "QEffectHeadTailChunk.h"
#include "QTLHeadTailEventFilter.h"
#include "QTLHeadTailManager.h"
#include "QTLMediaBlockEvent.h"
#include "QTimelinePrivate.h"
#include "QTrackManager.h"
#include "QTrackView.h"
#include "TimelineBatch.h"
#include "TreeRange.h"

#include <QMouseEvent>

#include <algorithm>

namespace {

std::vector<QMediaBlockChunk *> selectedBlocks(const QTrackItemChunk &track)
{
    std::vector<QMediaBlockChunk *> blocks;
    if (track.getCheckCount() == 0)
        return blocks;
    for (QMediaBlockChunk *block : blocksOf(track)) {
        if (isSelected(*block))
            blocks.push_back(block);
    }
    return blocks;
}

}  // namespace

/// How far the mouse is from where it was pressed.
qint64 QTLMediaBlockEvent::timeOffset(const QPoint &position) const
{
    return m_pressPoint.timeTo(contentX(position));
}

/// How far down the row of a point is from the one that was pressed; 0 beside all rows.
int QTLMediaBlockEvent::rowsFromPress(const QPoint &position) const
{
    const QModelIndex row = indexAt(QPoint(0, position.y()));
    return row.isValid() && m_pressIndex.isValid() ? row.row() - m_pressIndex.row() : 0;
}

bool QTLMediaBlockEvent::mouseMoveEvent(QMouseEvent *event)
{
    if (!event->buttons().testFlag(Qt::LeftButton))
        m_gesture.finish();  // something in the middle has taken the release
    if (!m_gesture.isHeld()) {
        updateCursor(*event);
        return false;
    }
    const HeldGesture::Turn turn(m_gesture);
    // Up and down only the way to another row counts.
    const bool changesRow = m_zone == ZoneBody && rowsFromPress(event->pos()) != 0;
    if (!m_dragStart.isReached(*event, changesRow ? Qt::Horizontal | Qt::Vertical : Qt::Horizontal))
        return true;
    m_mouseOperating = true;
    m_mouse = event->pos();
    moveGesture(event);
    m_scroller.follow(event->pos());
    startRefreshTimer();
    m_trackManager->trackOpeateChange();
    return true;
}

void QTLMediaBlockEvent::moveGesture(const QMouseEvent *event)
{
    switch (m_zone) {
    case ZoneNone:
        return;
    case ZoneLeftEdge:
        mouseGlobalMoveLeftBlockEvent(event);
        break;
    case ZoneRightEdge:
        mouseGlobalMoveRightBlockEvent(event);
        break;
    case ZoneBody:
        moveSelection(event);
        return;
    case ZoneHeadEdge:
    case ZoneTailEdge:
        mouseGlobalMoveResizeTranEvent(event);
        break;
    }
    showBlockInfo();
    updataMoveCommands();
}

void QTLMediaBlockEvent::moveSelection(const QMouseEvent *event)
{
    if (m_pressedEffect) {
        // Only now is it clear that the block below the effect is meant.
        const bool ctrl = event->modifiers() == Qt::ControlModifier;
        m_ctrlHeld |= ctrl;
        mousePressBlockCheckChange(ctrl, m_pressedBlock);
        initBlockPressOperate(m_pressPoint.point() - m_view->viewGlobalPos(QPoint()));
    }
    startMoveChunkInit();
    mouseGlobalMoveBlockEvent(event);
    if (m_view->blockOperateMode() == QTrackView::OperateBlocks)
        updataMoveCommands();
}

/// Before each step of a trim; the limits of the blocks are found at the first.
void QTLMediaBlockEvent::startTrim()
{
    emit m_view->emitStartResize();
    if (!m_trims.empty())
        return;
    m_trims.reserve(m_blocks.size());
    for (QMediaBlockChunk *block : m_blocks)
        m_trims.emplace_back(block, *m_view, true);
}

void QTLMediaBlockEvent::mouseGlobalMoveLeftBlockEvent(const QMouseEvent *event)
{
    startTrim();
    const qint64 change = timeOffset(event->pos());
    for (size_t i = 0; i < m_blocks.size(); ++i)
        m_trims[i].moveStart(m_blocks[i]->getPressTimes(), change);
    blockNearOperate(event, OperateTrimStart);
    update();
}

void QTLMediaBlockEvent::mouseGlobalMoveRightBlockEvent(const QMouseEvent *event)
{
    startTrim();
    const qint64 change = timeOffset(event->pos());
    for (size_t i = 0; i < m_blocks.size(); ++i)
        m_trims[i].moveEnd(m_blocks[i]->getPressTimes(), change);
    blockNearOperate(event, OperateTrimEnd);
    updatePlayMaxTime();
    update();
}

void QTLMediaBlockEvent::mouseGlobalMoveBlockEvent(const QMouseEvent *event)
{
    const int rows = rowsFromPress(event->pos());
    if (rows != 0 && isCanGlobalVerticalMove(rows, event)) {
        MoveSolver solver = std::move(m_otherRows->solver);
        vertiacalMoveToRow(rows);
        m_solver = std::move(solver);
        m_otherRows.reset();
        m_pressIndex = m_pressIndex.sibling(m_pressIndex.row() + rows, 0);
    }
    globalhorizontalMove(event);
    blockNearOperate(event, OperateMove);
    if (m_view->blockOperateMode() == QTrackView::OperateBlocks)
        updatePlayMaxTime();
    update();
}

/// All selected blocks can go that many rows down: every row is there and can be edited, and they
/// find room on it at the mouse as well as where time 0 or the fixed length will hold them.
bool QTLMediaBlockEvent::isCanGlobalVerticalMove(int rows, const QMouseEvent *event)
{
    if (!m_view->isMediaSwapTrackEnable())
        return false;
    const int rowCount = model()->rowCount();
    for (int row = 0; row < rowCount; ++row) {
        const QTrackItemChunk *source = m_view->trackAtRow(row);
        if (!source || source->getCheckCount() == 0)
            continue;
        const QTrackItemChunk *target = m_view->trackAtRow(row + rows);
        if (!target) {
            qDebug("trackChange is null %d", row);
            return false;
        }
        const auto isFixed = [](const QTrackItemChunk *track) {
            return track->getIsMainTrack() && track->isFixedMainTrack();
        };
        if (target->getIsReverseTrack() || !m_view->trackIsEditEnable(target) || isFixed(source) ||
            isFixed(target))
            return false;
    }
    if (!m_otherRows || m_otherRows->rows != rows)
        m_otherRows = OtherRows{rows, solverFor(rows)};
    const qint64 offset = m_pressPoint.timeTo(std::max(contentX(event->pos()), 0));
    MoveSolver &solver = m_otherRows->solver;
    // Blocks that find no place on the way stay where they were pressed.
    return !solver.isBlocked(offset) && (solver.moveTo(offset).possible || !solver.isBlocked(0));
}

void QTLMediaBlockEvent::vertiacalMoveToRow(int rows)
{
    const TimelineBatch batch(m_trackManager);
    // First all go, then all come, so that none is moved twice.
    const int rowCount = model()->rowCount();
    for (int row = 0; row < rowCount; ++row) {
        QTrackItemChunk *source = m_view->trackAtRow(row);
        for (QMediaBlockChunk *block : selectedBlocks(*source)) {
            m_trackManager->removeBlockChunk(source, block, false);
            m_view->trackAtRow(row + rows)->addTempBlock(block);
        }
    }
    for (QTrackItemChunk *track : m_view->tracksByRow()) {
        for (QTreeNode *block : qAsConst(track->getTempBlock())) {
            m_trackManager->addTrackBlockChunk(track, static_cast<QMediaBlockChunk *>(block));
            block->SetCheck(kCheckSelected);
        }
        track->clearTempBlockList();
    }
}

void QTLMediaBlockEvent::globalhorizontalMove(const QMouseEvent *event)
{
    if (!m_solver)
        m_solver = solverFor(0);
    const MoveSolver::Move move = m_solver->moveTo(timeOffset(event->pos()));
    for (QMediaBlockChunk *block : m_blocks)
        block->setBlockStartTime(block->getPressStartTime() + move.offset);
    if (move.otherEnd == 0)
        return;
    // Behind an obstacle the mouse takes hold anew, else the blocks would jump back over it as soon
    // as they move back. Only the dragged blocks have other times than at the press.
    m_pressPoint = m_view->pressPointAt(event->pos());
    for (QMediaBlockChunk *block : m_blocks)
        block->savePressValue();
    m_solver->moveOrigin(move.offset);
    if (m_otherRows)
        m_otherRows->solver.moveOrigin(move.offset);
}

/// For the selected blocks that many rows further down.
MoveSolver QTLMediaBlockEvent::solverFor(int rows) const
{
    MoveSolver solver(fixedTimeLenght());
    const bool overOthers = movesCopies();
    const int rowCount = model() ? model()->rowCount() : 0;
    for (int row = 0; row < rowCount; ++row) {
        const QTrackItemChunk *source = m_view->trackAtRow(row);
        if (!source || source->getCheckCount() == 0)
            continue;
        std::vector<MoveSolver::Span> dragged;
        for (const QMediaBlockChunk *block : selectedBlocks(*source)) {
            const qint64 start = block->getPressStartTime();
            dragged.push_back({start, start + block->getBlockDuration()});
        }
        std::vector<MoveSolver::Span> obstacles;
        const QTrackItemChunk *target = m_view->trackAtRow(row + rows);
        if (!overOthers && !target->getIsMainTrack()) {
            for (const TrackTimeIndex::Entry &entry : target->timeIndex().entries()) {
                if (!isSelected(*entry.block))
                    obstacles.push_back({entry.start, entry.end});
            }
        }
        solver.addTrack(dragged, obstacles);
    }
    return solver;
}

void QTLMediaBlockEvent::mouseGlobalMoveResizeTranEvent(const QMouseEvent *event)
{
    if (!m_pressedEffect)
        return;
    const qint64 offset = timeOffset(event->pos());
    const qint64 growth = m_pressedEffect->getIsHeadHeadTail() ? offset : -offset;
    std::vector<IBaseChunk *> effects;
    m_view->headTailManager()->getHeadTailSelectList(effects);
    for (IBaseChunk *record : effects) {
        auto *effect = static_cast<QEffectHeadTailChunk *>(record);
        auto *block = static_cast<QMediaBlockChunk *>(effect->getParentMediaChunk());
        qint64 room = m_view->headTailFilter()->getHeadTailMaxRangeForMediaChunk(
            block, effect->getIsHeadHeadTail());
        if (effect->getMaximumDuration() > 0)
            room = std::min(room, effect->getMaximumDuration());
        // After a split the effect at the other end may leave less than no room.
        const qint64 duration = std::min(effect->getPressDurationTime() + growth, room);
        effect->setEffectDuration(std::max(duration, effect->getMinimumDuration()));
        effect->syncHeadTailTimeToRatio();
    }
    update();
}

void QTLMediaBlockEvent::updatePlayMaxTime()
{
    qint64 end = m_othersEnd;
    for (const QMediaBlockChunk *block : m_blocks)
        end = std::max(end, endOf(*block));
    m_trackManager->updateMaxTime(end);
}

bool QTLMediaBlockEvent::dragMoveBlockEvent(QMouseEvent *event)
{
    m_mouse = event->pos();
    mouseGlobalMoveBlockEvent(event);
    if (startRefreshTimer())
        updateOperateBlock();
    return true;
}

bool QTLMediaBlockEvent::dropBlockEvent(QDropEvent *)
{
    stopRefreshTimer();
    forgetBlocks();
    return true;
}

bool QTLMediaBlockEvent::dragLeaveEvent(QDragLeaveEvent *)
{
    stopRefreshTimer();
    forgetBlocks();
    return false;
}
